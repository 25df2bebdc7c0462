// Records that outlive the server: a folder with one JSON file for each, named by the record's `Uid()`.
//
// A call changes them in memory. Once it has succeeded, Save writes what it changed, before the reply goes out, so that
// nothing is promised and then lost. When it is refused or fails half-way, Restore takes everything back.
#pragma once

#include <filesystem>
#include <map>
#include <set>

#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/reflect/Json.h"

template <class Record>
class Store {
public:
    // Reads all records. A damaged one is left on the disk, where somebody may rescue it, and said in the log.
    Store(std::filesystem::path folder, int64_t firstUid) : mFolder(std::move(folder)), mLastUid(firstUid - 1) {
        std::filesystem::create_directories(mFolder);
        for (auto& entry : std::filesystem::directory_iterator(mFolder)) {
            if (entry.path().extension() == ".json") Load(entry.path());
        }
    }

    // To look at them all.
    const std::map<int64_t, Record>& All() const { return mRecords; }

    // The record, to be read or changed; null when there is none.
    Record* Find(int64_t uid) {
        auto found = mRecords.find(uid);
        if (found == mRecords.end()) return nullptr;
        mTouched.insert(uid);
        return &found->second;
    }

    Record& Add(Record record) {
        int64_t uid = record.Uid();
        mTouched.insert(uid);
        mLastUid = std::max(mLastUid, uid);
        return mRecords[uid] = std::move(record);
    }

    // A number that no record has had yet: clients remember things by it.
    int64_t NewUid() const { return mLastUid + 1; }

    // Forgets the record at once, also on the disk. An empty file keeps its number.
    void Remove(int64_t uid) {
        ReplaceFile(File(uid), "");
        mRecords.erase(uid);
        mSaved.erase(uid);
        mTouched.erase(uid);
    }

    // Writes what has changed. Throws when the disk doesn't take it.
    void Save() {
        while (!mTouched.empty()) {
            int64_t uid = *mTouched.begin();
            std::string json = ToJson(mRecords.at(uid));
            auto& saved = mSaved[uid];
            if (json != saved) {
                ReplaceFile(File(uid), json);
                saved = std::move(json);
            }
            mTouched.erase(uid);
        }
    }

    // Takes back what has changed since Save.
    void Restore() {
        for (int64_t uid : mTouched) {
            auto saved = mSaved.find(uid);
            if (saved == mSaved.end() || saved->second.empty()) {
                mRecords.erase(uid);
            } else {
                mRecords[uid] = FromJson<Record>(saved->second);
            }
        }
        mTouched.clear();
    }

private:
    void Load(const std::filesystem::path& file) {
        try {
            int64_t uid = std::stoll(file.stem());
            mLastUid = std::max(mLastUid, uid);
            std::string json = ReadWhole(file);
            if (json.empty()) return;
            auto record = FromJson<Record>(json);
            mRecords[uid] = std::move(record);
            mSaved[uid] = std::move(json);
        } catch (const std::exception& error) {
            Log::Error("{} is damaged and left out: {}", file.string(), error.what());
        }
    }
    std::filesystem::path File(int64_t uid) const { return mFolder / (std::to_string(uid) + ".json"); }

    std::filesystem::path mFolder;
    int64_t mLastUid;
    std::map<int64_t, Record> mRecords;
    std::map<int64_t, std::string> mSaved;  // as they stand on the disk
    std::set<int64_t> mTouched;             // since Save or Restore
};
