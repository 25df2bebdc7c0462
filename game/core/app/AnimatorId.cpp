/*
 * Finds the constant's name for an animator hash. The lists in the header are expanded into tables
 * of hash and name at compile time, and a linear search returns the name, or an empty text for an
 * unknown hash.
 */
#include "game/core/app/AnimatorId.h"

namespace {

struct Named {
    int32_t hash;
    std::string_view constant;
};

// If several constants have the same value, this finds the first.
std::string_view FindName(std::span<const Named> all, int32_t hash) {
    auto found = std::ranges::find(all, hash, &Named::hash);
    return found == all.end() ? std::string_view() : found->constant;
}

}  // namespace

// The first form is for constants whose name differs from the animator's state name, the second
// for those where both are the same.
#define NAMED(constant, name) {StateHash(name), #constant},
#define NAMED_SAME(name) {StateHash(#name), #name},

std::string_view AnimatorId::GetHashToName(int32_t hash) {
    static constexpr Named all[] = {ANIMATOR_IDS(NAMED, NAMED_SAME)};
    return FindName(all, hash);
}

std::string_view GlobalConstants::AnimatorId::GetHashToName(int32_t hash) {
    static constexpr Named all[] = {{NONE, "NONE"}, GLOBAL_ANIMATOR_IDS(NAMED, NAMED_SAME)};
    return FindName(all, hash);
}
