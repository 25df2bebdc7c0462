// Short words for what the game says of its enumerations and lists in hundreds of places.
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

// Whether the list has an element at this place; a negative one is never there.
bool IsValidIndex(const auto& list, std::integral auto index) {
    return index >= 0 && std::cmp_less(index, std::size(list));
}
