// What outlives the server: one SQLite file, of which the calls see only records in memory (see Store.h).
//
// A call changes those records, of as many players and clans as it likes. Save then writes all of that in one
// transaction, before the reply goes out, so that nothing is promised and then lost, and nothing is kept by half. When
// the call is refused or fails, Restore takes everything back.
#pragma once

#include <filesystem>
#include <map>
#include <set>

#include "engine/reflect/Type.h"

struct sqlite3;
class Database;

// The records of one class, by their numbers. Each field is a part of its own on the disk, and so is each field of a
// record inside: buying a sword doesn't write the whole account.
class Shelf {
public:
    virtual ~Shelf() = default;

    // A number that no record has had yet: clients remember things by it.
    int64_t NewUid(int64_t first = 1) const { return std::max(first, mLastUid + 1); }
    void Remove(int64_t uid);
    // Whether a record that could not be read from the disk has this JSON in one of its fields.
    bool HasDamaged(const std::string& path, const std::string& json) const;

protected:
    explicit Shelf(const Type& record) : mType(record) {}
    // From now on Save looks at this record. Throws for a damaged one, which must not be written over.
    void Touch(int64_t uid);

private:
    friend class Database;
    using Parts = std::map<std::string, std::string>;  // JSON by the path of the field

    // The record in memory, or null.
    virtual const void* Held(int64_t uid) const = 0;
    // Puts an empty one in its place.
    virtual void* Renew(int64_t uid) = 0;
    virtual void Erase(int64_t uid) = 0;

    Parts Split(int64_t uid) const;
    void Join(int64_t uid, const Parts& parts);

    const Type& mType;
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

    // The shelf of this name; `make` gives an empty one the first time, which is filled from the disk. A damaged record is
    // left there, where somebody may rescue it, and said in the log.
    Shelf& Open(const std::string& name, std::unique_ptr<Shelf> (*make)());
    // Removes the record of this number from all shelves whose names begin so, opened or not.
    void RemoveEverywhere(const std::string& prefix, int64_t uid);

    // Writes what has changed. Throws when the disk doesn't take it; then nothing of it is written.
    void Save();
    // Takes back what has changed since Save.
    void Restore();

    // Runs SQL of the server's own.
    void Execute(const char* sql);

private:
    class Statement;
    void Load(const std::string& name, Shelf& shelf);
    void Write(const std::string& name, int64_t uid, const Shelf::Parts& before, const Shelf::Parts& now);

    std::unique_ptr<sqlite3, int (*)(sqlite3*)> mFile;
    std::map<std::string, std::unique_ptr<Shelf>> mShelves;
    std::vector<std::pair<std::string, int64_t>> mRemovals;  // of RemoveEverywhere, since Save or Restore
};
