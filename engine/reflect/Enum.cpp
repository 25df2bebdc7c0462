/*
 * Learns the numbers of an enumeration from variables declared in its members' stead: each
 * constructor adds its number to a list of the thread, and MakeEnum takes the list and pairs it in
 * order with the names in the text.
 */
#include "engine/reflect/Enum.h"

#include <utility>

#include "engine/reflect/Letters.h"

namespace {

thread_local std::vector<int64_t> declaredNumbers;

}  // namespace

EnumNumber::EnumNumber() : EnumNumber(declaredNumbers.empty() ? 0 : declaredNumbers.back() + 1) {}

EnumNumber::EnumNumber(int64_t number) : mNumber(number) {
    declaredNumbers.push_back(number);
}

EnumInfo MakeEnum(std::string_view name, std::string_view declaration) {
    EnumInfo info{name, {}};
    // Taking the list empties it, so the next enumeration starts at 0.
    for (int64_t number : std::exchange(declaredNumbers, {})) {
        std::string_view member = Trimmed(declaration.substr(0, declaration.find(',')));
        info.members.push_back({member.substr(0, member.find_first_of(" =")), number});
        // After the last member, npos + 1 wraps to 0 and nothing is removed.
        declaration.remove_prefix(std::min(declaration.find(',') + 1, declaration.size()));
    }
    return info;
}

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
