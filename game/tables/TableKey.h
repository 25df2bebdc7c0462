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

#include <concepts>
#include <string>
#include <string_view>
#include <tuple>

#include "engine/reflect/Type.h"

// One row for each key.
#define TABLE_KEY(...) TABLE_KEY_OF(false, __VA_ARGS__)
// A list of rows for each key, in the order of the table's lines.
#define TABLE_LIST_KEY(...) TABLE_KEY_OF(true, __VA_ARGS__)

#define TABLE_KEY_OF(isListed, ...)                                               \
    static constexpr bool hasLists = isListed;                                    \
    [[maybe_unused]] static constexpr std::string_view keyColumns = #__VA_ARGS__; \
    auto Key() const {                                                            \
        return MakeTableKey(__VA_ARGS__);                                         \
    }

// String keys are compared as views, so that a look-up copies no string.
template <class Value>
using KeyPart =
    std::conditional_t<std::is_convertible_v<const Value&, std::string_view>, std::string_view, std::decay_t<Value>>;

template <class... Values>
std::tuple<KeyPart<Values>...> MakeTableKey(const Values&... values) {
    return {values...};
}

template <class Row>
using TableKeyOf = decltype(std::declval<const Row&>().Key());

// Whether these values are a key of the row's table, and one that finds a single row or a list.
template <class Row, class... Values>
concept UniqueKey = !Row::hasLists && std::same_as<TableKeyOf<Row>, std::tuple<KeyPart<Values>...>>;
template <class Row, class... Values>
concept ListKey = Row::hasLists && std::same_as<TableKeyOf<Row>, std::tuple<KeyPart<Values>...>>;

struct TableKeyHash {
    template <class... Parts>
    size_t operator()(const std::tuple<Parts...>& key) const {
        size_t hash = 0;
        auto add = [&]<class Part>(const Part& part) { hash = hash * 0x9E3779B97F4A7C15 + std::hash<Part>()(part); };
        std::apply([&](auto&... parts) { (add(parts), ...); }, key);
        return hash;
    }
};
