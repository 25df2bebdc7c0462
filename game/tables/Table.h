// The rows of one loaded table and the index of their keys.
#pragma once

#include <fmt/format.h>

#include <span>
#include <unordered_map>

#include "engine/reflect/Csv.h"
#include "game/tables/TableKey.h"

template <class Row>
class Table {
public:
    // Files the rows under their keys. In a table with one row for each key, the first row that repeats a key and all
    // behind it are dropped.
    explicit Table(std::vector<Row> rows) {
        // All rows lie in one block, which lives as long as anybody holds one of them.
        auto block = std::make_shared<const std::vector<Row>>(std::move(rows));
        std::vector<size_t> groups;
        groups.reserve(block->size());
        mGroups.reserve(block->size());
        for (auto& row : *block) {
            auto [group, isNew] = mGroups.try_emplace(row.Key(), mGroups.size());
            if (!isNew && !Row::hasLists) break;
            groups.push_back(group->second);
        }

        mStarts.resize(mGroups.size() + 1);
        for (size_t group : groups) ++mStarts[group + 1];
        for (size_t i = 1; i < mStarts.size(); ++i) mStarts[i] += mStarts[i - 1];
        std::vector<size_t> next = mStarts;
        mRows.resize(groups.size());
        for (size_t i = 0; i < groups.size(); ++i) mRows[next[groups[i]]++] = {block, &(*block)[i]};
    }

    // All rows in the order of the table's lines; those of a key stand together, at the place of the first.
    std::span<const Shared<const Row>> Rows() const { return mRows; }

    std::span<const Shared<const Row>> Find(const TableKeyOf<Row>& key) const {
        auto group = mGroups.find(key);
        if (group == mGroups.end()) return {};
        size_t start = mStarts[group->second];
        return Rows().subspan(start, mStarts[group->second + 1] - start);
    }

private:
    std::vector<Shared<const Row>> mRows;
    std::unordered_map<TableKeyOf<Row>, size_t, TableKeyHash> mGroups;  // in the order in which the keys appear
    std::vector<size_t> mStarts;  // the start of each group in mRows, followed by the end of the last
};

// Reads a table's CSV text. When something is wrong with it, `fault` says what and the table holds what is left: the
// rows before a repeated key, or none at all.
template <class Row>
Shared<const Table<Row>> ReadTable(std::string_view csv, std::optional<CsvError>& fault) {
    std::vector<Row> rows;
    try {
        rows = FromCsv<Row>(csv);
    } catch (const CsvError& error) {
        fault = error;
    }
    size_t count = rows.size();
    auto table = std::make_shared<const Table<Row>>(std::move(rows));
    size_t kept = table->Rows().size();
    if (kept < count) {
        fault = CsvError(LineOfRecord(csv, kept), fmt::format("an earlier line has the same {}", Row::keyColumns));
    }
    return table;
}

// Some rows of a table, or none at all: `if (auto rows = ...)`. They stay valid when the table is loaded again.
template <class Row>
class TableRows : public std::span<const Shared<const Row>> {
public:
    TableRows() = default;
    TableRows(Shared<const Table<Row>> table, std::span<const Shared<const Row>> rows)
        : std::span<const Shared<const Row>>(rows), mTable(std::move(table)) {}

    explicit operator bool() const { return mTable != nullptr; }

private:
    Shared<const Table<Row>> mTable;
};
