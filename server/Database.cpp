/*
 * Holds records in memory and stores them in SQLite as parts, each a JSON text under a path. Open
 * loads a whole shelf on first use, and Touch marks the records that a call may change. Save
 * compares each touched record with its parts in mSaved and writes the differences in one
 * transaction, while Restore rebuilds the touched records from the same parts. So mSaved has to
 * match the disk between calls, and a record must be touched if it changes, or the change is
 * neither stored nor undone.
 */
#include "server/Database.h"

#include <sqlite3.h>

#include "engine/device/Log.h"
#include "engine/reflect/Json.h"

// ---- Records and their parts ----

// The class and address of the record that a field holds; null for any other field.
static std::pair<const ClassInfo*, const void*> RecordIn(const Type& type, const void* value) {
    // Looks through holders, even nested ones. An empty holder yields no class, so Split writes it
    // as one plain part.
    if (value && type.kind == Type::Kind::Holder) return RecordIn(*type.element, type.held(value));
    return {value && type.kind == Type::Kind::Class ? &type.classInfo() : nullptr, value};
}

void Shelf::Touch(int64_t uid) {
    // Refusing access keeps the stored parts of a damaged record from being overwritten by a new
    // one.
    if (mDamaged.contains(uid)) {
        throw std::runtime_error(fmt::format("{} {} is damaged", mType.classInfo().name, uid));
    }
    mTouched.insert(uid);
    // Only rises: neither Remove nor Restore lowers it.
    mLastUid = std::max(mLastUid, uid);
}

void Shelf::Remove(int64_t uid) {
    // The mark makes Save look at this uid. Split then finds no record and returns no parts, so
    // Write deletes the stored ones.
    Touch(uid);
    Erase(uid);
}

// Damaged records aren't in memory as objects, so their stored text is compared. The json must be
// written exactly as it was stored.
bool Shelf::HasDamaged(const std::string& path, const std::string& json) const {
    return std::ranges::any_of(mDamaged, [&](auto& record) {
        auto part = record.second.find(path);
        return part != record.second.end() && part->second == json;
    });
}

// Divides a record one level deep, so that a small change doesn't rewrite everything: a plain
// field id has the path "id", and uid inside the field user has "user.uid". Anything deeper stays
// within the JSON of its part. A record that doesn't exist has no parts.
Shelf::Parts Shelf::Split(int64_t uid) const {
    Parts parts;
    const void* record = Held(uid);
    if (!record) return parts;
    for (auto& field : mType.classInfo().fields) {
        auto [inner, value] = RecordIn(*field.type, field.In(record));
        if (!inner) {
            WriteJson(*field.type, field.In(record), parts[std::string(field.name)]);
            continue;
        }
        for (auto& part : inner->fields) {
            WriteJson(*part.type, part.In(value), parts[fmt::format("{}.{}", field.name, part.name)]);
        }
    }
    return parts;
}

void Shelf::Join(int64_t uid, const Parts& parts) {
    // No parts means no record, the counterpart of what Split returns.
    if (parts.empty()) return Erase(uid);
    void* record = Renew(uid);
    for (auto& [path, json] : parts) {
        size_t dot = path.find('.');
        // Wraps the part in its field names again: "user.uid" with the value 7 is read as
        // {"user":{"uid":7}}. Each part adds to the same record.
        std::string value = dot == path.npos ? json : fmt::format(R"({{"{}":{}}})", path.substr(dot + 1), json);
        ReadJson(mType, record, fmt::format(R"({{"{}":{}}})", path.substr(0, dot), value));
    }
}

// ---- SQL ----

class Database::Statement {
public:
    // The values are bound to ?1, ?2 and so on. Strings must outlive the statement.
    template <class... Values>
    Statement(Database& database, const char* sql, const Values&... values) : mFile(database.mFile.get()) {
        sqlite3_stmt* statement = nullptr;
        Check(sqlite3_prepare_v2(mFile, sql, -1, &statement, nullptr));
        // When preparing fails, SQLite leaves the pointer null, so the exception above loses
        // nothing.
        mStatement.reset(statement);
        [[maybe_unused]] int place = 0;
        (Bind(++place, values), ...);
    }

