// How the rows of a design table are found. A row class names its key columns once, below its description:
//
//     struct tc_const {
//         std::string KEY;
//         int INDEX = 0;
//         int VALUE = 0;
//         RECORD(tc_const, KEY, INDEX, VALUE)
//         TABLE_KEY(KEY, INDEX)
//     };
//
// A look-up gives values of exactly the columns' types, so that a number can't be taken for another kind of thing.
#pragma once

#include <string>
#include <string_view>
#include <tuple>

#include "engine/reflect/Type.h"

// One row for each key.
#define TABLE_KEY(...)                      \
    static constexpr bool hasLists = false; \
    auto Key() const {                      \
        return MakeTableKey(__VA_ARGS__);   \
    }

// A list of rows for each key, in the order of the table's lines.
#define TABLE_LIST_KEY(...)                \
    static constexpr bool hasLists = true; \
    auto Key() const {                     \
        return MakeTableKey(__VA_ARGS__);  \
    }

// Texts are compared where they lie: in the row, and in the caller's hand.
template <class Column>
using KeyColumn = std::conditional_t<std::is_same_v<Column, std::string>, std::string_view, Column>;

template <class... Columns>
std::tuple<KeyColumn<Columns>...> MakeTableKey(const Columns&... columns) {
    return {columns...};
}

template <class Row>
using TableKeyOf = decltype(std::declval<const Row&>().Key());

struct TableKeyHash {
    template <class... Columns>
    size_t operator()(const std::tuple<Columns...>& key) const {
        size_t hash = 0;
        auto add = [&](auto& column) {
            hash = hash * 0x9E3779B97F4A7C15 + std::hash<std::remove_cvref_t<decltype(column)>>()(column);
        };
        std::apply([&](auto&... columns) { (add(columns), ...); }, key);
        return hash;
    }
};

template <class Key, class... Columns>
constexpr bool fitsTableKey = false;
template <class... Expected, class... Columns>
requires(sizeof...(Expected) == sizeof...(Columns)) constexpr bool fitsTableKey<std::tuple<Expected...>, Columns...> =
    ((std::is_same_v<Expected, Columns> ||
      (std::is_same_v<Expected, std::string_view> && std::is_convertible_v<const Columns&, std::string_view>)) &&
     ...);
