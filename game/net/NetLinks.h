// Events through which server replies reach the screens and the battle without including them. Changes of the player's
// state go through UserState::Changed instead. An event without a handler does nothing.
#pragma once

#include "game/core/app/Link.h"
#include "game/records/RewardResult.h"

struct NetLinks {
    // ---- Lost replies ----

    // The whole player was fetched again after a lost reply. That login may have brought an idle reward or a new day.
    static inline Event<void()> CaughtUp;

    // ---- Rewards ----

    // Shows the rewards that the player got. With a `purpose`, the popup offers an ad for more.
    static inline Event<void(Shared<RewardResult> rewards, eAdRewardType purpose, int tid)> ShowRewardResultPopup;
    static void ShowRewardResult(const Shared<RewardResult>& rewards) {
        ShowRewardResultPopup(rewards, eAdRewardType::none, 0);
    }

    // ---- Quests and the new day ----

    // A quest's reward was claimed. Newly unlocked contents are announced, and the story continues.
    static inline Event<void()> QuestClaimed;
    // Open the popups that may follow a quest claim.
    static inline Event<void()> AnnounceNewbieRanking, AnnounceArena, AskForReview;
    // Opens the notice board, as happens on each new day.
    static inline Event<void()> ShowNotices;

    // ---- Growth ----

    // Show what came of combining: a single result, or all results with the successes and failures of each tier and
    // the tids of those that the player had none of.
    template <class Record>
    using ShowCombined = Event<void(const Records<Record>& results, const std::vector<int>& success,
                                    const std::vector<int>& failed, const std::vector<int>& newInfos)>;
    static inline Event<void(eRewardMainType kind, int tid)> ShowCombinedOne;
    static inline ShowCombined<RuzazInfo> ShowCombinedRuzazList;
    static inline ShowCombined<RuzazEquipmentInfo> ShowCombinedRuzazEquipmentList;

    // ---- Stages and content modes ----

    // How a run of a content mode ended, and the best one before it.
    struct ContentResult {
        eContentType type{};
        bool clear = false;
        Shared<RewardResult> rewards;
        int curLevel = 0;
        BigInteger curScore;
        int bestLevel = 0;
        BigInteger bestScore;
        bool unreported = false;  // the score didn't reach the server
    };
    // Open the result popups, which then return to the basic stage. A failed promotion has tier 0.
    static inline Link<void(const ContentResult& result)> ShowContentResult{"ShowContentResult"};
    static inline Link<void(int tier)> ShowPromotion{"ShowPromotion"};

    // ---- Shop, summons and events ----

    // Opens the screen that reveals the draws.
    static inline Link<void(const struct SummonResult& result)> ShowSummonResult{"ShowSummonResult"};
    // The relay's screen, if it is open, shows that a step was taken, and then what it has brought.
    static inline Event<void(Shared<RewardResult> rewards)> PlayRelayPackageAni;
    // An ad has paid for a dice roll. The event's board makes the roll if it is shown.
    static inline Event<void(bool use_ticket)> RollMarbleForAd;

    // ---- Clans, arena and rankings ----

    // Open the screen of the player's clan on one of its tabs, and the screen for a player without a clan.
    static inline Link<void(int shortcut)> OpenMyClan{"OpenMyClan"};
    static inline Link<void()> OpenClanSearch{"OpenClanSearch"}, CloseClanSearch{"CloseClanSearch"};
    static inline Link<void(const struct GetClanInfoRes& clan)> ShowClanInfo{"ShowClanInfo"};
    // The server has matched an opponent for the arena.
    static inline Event<void(Shared<struct UserInfoClient> enemyInfo)> OpponentFound;
    // Opens the arena's screen with these standings.
    static inline Event<void(const struct GetPvpInfoRes& info)> ShowArena;

    // ---- Mail, notices and the account ----

    // Opens the mailbox over all other screens.
    static inline Link<void()> OpenMailbox{"OpenMailbox"};
    // The current notices have arrived. Their badges are updated from this list.
    static inline Event<void(const Records<InGameNoticeInfo>& notices)> NoticesArrived;
    // Opens another player's profile. When it is opened from a clan's member list, `info` is the member's record.
    static inline Link<void(Shared<struct UserInfoClient> user, Shared<ClanMemberInfo> info, bool clan)> ShowProfile{
        "ShowProfile"};
};
