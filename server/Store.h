// The records of one class that the server keeps, by their numbers. Whatever a call changes through Find and Get is
// stored with it or taken back with it (see Database.h). No pointer to a record outlives the call that asked for it.
//
// A class of records may say more about itself:
//
//     static constexpr bool canBeginAnew = true;    an empty record takes the place of a damaged one
//     bool IsWhole(int64_t uid) const;              whether a record read from the disk has all that others rely on
#pragma once

#include "server/Database.h"

template <class Record>
class Store : public Shelf {
public:
    Store() : Shelf(typeOf<Record>, beginsAnew) {}

    // Read-only access: a change made through these would not be stored.
    const std::map<int64_t, Record>& All() const { return mRecords; }
    const Record* Look(int64_t uid) const { return static_cast<const Record*>(Held(uid)); }

    // The record, to be changed; null when there is none.
    Record* Find(int64_t uid) { return Look(uid) ? &Get(uid) : nullptr; }
    // The same, but an empty one is made when there is none.
    Record& Get(int64_t uid) {
        Touch(uid);
        return mRecords[uid];
    }

private:
    const void* Held(int64_t uid) const override {
        auto found = mRecords.find(uid);
        return found == mRecords.end() ? nullptr : &found->second;
    }
    void* Renew(int64_t uid) override { return &(mRecords[uid] = Record()); }
    void Erase(int64_t uid) override { mRecords.erase(uid); }
    bool IsWhole([[maybe_unused]] int64_t uid) const override {
        if constexpr (requires(const Record& record) { record.IsWhole(uid); }) return mRecords.at(uid).IsWhole(uid);
        return true;
    }

    static constexpr bool beginsAnew = requires { Record::canBeginAnew; };
    std::map<int64_t, Record> mRecords;
};
