// The registry of the design tables: all numbers and texts that designers tune. Three tables are loaded from copies
// that ship with the program, so that the first screens have texts and sounds; once the content is up to date,
// Initialize replaces them with all tables that the files of game/tables/ have entered (DesignTables, below).
//
// A row is shared: whoever holds one keeps it, also after its table was loaded again. A table with a fault says so in
// the log and stays empty, or ends before the row that repeats a key; the game goes on without the rest.
#pragma once

#include <functional>
#include <map>

#include "game/tables/Table.h"

// A table as the registry loads it: from the text asset of its row class's name.
struct DesignTable {
    std::string_view name;
    const ClassInfo* row;
    bool isCrypto;
    // Parse the CSV text, either into the registry or only to check it. They return the error, if any.
    std::optional<CsvError> (*load)(std::string_view csv);
    std::optional<CsvError> (*check)(std::string_view csv);
};

class TableMgr {
public:
    // The folder of the tables' text assets.
    static constexpr std::string_view DATA_PATH = "03_Datas/Datas/RES/Bundle/";

    // Gives the text asset at a path, or none when it is missing.
    using FetchText = std::function<std::optional<std::string>(const std::string& path)>;

    // All tables that Initialize loads, by their names.
    static std::span<const DesignTable> Tables();
    static void Enter(const DesignTable& table);

    // Forgets everything and loads all tables.
    static void Initialize(const FetchText& fetchText);
    // Load a table from the copy that ships with the program. Throw std::logic_error when it is already loaded.
    static void TempInitialize(std::string_view tcSound);
    static void TempInitializeLocalization(std::string_view tcLocalization);
    static void TempInitializeConstString(std::string_view tcConstString);

    // The row of this key, or null.
    template <class Row, class... Key>
        requires UniqueKey<Row, Key...>
    static Shared<const Row> Get(const Key&... uniqueKey) {
        if (!mTable<Row>) return nullptr;
        auto rows = mTable<Row>->Find(MakeTableKey(uniqueKey...));
        return rows.empty() ? nullptr : rows.front();
    }

    // The rows of this key in the order of the table's lines, or none.
    template <class Row, class... Key>
        requires ListKey<Row, Key...>
    static TableRows<Row> GetList(const Key&... uniqueKey) {
        if (!mTable<Row>) return {};
        auto rows = mTable<Row>->Find(MakeTableKey(uniqueKey...));
        return rows.empty() ? TableRows<Row>() : TableRows<Row>(mTable<Row>, rows);
    }

    // All rows of a table, those of one key together; none when the table isn't loaded.
    template <class Row>
    static TableRows<Row> GetAllList() {
        return mTable<Row> ? TableRows<Row>(mTable<Row>, mTable<Row>->Rows()) : TableRows<Row>();
    }

    // Registers a table that is made in code, in place of one of the same class.
    template <class Row>
    static void Put(std::vector<Row> rows) {
        Register(std::make_shared<const Table<Row>>(std::move(rows)));
    }

    // Gathers tc_get_item_contents from the loaded tables; see game/tables/ItemSources.h.
    static void CreateGetItemCsv();

    // Forgets all tables.
    static void Clear();

    // Describes the table of a row class.
    template <class Row>
    static DesignTable Describe(bool isCrypto) {
        return {Row::Describe().name, &Row::Describe(), isCrypto,
                [](std::string_view csv) {
                    std::optional<CsvError> fault;
                    Register(ReadTable<Row>(csv, fault));
                    return fault;
                },
                [](std::string_view csv) {
                    std::optional<CsvError> fault;
                    ReadTable<Row>(csv, fault);
                    return fault;
                }};
    }

private:
    // Computes the fields that depend on several rows.
    static void LoadPostProcess();
    template <class Row>
    static void Register(Shared<const Table<Row>> table) {
        mTable<Row> = std::move(table);
        mForget[Row::Describe().name] = [] { mTable<Row> = nullptr; };
    }
    static void LoadTable(const DesignTable& table, const std::optional<std::string>& textAsset);

    template <class Row>
    static inline Shared<const Table<Row>> mTable;
    // For each loaded table, the function that clears it.
    static std::map<std::string_view, void (*)()> mForget;
};

// How a table's text is downloaded.
enum class TableText { Enciphered, Plain };

// Registers tables for loading. Each file of game/tables/ has one of these for its own row classes, so that changing a
// row class recompiles only that file.
template <class... Rows>
struct DesignTables {
    explicit DesignTables(TableText text = TableText::Enciphered) {
        (TableMgr::Enter(TableMgr::Describe<Rows>(text == TableText::Enciphered)), ...);
    }
};
