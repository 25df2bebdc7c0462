/*
 * Stores the records of a reply in the signed-in player and tells listeners what each one
 * replaced. A single record passes through Take: Put stores it and returns the previous one,
 * Announce raises alarms and "new" marks, and Merged fires last. Composite replies are split up
 * and sent back through Merge, while ReplaceHeld swaps a whole list and skips the announcements.
 * Changing is the common entry, which marks the state as changed and yields the player.
 */
#include "game/userdata/Merge.h"

#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/NewMarks.h"
#include "game/userdata/client/UserDataManager.h"

namespace {

// The player, marked as changed; null if nobody is signed in.
Shared<UserInfoClient> Changing() {
    // The mark is set before the change itself, which works because listeners to Changed are
    // called after the whole reply is in. It is also set when nobody is signed in.
    UserState::MarkChanged();
    return UserDataManager::I().userInfo;
}

template <class Record>
Shared<Record> Copy(const Record& record) {
    return std::make_shared<Record>(record);
}

// ---- Storing a record. Each function returns the previous one ----

template <class Record>
Shared<Record> Put(UserInfoClient& user, const Shared<Record>& record) {
    // Kinds declared with HELD live in a list and are matched by key. A kind declared with
    // HELD_ONCE has a single field, which either wraps a pointer that can be null or is a plain
    // struct.
    if constexpr (requires { Held<Record>::In(user); }) {
        // The lookup has to come before Hold, which puts the new record in the old one's place.
        auto before = HeldLike(user, *record);
        Hold(user, record);
        return before;
    } else if constexpr (auto& field = Held<Record>::OnceIn(user); requires { field.Value(); }) {
        auto before = field.Value();
        field = record;
        return before;
    } else {
        // A plain struct has no empty state, so the result is never null and such a record never
        // counts as new.
        return Copy(std::exchange(field, *record));
    }
}

// Changes the existing record instead of replacing it, because screens observe its amount.
Shared<ResourceInfo> Put(UserInfoClient& user, const Shared<ResourceInfo>& resource) {
    auto held = HeldLike(user, *resource);
    if (!held) {
        // The list gets an object of the client's own type, not the record from the reply.
        Held<ResourceInfo>::In(user).push_back(Copy(ResourceInfoClient{resource->sub_type, resource->strValue}));
        return nullptr;
    }
    // A snapshot is needed because the held object itself is changed next; handing it out as the
    // previous record would show the new amount.
    auto before = Copy(ResourceInfo{held->sub_type, held->GetValue()});
    held->SetValue(resource->GetValue());
    return before;
}

// For a known limit only the count changes.
Shared<BuyLimitInfo> Put(UserInfoClient& user, const Shared<BuyLimitInfo>& limit) {
    auto held = HeldLike(user, *limit);
    // The explicit template argument selects the general Put. A plain call would pick this
    // overload again and recurse without end.
    if (!held) return Put<BuyLimitInfo>(user, limit);
    auto before = Copy(*held);
    held->buy_count = limit->buy_count;
    return before;
}

// ---- Records that are known already ----

bool IsKnown(const UserInfoClient&, const auto&) {
    return false;
}

// An offer that the player has already seen opens again only after it has expired.
bool IsKnown(const UserInfoClient& user, const BillingView& offer) {
    // A known offer is neither stored nor passed to Merged. If the held one ends at 1000, any
    // offer is known at time 900. At time 1100 an offer that also ends at 1000 is still known, but
    // one that ends at 2000 is taken.
    auto held = HeldLike(user, offer);
    return held &&
           (held->view_end_date > TimeManager::I().GetUnixServerTime() || held->view_end_date == offer.view_end_date);
}

// ---- Effects of some kinds of records ----

void Announce(const auto&, bool) {}

void Announce(const EquipmentInfo& equipment, bool isNew) {
    if (!isNew) return;
    GlobalEvent::SendAlarm(eAlarmType::get_equipment, equipment.tid);
    NewMarks::Add(eRewardMainType::equipment, equipment.tid);
}

// The alarm is for new butlers, but the mark is requested on each merge. That doesn't bring back a
// cleared mark, since NewMarks::Add skips keys that are already stored.
void Announce(const RuzazInfo& butler, bool isNew) {
    if (isNew) GlobalEvent::SendAlarm(eAlarmType::get_ruzaz, butler.tid);
    NewMarks::Add(eRewardMainType::ruzaz, butler.tid);
}

void Announce(const RuzazEquipmentInfo& accessory, bool) {
    NewMarks::Add(eRewardMainType::ruzaz_equipment, accessory.tid);
}

void Announce(const PlayerInfo& hero, bool isNew) {
    if (isNew) NewMarks::Add(eRewardMainType::player, hero.tid);
}

void Announce(const PlayerIconInfo& icon, bool isNew) {
    if (isNew) NewMarks::Add(eRewardMainType::player_icon, icon.tid);
}

// The records that say what the player levels, wears or shows.
template <class Record, class... Kinds>
constexpr bool isAnyOf = (std::is_same_v<Record, Kinds> || ...);
template <class Record>
constexpr bool tellsOfUse = isAnyOf<Record, PlayerInfo, RuzazInfo, PlayerEquipPreset, PlayerEquipmentInfo,
                                    RuzazEquipmentInfo, RuzazEquipmentPreset, UserViewInfo>;

}  // namespace

