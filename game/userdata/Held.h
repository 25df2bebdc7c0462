// Finds and puts the records that a player holds, by their keys. It works on the server's UserInfo and on the client's
// UserInfoClient alike, from one description of where each kind is kept (HeldRecords.inc):
//
//     auto sword = FindHeld<EquipmentInfo>(user, tid);
//     HeldOrNew<LimitStatInfo>(user, ePlayerType::zoffle, 2)->level += 1;
//
// The client takes replies in through Merge.h, which also notifies listeners.
#pragma once

#include <tuple>

#include "game/records/UserInfo.h"

// Where a player keeps the records of a kind, and what tells two of them apart.
template <class Record>
struct Held;

#define HELD(Record, field, ...)          \
    template <>                           \
    struct Held<Record> {                 \
        static auto& In(auto& user) {     \
            return user.field;            \
        }                                 \
        static auto Key(auto& r) {        \
            return std::tie(__VA_ARGS__); \
        }                                 \
    };
#define HELD_ONCE(Record, field)          \
    template <>                           \
    struct Held<Record> {                 \
        static auto& OnceIn(auto& user) { \
            return user.field;            \
        }                                 \
    };
#include "game/userdata/HeldRecords.inc"
#undef HELD
#undef HELD_ONCE

// The player's record with this key, or null.
template <class Record>
auto FindHeld(const auto& user, const auto&... key) {
    return Find(Held<Record>::In(user), [&](auto& held) { return Held<Record>::Key(*held) == std::tie(key...); });
}

// The last of these table rows that the player owns, which is the best one in tables that go from the weakest to the
// strongest. The first row if he owns none.
template <class Record, class Row>
Shared<const Row> BestHeld(const auto& user, const std::vector<Shared<const Row>>& rows) {
    auto isOwned = [&](auto& row) { return bool(FindHeld<Record>(user, row->TID)); };
    auto best = std::find_if(rows.rbegin(), rows.rend(), isOwned);
    return best != rows.rend() ? *best : rows.at(0);
}

// Like FindHeld, but adds an empty record with this key if there is none.
template <class Record>
auto HeldOrNew(auto& user, const auto&... key) {
    auto held = FindHeld<Record>(user, key...);
    if (held) return held;
    held = std::make_shared<typename decltype(held)::element_type>();
    Held<Record>::Key(*held) = std::tie(key...);
    Held<Record>::In(user).push_back(held);
    return held;
}

// The player's record with the same key as this one, or null.
template <class Record>
auto HeldLike(const auto& user, const Record& record) {
    return std::apply([&](auto&... key) { return FindHeld<Record>(user, key...); }, Held<Record>::Key(record));
}

// Replaces the player's record with the same key, or else appends the record.
template <class Record>
void Hold(auto& user, const Shared<Record>& record) {
    AddOrReplace(Held<Record>::In(user), record,
                 [&](auto& held) { return Held<Record>::Key(*held) == Held<Record>::Key(*record); });
}

// Takes the record with this key away from the player, if there is one.
template <class Record>
void RemoveHeld(auto& user, const auto&... key) {
    auto& list = Held<Record>::In(user);
    int index = FindIndex(list, [&](auto& held) { return Held<Record>::Key(*held) == std::tie(key...); });
    if (index < 0) return;
    if constexpr (requires { list.RemoveAt(0); }) {
        list.RemoveAt(size_t(index));
    } else {
        list.erase(list.begin() + index);
    }
}
