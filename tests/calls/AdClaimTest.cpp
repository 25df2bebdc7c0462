// From asking for an advertisement to its reward on the server, for every purpose.
#include "game/core/app/GlobalEvent.h"
#include "game/net/NetLinks.h"
#include "game/net/ShopCalls.h"
#include "game/tables/AdTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/SummonTables.h"
#include "game/userdata/client/UserDataManager.h"
#include "tests/support/SignedInFixture.h"

using namespace std::chrono_literals;
using enum eAdRewardType;

namespace {

class AdClaimTest : public SignedInFixture {
protected:
    // A player who has earned everything that an advertisement pays once more.
    void SetUp() override {
        SignedInFixture::SetUp();
        // Without rows in this table no content waits to be unlocked.
        TableMgr::Put<tc_unlock>({});
        Pass(2h);
        Change([](Caller& caller) {
            auto& user = caller.user;
            user.userStageInfo.clear_stage_id = 5;
            user.userStageInfo.daily_stage_reward_flag = true;
            for (int mode : {1, 2, 3, 4, 5, 6, 103}) HeldOrNew<ContentInfo>(user, eContentType(mode))->level = 1;
            for (int group = 1; group <= 6; ++group) HeldOrNew<QuestInfo>(user, group)->step = 2;
            // Both areas have one reward left, so the test can tell whether a claim for area 2
            // leaves area 1 alone.
            for (int area : {1, 2}) HeldOrNew<ExpeditionInfo>(user, area)->reward_count = 1;
            HeldOrNew<UserAttendanceInfo>(user, 0)->reward_step = 14;
            // With no tickets left, a reward can't be had in exchange for one.
            caller.SetResource(eSubTypeResource::ad_ticket, 0);
        });
        GlobalEvent::CallBuyProductEvent.Add(mScope, Network::GetFreeProduct);
    }

    // How often the server has now paid for it today.
    int Watch(eAdRewardType type, int tid = 0) {
        AppManager::I().RewardAd(type, tid);
        // The claim travels to the server and back, so the count is read after things have
        // settled. It comes from the server's account and not from the client's copy, which could
        // be ahead of it.
        Settle();
        int views = 0;
        server.WithAccount(signedIn,
                           [&](Account& account) { views = Row<tc_ad_reward>(type).Views(account.user->adInfos); });
        return views;
    }

    Scope mScope;
};

TEST_F(AdClaimTest, EveryPurposeIsPaid) {
    // The game's own seasons feature no butler.
    int rarest = Row<tc_summon>(eSummonType::limit_ruzaz, 1).TIER_6_BOX;
    // The first row is copied before Put replaces the table. Row 11 is added with the rarest box
    // of a limited summon as its prize. SignIn comes afterwards, so that the player gets the
    // events of the new table.
    TableMgr::Put<tc_rate_up_summon>(
        {Row<tc_rate_up_summon>(1), {.TID = 11, .SUMMON_TID = 11, .SUMMON_RANDOM_BOX_TIER_6 = rarest}});
    SignIn(signedIn);
    // Nothing claims these.
    const std::set unclaimed{reward_raziz, reward_jj, reward_zedazed, reward_zirev, reward_spacepolice, reward_puzzle};
    // These purposes need to know what they are for. The others aren't in the map, so tids[type]
    // yields 0 for them.
    std::map<eAdRewardType, int> tids{
        {expedition_reward, 2},
        {ad_buff, 3},
        {sweep_limit_dungeon, 103},
        {limit_summon_player, UserDataManager::I().rateupSummonEventInfos.at(0)->tid},
    };
    // Goes through the purposes by number, so sweep_limit_dungeon has to stay the last: one
    // numbered after it wouldn't be tried.
    for (int number = 1; number <= int(sweep_limit_dungeon); ++number) {
        auto type = eAdRewardType(number);
        // The bool counts as 1 or 0: one view for a purpose that is paid, none for the unclaimed.
        EXPECT_EQ(Watch(type, tids[type]), !unclaimed.contains(type)) << NameOf(type);
    }
    EXPECT_TRUE(FindHeld<AdBuffInfo>(User(), 3));
    // The loop claimed area 2, so area 1 still has its reward. The claim without a tid below then
    // takes it.
    EXPECT_EQ(FindHeld<ExpeditionInfo>(User(), 1)->reward_count, 1);
    EXPECT_EQ(Watch(expedition_reward), 2) << "for all that are left";
    EXPECT_EQ(Differences(), "");
}

TEST_F(AdClaimTest, AShownBoardMakesItsOwnRollAndElseThePrizeIsShownAtOnce) {
    server.WithAccount(signedIn,
                       [](Account& account) { account.user->userFixedTimeEventInfo.marbleInfo.curNodeIdx = 1; });
    int rolls = 0, prizes = 0;
    // Nobody listens to RollMarbleForAd yet, so the first claim is made at once and its prize
    // shown.
    NetLinks::ShowRewardResultPopup.Add(mScope, [&](auto&&...) { ++prizes; });
    EXPECT_EQ(Watch(event_marble), 1);
    EXPECT_EQ(prizes, 1);
    NetLinks::RollMarbleForAd.Add(mScope, [&](bool) { ++rolls; });
    // The listener just counts and claims nothing. The server therefore still stands at the one
    // view from before.
    EXPECT_EQ(Watch(event_marble), 1);
    EXPECT_EQ(rolls, 1);
}

}  // namespace
