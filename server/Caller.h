// The player who makes a call, with the three operations by which every call changes what the player has: pay, grant,
// and count for quests. It remembers what they did, and the reply is filled from that (see Calls.h), so that no call
// can charge or grant something without reporting it.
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

    // A server-only record of this player. It is deleted with the account.
    template <class Record>
    Record& Own() {
        return realm.Owned<Record>().Get(user.uid);
    }

    // ---- Paying ----

    BigInteger Have(eSubTypeResource type) const;
    // Takes the amount, or refuses the call if the player has too little. Tickets of the content modes count for
    // quests.
    void Pay(eSubTypeResource type, const BigInteger& amount);
    // Sets an amount without counting it as gained or paid, as when a new day refills tickets.
    void SetResource(eSubTypeResource type, const BigInteger& amount);
    // Charges for an ad: one of today's views and, if it was skipped, a ticket, unless the player has bought the
    // removal of ads. Refuses the call at the daily limit.
    void WatchAd(eAdRewardType type, bool use_ticket);

    // ---- Granting ----

    // Gives a reward to the player. Boxes are opened at once. Throws on a kind that can't be granted.
    void Grant(const RewardInfo& reward);
    void Grant(eSubTypeResource type, const BigInteger& amount);
    void Grant(const std::vector<RewardInfo>& rewards, const BigInteger& times = 1);
    // Draws one of the contents of a box by their weights, without granting it.
    RewardInfo DrawFromBox(int box_tid);

    // ---- Counting ----

    // Counts an action for quests. Goals such as a level reached needn't be counted: see Quests.h.
    void Count(eQuestActionType action, int64_t amount = 1, int64_t target = 0);

    // ---- What the call has done so far ----

    // Finishes the call: quests and other hooks check what the player has reached.
    void Settle();
    RewardResult rewardResult;
    QuestUpdateInfo questUpdateInfo;
    Records<ResourceInfo> paid;    // how much of each resource, in the order of paying
    Records<ResourceInfo> totals;  // what the player now has of those that were paid or set
    Shared<AdInfo> adInfo;
};

// Registers the function that grants one kind of reward and adds it to Caller::rewardResult:
//
//     static const Granting artifacts{eRewardMainType::artifact, GrantArtifact};
//
// The function returns whether the player had none of it before.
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

// Adds a record to a reply's list, only once even if it changes several times.
template <class Record>
void Mention(Records<Record>& list, const Shared<Record>& record) {
    if (std::ranges::find(list, record) == list.end()) list.push_back(record);
}