    // Fetches the next row. Returns false when there is none.
    bool Next() { return Check(sqlite3_step(mStatement.get())) == SQLITE_ROW; }
    int64_t Number(int column) const { return sqlite3_column_int64(mStatement.get(), column); }
    std::string Text(int column) const {
        auto* text = reinterpret_cast<const char*>(sqlite3_column_text(mStatement.get(), column));
        // Copied at once, because SQLite's text is valid only until the next step. A database NULL
        // becomes an empty string.
        return text ? text : "";
    }

private:
    void Bind(int place, int64_t number) { Check(sqlite3_bind_int64(mStatement.get(), place, number)); }
    void Bind(int place, const std::string& text) {
        Check(sqlite3_bind_text64(mStatement.get(), place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8));
    }
    int Check(int code) const {
        // All other codes throw, which is how a failed write reaches the rollback in Save.
        if (code == SQLITE_OK || code == SQLITE_ROW || code == SQLITE_DONE) return code;
        std::filesystem::path file = sqlite3_db_filename(mFile, "main");
        std::string problem = code == SQLITE_BUSY ? "another server uses it" : sqlite3_errmsg(mFile);
        if (code == SQLITE_NOTADB || code == SQLITE_CORRUPT) {
            problem += fmt::format(". To begin anew, rename the folder {}, which keeps what may be rescued",
                                   file.parent_path().string());
        }
        throw std::runtime_error(fmt::format("{}: {}", file.string(), problem));
    }

    sqlite3* mFile;
    // Finalizing happens at the end of the full expression for a temporary Statement, so it is
    // finished before the next one, such as COMMIT, begins.
    std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> mStatement{nullptr, sqlite3_finalize};
};

// Lets only the owner read the accounts. SQLite gives a new journal the permissions of the database, but one that a
// killed server has left behind must be changed here.
static void KeepPrivate(const std::filesystem::path& database) {
    using enum std::filesystem::perms;
    for (auto& file : {database.string(), database.string() + "-wal"}) {
        if (std::filesystem::exists(file)) std::filesystem::permissions(file, owner_read | owner_write);
    }
}

Database::Database(const std::filesystem::path& file) : mFile(nullptr, sqlite3_close) {
    std::filesystem::create_directories(file.parent_path());
    sqlite3* opened = nullptr;
    int code = sqlite3_open(file.c_str(), &opened);
    // SQLite usually returns a handle even when opening fails, and it must be closed too, so it is
    // handed over before the check.
    mFile.reset(opened);
    if (code != SQLITE_OK) throw std::runtime_error(fmt::format("{}: {}", file.string(), sqlite3_errstr(code)));
    KeepPrivate(file);
    // Changes by another process would not reach the records in memory.
    Execute("PRAGMA locking_mode = EXCLUSIVE");
    // After a crash of the server nothing is lost. After a power cut the last calls may be missing, but none is half
    // stored.
    Execute("PRAGMA journal_mode = WAL");
    Execute("PRAGMA synchronous = NORMAL");
    // The primary key lets REPLACE overwrite a single part of a record.
    Execute("CREATE TABLE IF NOT EXISTS parts (shelf, uid INTEGER, path, json, PRIMARY KEY (shelf, uid, path))");
    // Keeps the highest uid of a shelf even after its record has been deleted.
    Execute("CREATE TABLE IF NOT EXISTS numbers (shelf PRIMARY KEY, last INTEGER)");
}

Database::~Database() = default;

void Database::Execute(const char* sql) {
    Statement(*this, sql).Next();
}

Shelf& Database::Open(const std::string& name, std::unique_ptr<Shelf> (*make)()) {
    if (auto found = mShelves.find(name); found != mShelves.end()) return *found->second;
    auto shelf = make();
    // Loaded before it enters the map, so that an exception leaves no half-loaded shelf to be
    // found later.
    Load(name, *shelf);
    return *(mShelves[name] = std::move(shelf));
}

