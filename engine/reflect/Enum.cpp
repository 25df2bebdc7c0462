#include "engine/reflect/Enum.h"

#include "engine/reflect/Letters.h"

std::string_view EnumInfo::NameOf(int64_t value) const {
    for (auto& member : members) {
        if (member.value == value) return member.name;
    }
    return {};
}

std::optional<int64_t> EnumInfo::ValueOf(std::string_view member) const {
    for (auto& known : members) {
        if (SameIgnoringCase(known.name, member)) return known.value;
    }
    return std::nullopt;
}
