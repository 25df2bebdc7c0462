// The server's persistent storage: one SQLite file, of which the calls see only records in memory (see Store.h).
//
// A call changes those records, of as many players and clans as it likes. Save then writes all of that in one
// transaction, before the reply goes out, so that no confirmed change is lost and none is stored in part. When the call
// is refused or fails, Restore rolls everything back.
#pragma once

#include <filesystem>
#include <map>
#include <set>

#include "engine/reflect/Type.h"

struct sqlite3;
class Database;

// The records of one class, by their numbers. Each field is stored separately, and so is each field of a nested record:
// buying a sword doesn't write the whole account.
class Shelf {
public:
    virtual ~Shelf() = default;

    // An id that no record has ever had. Ids aren't reused, because clients remember things by them.
    int64_t NewUid(int64_t first = 1) const { return std::max(first, mLastUid + 1); }
    void Remove(int64_t uid);
    // Whether the record is on the disk, but could not be read.
    bool IsDamaged(int64_t uid) const { return mDamaged.contains(uid); }
    // Whether a damaged record has this JSON in one of its fields.
    bool HasDamaged(const std::string& path, const std::string& json) const;

protected:
    Shelf(const Type& record, bool canBeginAnew) : mType(record), mCanBeginAnew(canBeginAnew) {}
    // Marks a record for the next Save. Throws for a damaged record, which must not be overwritten.
    void Touch(int64_t uid);

private:
    friend class Database;
    using Parts = std::map<std::string, std::string>;  // JSON by the path of the field

    // The record in memory, or null.
    virtual const void* Held(int64_t uid) const = 0;
    // Replaces the record by an empty one.
    virtual void* Renew(int64_t uid) = 0;
    virtual void Erase(int64_t uid) = 0;
    // Whether the record has all that others rely on.
    virtual bool IsWhole(int64_t uid) const = 0;

    Parts Split(int64_t uid) const;
    void Join(int64_t uid, const Parts& parts);

    const Type& mType;
    const bool mCanBeginAnew;
    int64_t mLastUid = 0;
    std::map<int64_t, Parts> mSaved;    // as they stand on the disk
    std::map<int64_t, Parts> mDamaged;  // on the disk, but not readable
    std::set<int64_t> mTouched;         // since Save or Restore
};

class Database {
public:
    // Throws when the file can't be opened, or another server has it. Only its owner may read the file, because the ids in
    // it are the keys to the accounts.
    explicit Database(const std::filesystem::path& file);
    ~Database();

    // Returns the shelf of this name. The first time, `make` creates it and it is filled from the disk. A damaged
    // record is logged and stays on the disk, where it may be rescued. If its class can begin anew, it is set aside there.
    Shelf& Open(const std::string& name, std::unique_ptr<Shelf> (*make)());
    // Removes the record of this number from all shelves whose names begin so, opened or not.
    void RemoveEverywhere(const std::string& prefix, int64_t uid);

    // Writes all changes. Throws if that fails; then none of them is written.
    void Save();
    // Rolls back all changes since the last Save.
    void Restore();

    // Runs an SQL statement without parameters.
    void Execute(const char* sql);

private:
    class Statement;
    void Load(const std::string& name, Shelf& shelf);
    void Write(const std::string& name, int64_t uid, const Shelf::Parts& before, const Shelf::Parts& now);

    std::unique_ptr<sqlite3, int (*)(sqlite3*)> mFile;
    std::map<std::string, std::unique_ptr<Shelf>> mShelves;
    std::vector<std::pair<std::string, int64_t>> mRemovals;  // pending RemoveEverywhere calls, since Save or Restore
};