void Database::Load(const std::string& name, Shelf& shelf) {
    if (Statement last(*this, "SELECT last FROM numbers WHERE shelf = ?1", name); last.Next()) {
        shelf.mLastUid = last.Number(0);
    }
    // All rows are gathered first, because setting a damaged record aside changes the table that
    // the query reads.
    std::map<int64_t, Shelf::Parts> records;
    for (Statement row(*this, "SELECT uid, path, json FROM parts WHERE shelf = ?1", name); row.Next();) {
        records[row.Number(0)][row.Text(1)] = row.Text(2);
    }
    for (auto& [uid, parts] : records) {
        // The number on the disk is higher if the latest records were deleted, but it may be lost.
        shelf.mLastUid = std::max(shelf.mLastUid, uid);
        try {
            shelf.Join(uid, parts);
            if (!shelf.IsWhole(uid)) throw JsonError("a part is missing");
            // Keeps the text as read, not as Split would write it now. A field that the class has
            // gained since then thus differs and is stored when the record is next touched.
            shelf.mSaved[uid] = std::move(parts);
        } catch (const JsonError& error) {
            // Join may have filled part of the record before it failed.
            shelf.Erase(uid);
            // Either the parts move to another shelf name and the uid is free for a new record, or
            // they stay in place and Touch refuses the uid.
            if (shelf.mCanBeginAnew) {
                // The new name keeps the owner's prefix, so that the record is deleted with the account.
                Statement(*this, "UPDATE OR REPLACE parts SET shelf = ?1 || ' damaged' WHERE shelf = ?1 AND uid = ?2",
                          name, uid)
                    .Next();
            } else {
                shelf.mDamaged[uid] = std::move(parts);
            }
            Log::Error("{} {} is damaged and {}: {}", name, uid, shelf.mCanBeginAnew ? "begins anew" : "left out",
                       error.what());
        }
    }
}

void Database::RemoveEverywhere(const std::string& prefix, int64_t uid) {
    // The rows are deleted in Save, by prefix, which also reaches shelves that haven't been opened
    // and records set aside as damaged.
    mRemovals.emplace_back(prefix, uid);
    for (auto& [name, shelf] : mShelves) {
        // Remove would throw for a damaged record, as it calls Touch.
        if (name.starts_with(prefix) && !shelf->mDamaged.contains(uid)) shelf->Remove(uid);
    }
}

void Database::Write(const std::string& name, int64_t uid, const Shelf::Parts& before, const Shelf::Parts& now) {
    for (auto& [path, json] : before) {
        if (now.contains(path)) continue;
        Statement(*this, "DELETE FROM parts WHERE shelf = ?1 AND uid = ?2 AND path = ?3", name, uid, path).Next();
    }
    for (auto& [path, json] : now) {
        auto old = before.find(path);
        // Parts with the same text are skipped, so touching a record without changing it costs no
        // write.
        if (old != before.end() && old->second == json) continue;
        Statement(*this, "REPLACE INTO parts VALUES (?1, ?2, ?3, ?4)", name, uid, path, json).Next();
    }
    // Only a record without saved parts is new and needs its number noted. That includes one made
    // and removed within the same call.
    if (!before.empty()) return;
    Statement(*this, "INSERT INTO numbers VALUES (?1, ?2) ON CONFLICT DO UPDATE SET last = max(last, ?2)", name, uid)
        .Next();
}

void Database::Save() {
    // The new parts wait here until the commit. Put into mSaved earlier, they would make Restore
    // rebuild a state that a failed transaction never stored.
    std::vector<std::pair<Shelf::Parts*, Shelf::Parts>> written;
    Execute("BEGIN");
    try {
        for (auto& [prefix, uid] : mRemovals) {
            // Unlike LIKE, instr takes % and _ in the prefix literally. The result 1 means that
            // the name begins with it.
            Statement(*this, "DELETE FROM parts WHERE uid = ?2 AND instr(shelf, ?1) = 1", prefix, uid).Next();
        }
        for (auto& [name, shelf] : mShelves) {
            for (int64_t uid : shelf->mTouched) {
                auto& [saved, now] = written.emplace_back(&shelf->mSaved[uid], shelf->Split(uid));
                Write(name, uid, *saved, now);
            }
        }
        Execute("COMMIT");
    } catch (...) {
        // Called directly, since Execute could throw and hide the first error if SQLite has
        // already rolled back. The marks remain for Restore.
        sqlite3_exec(mFile.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
    for (auto& [saved, now] : written) *saved = std::move(now);
    for (auto& [name, shelf] : mShelves) shelf->mTouched.clear();
    mRemovals.clear();
}

void Database::Restore() {
    for (auto& [name, shelf] : mShelves) {
        // A record that the failed call created has no saved parts, so Join erases it. One that
        // was removed comes back.
        for (int64_t uid : std::exchange(shelf->mTouched, {})) shelf->Join(uid, shelf->mSaved[uid]);
    }
    // Otherwise the next Save would carry out the deletions of the failed call.
    mRemovals.clear();
}