template <class Record>
void merging::Take(const Shared<Record>& record) {
    // The record is tested first, so that a null one doesn't mark the state as changed.
    auto user = record ? Changing() : nullptr;
    if (!user || IsKnown(*user, *record)) return;
    auto before = Put(*user, record);
    Announce(*record, !before);
    // Must follow Put and Announce: it reads the stored player, and it removes the mark just added
    // to a hero who arrives with a level above 0.
    if constexpr (tellsOfUse<Record>) NewMarks::ClearUsed();
    Merged<Record>(record, before);
}

template <class Record>
void ReplaceHeld(const Records<Record>& records) {
    auto user = Changing();
    if (!user) return;
    Records<Record> now, before;
    for (auto& record : records) {
        if (!record) continue;
        now.push_back(record);
        // Collected before the assignment below, after which the old list can no longer be
        // searched.
        before.push_back(HeldLike(*user, *record));
    }
    Held<Record>::In(*user) = now;
    // Fires after the list is complete, so a listener sees all of it. If A and B are replaced by B
    // and C, Merged fires for B with the old B and for C with null; A disappears without an event.
    for (size_t i = 0; i < now.size(); ++i) Merged<Record>(now[i], before[i]);
}

// Instantiates the templates here once, instead of in each file that merges replies.
#define HELD(Record, ...) template void merging::Take(const Shared<Record>&);
// Both sorts of kinds need the same instantiation; the variadic part of HELD swallows the field
// and the keys.
#define HELD_ONCE HELD
#include "game/userdata/HeldRecords.inc"

// The lists that replies replace as a whole.
template void ReplaceHeld(const Records<AdInfo>&);
template void ReplaceHeld(const Records<BuyLimitInfo>&);
template void ReplaceHeld(const Records<EquipRuzazEquipmentInfo>&);
template void ReplaceHeld(const Records<QuestInfo>&);
template void ReplaceHeld(const Records<RandomShopBuyLimitInfo>&);
template void ReplaceHeld(const Records<SummonInfo>&);
template void ReplaceHeld(const Records<UserStatInfo>&);

void CountAdWatched(eAdRewardType type) {
    // Changes the count in the held record, so Merged doesn't fire here.
    if (auto user = Changing()) ++HeldOrNew<AdInfo>(*user, type)->count;
}

void merging::Take(const Shared<Spent>& spent) {
    auto user = UserDataManager::I().userInfo;
    auto held = user && spent ? FindHeld<ResourceInfo>(*user, spent->sub_type) : nullptr;
    // Passes the remainder on as an ordinary resource record, which also marks the state and fires
    // Merged. With 30 held, spending 10 leaves 20 and spending 50 leaves 0. A resource that the
    // player doesn't hold is skipped.
    if (held) Take(Copy(ResourceInfo{spent->sub_type, std::max(held->GetValue() - spent->strValue, BigInteger())}));
}

void merging::Take(const Shared<RewardResult>& reward) {
    auto user = reward ? Changing() : nullptr;
    if (!user) return;
    // Rewards without a level have 0 here.
    if (reward->user_lv > 0) user->user_lv = reward->user_lv;
    // Raises the flag but never lowers it, as a reward without mail says nothing about older mail.
    if (!reward->sendMailRewardInfos.empty()) user->haveMail = true;
    auto& now = reward->curStackReward;
    Merge(now.resourceInfos, now.equipmentInfos, now.zirevInfos, now.ruzazInfos, now.playerIconInfos, now.playerInfos,
          now.ruzazEquipmentInfos, now.stickerInfos, now.puzzlePieceInfos);
    Merge(reward->artifactInfos, reward->questUpdateInfo, reward->adBuffInfos, reward->billingViews);
}

void merging::Take(const QuestUpdateInfo& update) {
    Merge(update.updateQuestInfos, update.updateSpInfos);
}

void merging::Take(const Shared<SpacePoliceInfo>& police) {
    if (!police) return;
    ReplaceHeld(police->stepInfos);
    ReplaceHeld(police->statInfos);
}

void merging::Take(const Shared<MailInfo>& mail) {
    if (!mail || !Changing()) return;
    // Mails are kept beside the player's records, not in them, so they are matched here by
    // uniqueID instead of through Held.
    auto& mails = UserDataManager::I().userMailInfos;
    auto isSame = [&](auto& held) { return held->uniqueID == mail->uniqueID; };
    auto before = Find(mails, isSame);
    AddOrReplace(mails, mail, isSame);
    Merged<MailInfo>(mail, before);
}
