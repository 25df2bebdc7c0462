// The player who makes a call, with the three operations by which every call changes what the player has: pay, grant, and
// count for quests. It remembers what they did, and the reply is filled from that (see Calls.h), so that no call can
// charge or give something and forget to say so.
#pragma once

#include "game/userdata/Held.h"
#include "server/Hook.h"
#include "server/Realm.h"

class Caller {
public:
    Caller(Realm& realm, Account& account) : realm(realm), account(account), user(*account.user) {}

    Realm& realm;
    Account& account;
    UserInfo& user;

    // What the server keeps of this player beside the user record; it goes with the account.
    template <class Record>
    Record& Own() {
        return realm.Owned<Record>().Get(user.uid);
    }

    // ---- Paying ----

    BigInteger Have(eSubTypeResource type) const;
    // Refuses the call when the player hasn't that much. Tickets of the content modes count for quests.
    void Pay(eSubTypeResource type, const BigInteger& amount);
    // Sets an amount without anybody gaining or paying, as a new day does with tickets.
    void SetResource(eSubTypeResource type, const BigInteger& amount);
    // The price of an advertisement: one of today's views and, if it was skipped, a ticket, unless the player has none
    // to watch any more. Refuses the call at the daily limit.
    void WatchAd(eAdRewardType type, bool use_ticket);

    // ---- Granting ----

    // Boxes are opened at once. Throws on a kind that nobody can get.
    void Grant(const RewardInfo& reward);
    void Grant(eSubTypeResource type, const BigInteger& amount);
    void Grant(const std::vector<RewardInfo>& rewards, const BigInteger& times = 1);
    // Draws one of the contents of a box by their weights, without granting it.
    RewardInfo DrawFromBox(int box_tid);

    // ---- Counting ----

    // The player did this, so often. What a player has reached needs no telling: see Quests.h.
    void Count(eQuestActionType action, int64_t amount = 1, int64_t target = 0);

    // ---- What the call has done so far ----

    // Ends the call's work: quests and others look at what the player has reached.
    void Settle();
    RewardResult rewardResult;
    QuestUpdateInfo questUpdateInfo;
    Records<ResourceInfo> paid;    // how much of each resource, in the order of paying
    Records<ResourceInfo> totals;  // what the player now has of those that were paid or set
    Shared<AdInfo> adInfo;
};

// How a kind of reward gets to the player and into Caller::rewardResult, said by the subject that knows the kind:
//
//     static const Granting artifacts{eRewardMainType::artifact, GrantArtifact};
//
// The function tells whether the player had none of it before.
class Granting {
public:
    using Function = bool (*)(Caller&, const RewardInfo&);
    Granting(eRewardMainType kind, Function function) { All()[kind] = function; }

private:
    friend class Caller;
    static std::map<eRewardMainType, Function>& All();
};

// The record of the list that the condition holds for; when there is none, a copy of `first` is added.
template <class Record>
Shared<Record> FindOrAdd(Records<Record>& list, auto condition, const Record& first) {
    auto record = Find(list, condition);
    return record ? record : list.emplace_back(std::make_shared<Record>(first));
}

// Lists a record in a reply, once however often it changes.
template <class Record>
void Mention(Records<Record>& list, const Shared<Record>& record) {
    if (std::ranges::find(list, record) == list.end()) list.push_back(record);
}
