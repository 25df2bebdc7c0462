/*
 * Loads the design tables from their text assets and keeps what is needed to forget them again.
 * Static objects enter descriptions of the tables; Initialize clears the registry, loads what was
 * entered, and then computes what depends on loaded rows. A text that is missing or can't be
 * deciphered leaves an empty table and a log entry, while loading the same name twice is an error
 * of the calling code and throws.
 */
#include "game/tables/TableMgr.h"

#include "engine/device/Log.h"
#include "engine/ui/Text.h"
#include "game/tables/ClanTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/SoundTables.h"
#include "game/tables/TableCipher.h"
#include "game/tables/TextTables.h"

std::map<std::string_view, void (*)()> TableMgr::mForget;

// A static inside a function, because tables are entered before main in an undefined order.
static std::vector<DesignTable>& Entered() {
    static std::vector<DesignTable> tables;
    return tables;
}

std::span<const DesignTable> TableMgr::Tables() {
    return Entered();
}

void TableMgr::Enter(const DesignTable& table) {
    // Keeps the list sorted by name, in whatever order the static objects run.
    Entered().insert(std::ranges::upper_bound(Entered(), table.name, {}, &DesignTable::name), table);
}

void TableMgr::Clear() {
    // Each function only resets the pointer of its own table and leaves mForget alone, so the loop
    // may call it.
    for (auto& [name, forget] : mForget) forget();
    mForget.clear();
}

void TableMgr::Initialize(const FetchText& fetchText) {
    Clear();
    for (auto& table : Tables()) LoadTable(table, fetchText(std::string(DATA_PATH).append(table.name)));
    // This and the next step read loaded tables, so they have to follow the loop.
    LoadPostProcess();
    CreateGetItemCsv();
    // Labels that are already shown were translated with the old tables.
    Text::Retranslate();
}

// Fills in the total experience up to each level.
template <class Row>
static void Accumulate() {
    std::vector<Row> rows;
    for (auto& row : TableMgr::GetAllList<Row>()) {
        // The sum includes the row's own EXP: 10, 20 and 30 become 10, 30 and 60.
        auto before = rows.empty() ? decltype(Row::EXP)() : rows.back().ACCUMULATED_EXP;
        rows.push_back(*row);
        rows.back().ACCUMULATED_EXP = before + row->EXP;
    }
    // Loaded rows are shared and const, so changed copies replace the whole table. Put doesn't
    // pass through LoadTable, which would throw for a name that is already loaded.
    TableMgr::Put(std::move(rows));
}

void TableMgr::LoadPostProcess() {
    Accumulate<tc_account_exp>();
    Accumulate<tc_clan_exp>();
}

void TableMgr::TempInitialize(std::string_view tcSound) {
    LoadTable(Describe<tc_sound>(false), std::string(tcSound));
}

void TableMgr::TempInitializeLocalization(std::string_view tcLocalization) {
    LoadTable(Describe<tc_localization>(false), std::string(tcLocalization));
}

void TableMgr::TempInitializeConstString(std::string_view tcConstString) {
    LoadTable(Describe<tc_const_string>(false), std::string(tcConstString));
}

void TableMgr::LoadTable(const DesignTable& table, const std::optional<std::string>& textAsset) {
    if (mForget.contains(table.name)) throw std::logic_error(fmt::format("table {} is already loaded", table.name));
    std::string csv;
    try {
        if (!textAsset) throw std::runtime_error("its text is missing");
        csv = table.isCrypto ? CryptoMgr::Decrypt(*textAsset) : *textAsset;
    } catch (const std::exception& error) {
        Log::Error("table {} is empty: {}", table.name, error.what());
        // Loading an empty text still registers the table, so its name counts as loaded.
        table.load({});
        return;
    }
    if (auto fault = table.load(csv)) Log::Error("table {}, line {}: {}", table.name, fault->line, fault->what());
}
