// Takes what a reply carries into the signed-in player. The client never works out a change by itself: the server says
// how each record now stands, and the record's type says what is done with it.
//
//     Merge(res.playerInfo, res.resourceInfo, res.questUpdateInfo);
//
// To react to a single record, listen to `Merged`; screens and badges wait for `UserState::Changed`, by which time the
// whole reply is in.
#pragma once

#include "game/records/calls/Call.h"
#include "game/userdata/client/UserState.h"

// A record was merged. `before` is what the player had in its place; null if it is new.
template <class Record>
inline Event<void(const Shared<Record>& record, const Shared<Record>& before)> Merged;

// Puts these records in the place of all that the player has of their kind; each of them counts as merged.
template <class Record>
void ReplaceHeld(const Records<Record>& records);

// Counts one more ad of this kind for today. For the few calls whose reply doesn't carry the count.
void CountAdWatched(eAdRewardType type);

namespace merging {

// A record of a kind that HeldRecords.inc names takes the place of the one with its key. Null changes nothing.
template <class Record>
void Take(const Shared<Record>& record);

// Subtracts the amount from what the player has, down to 0.
void Take(const Shared<Spent>& spent);
// Everything that was granted, but for items and clan points, which the client doesn't keep.
void Take(const Shared<RewardResult>& reward);
void Take(const QuestUpdateInfo& update);
// Replaces the steps and the stats in place, so that listeners to these lists stay attached.
void Take(const Shared<SpacePoliceInfo>& police);
// Goes into the mailbox.
void Take(const Shared<MailInfo>& mail);

template <class Record>
void Take(const Records<Record>& records) {
    for (auto& record : records) Take(record);
}

template <class Record>
void Take(const std::optional<Records<Record>>& records) {
    if (records) ReplaceHeld(*records);
}

}  // namespace merging

// Merges the parts in their order: records, lists of them, and optional lists, which replace the player's own. While
// nobody is signed in, nothing happens.
void Merge(const auto&... parts) {
    (merging::Take(parts), ...);
}
