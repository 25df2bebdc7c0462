// Enumerations that know the names of their members, for tables, templates and messages in the log.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <type_traits>

#include "engine/reflect/ForEach.h"

struct EnumMember {
    std::string_view name;
    int64_t value;
};

struct EnumInfo {
    std::string_view name;
    std::span<const EnumMember> members;

    // The first member with this number; empty when no member has it.
    std::string_view NameOf(int64_t value) const;
    // The member of this name, whatever its letter case.
    std::optional<int64_t> ValueOf(std::string_view member) const;
};

// Declares an enumeration together with its names: ENUM(eColor, red, green = 5, lime = green).
#define ENUM(Name, ...) ENUM_OF_TYPE(Name, int32_t, __VA_ARGS__)
#define ENUM_OF_TYPE(Name, Number, ...)                                                     \
    enum class Name : Number { __VA_ARGS__ };                                               \
    inline const EnumInfo& DescribeEnum(Name) {                                             \
        using enum Name;                                                                    \
        static constexpr EnumMember members[] = {FOR_EACH(ENUM_MEMBER, Name, __VA_ARGS__)}; \
        static constexpr EnumInfo info{#Name, members};                                     \
        return info;                                                                        \
    }
// `green = 5` must serve as an expression here: the wrapper takes the assignment and keeps its own value.
#define ENUM_MEMBER(Name, member) {EnumNameOf(#member), int64_t((EnumValue<Name>)Name::member)},

template <class E>
struct EnumValue {
    E value;
    constexpr explicit EnumValue(E value) : value(value) {}
    template <class Any>
    constexpr const EnumValue& operator=(Any) const {
        return *this;
    }
    constexpr explicit operator int64_t() const { return int64_t(value); }
};

constexpr std::string_view EnumNameOf(std::string_view declaration) {
    return declaration.substr(0, declaration.find_first_of(" ="));
}

template <class E>
concept DescribedEnum = std::is_enum_v<E> && requires(E e) {
    DescribeEnum(e);
};

// The member's declared name; empty for a number without a member.
template <DescribedEnum E>
std::string_view NameOf(E value) {
    return DescribeEnum(value).NameOf(int64_t(value));
}

// The member of this name, whatever its letter case.
template <DescribedEnum E>
std::optional<E> EnumOf(std::string_view name) {
    auto value = DescribeEnum(E{}).ValueOf(name);
    return value ? std::optional(E(*value)) : std::nullopt;
}
