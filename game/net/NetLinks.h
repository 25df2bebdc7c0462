// What replies of the server tell the screens and the battle, beyond that the player's state has changed. Those parts
// answer here, so that no call has to know them; as long as one doesn't exist, the game goes on without it.
#pragma once

#include "game/core/app/Link.h"
#include "game/userdata/models/RewardResult.h"

struct NetLinks {
    // ---- Lost replies ----

    // The whole player was fetched again after a lost reply. That login may have brought an idle reward or a new day.
    static inline Event<void()> CaughtUp;

    // ---- Rewards ----

    // Shows what the player got. With a purpose, the popup offers an advertisement for more of it.
    static inline Event<void(Shared<RewardResult> rewards, eAdRewardType purpose, int tid)> ShowRewardResultPopup;
    static void ShowRewardResult(const Shared<RewardResult>& rewards) {
        ShowRewardResultPopup(rewards, eAdRewardType::none, 0);
    }

    // ---- Quests and the new day ----

    // A quest's reward is in: contents that it opened present themselves, and the story goes on.
    static inline Event<void()> QuestClaimed;
    // The screens that a claim may open.
    static inline Event<void()> AnnounceNewbieRanking, AnnounceArena, AskForReview;
    // The board of notices, which opens with each new day.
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
    // Their popups lead back to the basic stage. A promotion that was lost has tier 0.
    static inline Link<void(const ContentResult& result)> ShowContentResult{"ShowContentResult"};
    static inline Link<void(int tier)> ShowPromotion{"ShowPromotion"};

    // ---- Shop, summons and events ----

    // Opens the screen that reveals the draws.
    static inline Link<void(const struct SummonResult& result)> ShowSummonResult{"ShowSummonResult"};
    // The relay's screen, if it is open, shows that a step was taken and then calls back.
    static inline Event<void(Callback<> done)> PlayRelayPackageAni;
    // The event's board, while it is shown, makes the roll that an advertisement has paid for.
    static inline Event<void(bool use_ticket)> RollMarbleForAd;

    // ---- Clans, arena and rankings ----

    // The screen of the player's own clan, on one of its tabs, and that of a player without one.
    static inline Link<void(int shortcut)> OpenMyClan{"OpenMyClan"};
    static inline Link<void()> OpenClanSearch{"OpenClanSearch"}, CloseClanSearch{"CloseClanSearch"};
    static inline Link<void(const struct GetClanInfoRes& clan)> ShowClanInfo{"ShowClanInfo"};
    // Whom the player is about to fight in the arena.
    static inline Event<void(Shared<struct UserInfoClient> enemyInfo)> OpponentFound;
    // The arena's screen, with these standings.
    static inline Event<void(const struct GetPvpInfoRes& info)> ShowArena;

    // ---- Mail, notices and the account ----

    // The notices that run just now; their badges go by them.
    static inline Event<void(const Records<InGameNoticeInfo>& notices)> NoticesArrived;
    // Opens another player's profile; from a list of a clan's members with the member's record.
    static inline Link<void(Shared<struct UserInfoClient> user, Shared<ClanMemberInfo> info, bool clan)> ShowProfile{
        "ShowProfile"};
    // The popup of the hours away has nothing more to offer.
    static inline Event<void()> CloseIdleReward;
};
