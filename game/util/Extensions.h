// Small helpers for enumerations and lists that are used throughout the game.
#pragma once

#include <concepts>
#include <iterator>
#include <string>
#include <type_traits>

#include "engine/reflect/Enum.h"

// The member's number, as records and tables hold it.
template <class E>
    requires std::is_enum_v<E>
constexpr auto ToInt(E value) {
    return static_cast<std::underlying_type_t<E>>(value);
}

// The member's name, or the bare number when no member has it.
template <DescribedEnum E>
std::string NameOrNumber(E value) {
    std::string_view name = NameOf(value);
    return name.empty() ? std::to_string(ToInt(value)) : std::string(name);
}

// Whether `index` is within the list. Negative indices are not.
bool IsValidIndex(const auto& list, std::integral auto index) {
    return index >= 0 && std::cmp_less(index, std::size(list));
}
