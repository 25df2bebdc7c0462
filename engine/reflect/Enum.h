// Enumerations that know the names of their members, for tables, templates and messages in the log.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <type_traits>
#include <vector>

struct EnumMember {
    std::string_view name;
    int64_t value;
};

struct EnumInfo {
    std::string_view name;
    std::vector<EnumMember> members;

    // The first member with this number; empty when no member has it.
    std::string_view NameOf(int64_t value) const;
    // The member of this name, whatever its letter case.
    std::optional<int64_t> ValueOf(std::string_view member) const;
};

// Declares an enumeration together with its names: ENUM(eColor, red, green = 5, lime = green).
#define ENUM(Name, ...) ENUM_OF_MEMBERS(Name, __VA_ARGS__)
// A second macro, so that macros among the members are expanded before the names are turned into text.
#define ENUM_OF_MEMBERS(Name, ...)                   \
    enum class Name : int32_t { __VA_ARGS__ };       \
    inline const EnumInfo& DescribeEnum(Name) {      \
        static const EnumInfo info = [] {            \
            [[maybe_unused]] EnumNumber __VA_ARGS__; \
            return MakeEnum(#Name, #__VA_ARGS__);    \
        }();                                         \
        return info;                                 \
    }

// Stands for a member when its declaration is read a second time, as variables, to learn the numbers: it counts on from
// the one before as the compiler does. A macro that walks the members would do too, but costs every file that includes
// a long enumeration a second to compile.
class EnumNumber {
public:
    EnumNumber();
    EnumNumber(int64_t number);
    EnumNumber(const EnumNumber& same) : EnumNumber(same.mNumber) {}
    operator int64_t() const { return mNumber; }

private:
    int64_t mNumber;
};

// Joins the numbers just declared with the names in the declaration's text.
EnumInfo MakeEnum(std::string_view name, std::string_view declaration);

template <class E>
concept DescribedEnum = std::is_enum_v<E> && requires(E e) { DescribeEnum(e); };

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
