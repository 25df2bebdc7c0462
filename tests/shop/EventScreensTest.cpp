// The limited-time events and the rate-up summon, played by taps against the local server.
#include "engine/animate/Tweens.h"
#include "engine/time/Clock.h"
#include "engine/ui/Button.h"
#include "game/core/app/AppLinks.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/net/PaidFight.h"
#include "game/net/RewardCalls.h"
#include "game/records/calls/EventCalls.h"
#include "game/records/calls/SummonCalls.h"
#include "game/tables/EventTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/ShopTables.h"
#include "game/ui/progress/PipmarkRules.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "server/shop/Seasons.h"
#include "tests/shop/ShopFixture.h"

using testing::HasSubstr;
using testing::Not;
using namespace std::chrono_literals;
using enum eSubTypeResource;
using enum eFixedTimeEventType;

namespace {

// Plays the event screens by presses and checks what is shown, what the account holds and when the
// prize appears. A test prepares the account with Change or Set, or alters a reply with Spoil,
// then opens a page with OpenAt and lets time go by: Watch for animations, Pass for days. RunTimer
// stands in for the client's regular check, which brings a new season to an open screen. The
// derived RateUpScreens does the same for the rate-up summon, with OwnCards and OpenRateUp.
class EventScreens : public ShopFixture {
protected:
    void SetUp() override {
        ShopFixture::SetUp();
        // Counts how often the prize popup is asked for, which lets tests tell whether it came too
        // early, late or not at all.
        NetLinks::ShowRewardResultPopup.Add(mScope, [this](auto&&...) { ++rewardsShown; });
    }
    Object& OpenAt(eFixedTimeEventType type) {
        Object& screen = Open("01_Contents/UI/FixedTimeEvent/RES/Bundle/FixedTimeEventPopup");
        // The page is chosen by the enum's number written as text. The screen is returned even if
        // it has closed itself meanwhile, so tests can ask whether it is still active.
        screen.Call("Shortcut", std::to_string(int(type)));
        Steps(3);
        return screen;
    }
    // Lets time pass while the player's state keeps changing, as it does during the fight.
    void Watch(double seconds) {
        // Measured by RealNow with the end fixed in advance, so the number of rounds depends on
        // how fast that clock moves on within them.
        for (double end = Clock::I().RealNow() + seconds; Clock::I().RealNow() < end;) {
            UserState::MarkChanged();
            Settle();
        }
    }
    void CloseRewards() { AppManager::I().CloseUI("01_Contents/UI/Reward/RES/Bundle/RewardResultPopup"); }
    // What the client does every five minutes.
    void RunTimer() {
        Network::SendEventCheckTimer(eTimerType::minute_5);
        Watch(1);
    }
    UserFixedTimeEventInfo& Progress() { return User().userFixedTimeEventInfo; }
    // AskAll gives the badges that are lit; being in that list once or more counts as lit.
    static bool IsLit(ePipmarkType badge) { return std::ranges::count(PipmarkRules::AskAll({}), badge); }
    // The square of the board on which the pawn is drawn, or -1 between two.
    int PawnSquare() {
        Vec2 pawn = OnScreen(*Shown("mMarblePlayer")).Center();
        for (auto& square : Shown("mRewards")->Children()) {
            // Compares centres on the screen, not the stored position, so it tells what the player
            // sees. Less than 2 units off counts as standing on the square.
            Vec2 off = OnScreen(*square).Center() - pawn;
            if (std::hypot(off.x, off.y) < 2) return square->SiblingIndex();
        }
        return -1;
    }

    static constexpr auto dice = fixed_time_event_resource_travel_1, lots = fixed_time_event_resource_summon_1;
    int rewardsShown = 0;
};

class RateUpScreens : public EventScreens {
protected:
    void SetUp() override {
        EventScreens::SetUp();
        Change([](Caller& caller) {
            auto summons = HeldOrNew<SummonInfo>(caller.user, eSummonType::player);
            // HeldOrNew makes the record if the player has none yet, so this works on a fresh
            // account too.
            summons->level = summons->level_reward = 2;
            caller.SetResource(diamond, 50'000);
        });
    }
    Object& OpenRateUp() {
        Object& screen = Open("01_Contents/UI/Summon/RES/Bundle/SummonPopup");
        Press("tab_rate_up");
        return screen;
    }
    static std::vector<int> Featured() {
        std::vector<int> tids;
        for (auto& event : UserDataManager::I().rateupSummonEventInfos) tids.push_back(event->tid);
        // Sorted so that at(0) and at(1) mean the same heroes whatever order the reply had. The
        // list is read anew at each call and follows a change of season.
        std::ranges::sort(tids);
        return tids;
    }
    void OwnCards(int tid, int count, bool isAtLastLimit) {
        // Comes first, because FindHeld below needs the hero to be there. The count is then set
        // outright, not added to.
        Give(eRewardMainType::player, tid);
        Change([=](Caller& caller) {
            auto hero = FindHeld<PlayerInfo>(caller.user, tid);
            hero->count = count;
            // Raises the limit until the table names no more copies for a next step, which is the
            // last limit. With isAtLastLimit false the loop doesn't run and the hero stays as
            // given.
            while (isAtLastLimit && TableMgr::Get<tc_player>(tid)->BreakLimitCopies(hero->breaklimit))
                ++hero->breaklimit;
        });
    }
};

}  // namespace

// ---- The screen ----

TEST_F(EventScreens, OnlyRunningEventsHaveTabsAndAMissingOneGivesWayToTheFirst) {
    server.Spoil(GetFixedTimeEventReq::path, [](auto& reply) {
        auto res = FromJson<GetFixedTimeEventRes>(reply.body);
        // After the first event is erased the others move up, so at(2) is the one that stood at 3,
        // the card event. Ending when it starts, it is never running. The test then opens just
        // that page and has to land on the random summon, the first one left.
        res.eventInfos->erase(res.eventInfos->begin());
        res.eventInfos->at(2)->end_date = res.eventInfos->at(2)->start_date;
        reply.body = ToJson(res);
    });
    OpenAt(zedadaCard);
    EXPECT_FALSE(Shown("tab_marble"));
    EXPECT_FALSE(Shown("tab_card"));
    EXPECT_TRUE(Shown("FixedTimeEventGroupRandomSummon"));
    Press("tab_treasure");
    EXPECT_THAT(TextOf("head"), HasSubstr("보물찾기"));
}

TEST_F(EventScreens, OfTwoEventsOfAKindTheRunningOneIsShown) {
    server.Spoil(GetFixedTimeEventReq::path, [](auto& reply) {
        auto res = FromJson<GetFixedTimeEventRes>(reply.body);
        // A copy, so that ending it and changing its shop leaves the running event alone. It is
        // put in front, where a search that takes the first event of the kind would find the wrong
        // one.
        auto past = std::make_shared<FixedTimeEventInfo>(*res.eventInfos->at(int(randomSummon)));
        past->end_date = past->start_date;
        past->shop_category = 2;
        res.eventInfos->insert(res.eventInfos->begin(), past);
        reply.body = ToJson(res);
    });
    OpenAt(randomSummon);
    Press("tab_goods");
    EXPECT_FALSE(Shown("obj_expired"));
    // This item is on the running event's shelf; the past copy points to category 2.
    EXPECT_TRUE(Shown("goods_401"));
}

TEST_F(EventScreens, TheScreenClosesWithoutEventsAndWithoutAReply) {
    // The reply is altered before the screen opens, since opening is what asks for the events.
    server.Spoil(GetFixedTimeEventReq::path, [](auto& reply) {
        auto res = FromJson<GetFixedTimeEventRes>(reply.body);
        res.eventInfos->clear();
        reply.body = ToJson(res);
    });
    EXPECT_FALSE(OpenAt(marble).IsActive());
    EXPECT_THAT(TextOf(), HasSubstr("진행중인 이벤트가 없습니다."));

    Start();
    server.Spoil(GetFixedTimeEventReq::path, [](auto& reply) { reply.hangUp = true; });
    EXPECT_FALSE(OpenAt(marble).IsActive());
}

TEST_F(EventScreens, ASeasonTurnsWhileTheBoardIsOpen) {
    Change([](Caller& caller) { caller.user.userFixedTimeEventInfo.marbleInfo = {7, 2, 9}; });
    OpenAt(marble);
    auto end = UserDataManager::I().fixedTimeEventInfos.at(0)->end_date;
    // Rounded down to whole seconds and stopped 90 seconds before the end, which the head shows as
    // one full minute. The next 100 seconds then go 10 seconds past the end.
    Pass(std::chrono::floor<std::chrono::seconds>(end - TimeManager::I().GetServerTime()) - 90s);
    EXPECT_THAT(TextOf("head"), HasSubstr("남은 시간 : 00:01"));
    Pass(100s);
    EXPECT_TRUE(Shown("obj_expired"));
    // The season is over, but the new one hasn't been fetched, so the old position stays on the
    // board until the timer runs.
    EXPECT_EQ(PawnSquare(), 7);
    Photograph("event_expired");

    RunTimer();
    // Only seconds of the new season are gone, yet the days are rounded down, so a season of 14
    // days shows 13.
    EXPECT_THAT(TextOf("head"), HasSubstr("남은 시간 : 13일"));
    EXPECT_EQ(PawnSquare(), 0);
    Press("mBtnRollDice");
    // The count began anew with the season, so a single roll makes it 1.
    EXPECT_EQ(Progress().marbleInfo.useDiceCnt, 1);
}

TEST_F(EventScreens, ANewSeasonRestocksTheOpenEventShop) {
    OpenAt(treasure);
    Press("tab_packages");
    Press("treasure_event_1/btn_buy");
    AppManager::I().ClearGlobalMsgs();
    Wait(0.3);
    EXPECT_THAT(TextOf("treasure_event_1"), HasSubstr("매진"));
    Pass(14 * 24h);
    RunTimer();
    EXPECT_THAT(TextOf("treasure_event_1"), Not(HasSubstr("매진")));
    Press("treasure_event_1/btn_buy");
    // Sold out again shows that the second purchase was booked against the new season's limit and
    // not refused by the old one.
    EXPECT_TRUE(TableMgr::Get<tc_shop_billing>("treasure_event_1")->IsSoldOut(User().buyLimitInfos));
}

// ---- The board ----

TEST_F(EventScreens, ThePawnWalksOnlyAfterTheWheelAndThePrizeComesLast) {
    // Square 19 is the last one, so whatever is rolled leads across the start and completes a lap.
    Change([](Caller& caller) { caller.user.userFixedTimeEventInfo.marbleInfo.curNodeIdx = 19; });
    Object& screen = OpenAt(marble);
    Press("mBtnRollDice");
    // The reply has already moved the pawn in the player's data, while the screen still has the
    // wheel and the walk before it. The rest of the test compares the two.
    int square = Progress().marbleInfo.curNodeIdx;
    Watch(3);
    Photograph("event_wheel");
    ASSERT_TRUE(Shown("mRouletteTF"));
    EXPECT_EQ(PawnSquare(), 19);
    EXPECT_THAT(TextOf("obj_board"), HasSubstr("현재 완주 0회"));
    // From square 19, a roll of n ends on square n - 1, and the wheel's six numbers lie 60 degrees
    // apart. A 4 leads to square 3 and an angle of 180.
    EXPECT_NEAR(std::fmod(Shown("mRouletteTF")->Angles().z, 360), square * 60, 0.1) << "the rolled number is on top";
    // Until the walk is over the player can't leave by a tab, the button or the back key.
    EXPECT_FALSE(CanTouch("tab_treasure") || CanTouch("btn_back") || screen.Get<UIBase>()->isPossibleBackBtnEvent);

    std::vector<int> way{19}, expected{19};
    // Ends when the controls come back, or after 300 frames if they don't, in which case the
    // comparison of the ways tells how far the pawn got.
    for (int frame = 0; frame < 300 && !Shown("mControls"); ++frame) {
        EXPECT_EQ(rewardsShown, 0);
        Steps(1);
        // Frames between two squares give -1 and are skipped, as are repeats, so way holds each
        // stop once in order.
        if (int at = PawnSquare(); at >= 0 && at != way.back()) way.push_back(at);
    }
    for (int at = 0; at <= square; ++at) expected.push_back(at);
    EXPECT_EQ(way, expected);
    // The start square has no prize of its own, so a rolled 1 shows no popup.
    EXPECT_EQ(rewardsShown, square == 0 ? 0 : 1);

    CloseRewards();
    // Read after the walk's prize was given, as that may have been diamonds too. What follows is
    // the lap's reward alone.
    BigInteger before = Have(diamond);
    Press("milestone_10001");
    EXPECT_EQ(Have(diamond), before + 100);
}

TEST_F(EventScreens, WithoutDiceAnAdvertisementRollsAndAFailedRollGivesTheBoardBack) {
    Set(dice, 1);
    OpenAt(marble);
    EXPECT_FALSE(Shown("obj_ads"));
    // Takes the die away on the server while the client still believes it has one. The roll is
    // therefore sent and refused, and the board must not stay blocked.
    server.WithAccount("mina", [](Account& account) { FindHeld<ResourceInfo>(*account.user, dice)->SetValue(0); });
    Press("mBtnRollDice");
    EXPECT_FALSE(Shown("mRouletteAniObj") || Shown("mBlocker"));

    Start();
    OpenAt(marble);
    Press("mBtnRollDice");
    EXPECT_EQ(server.Count(UseMarbleDiceReq::path), 1);
    EXPECT_TRUE(CanTouch("obj_ads"));
    // Calls the link that rolls for an advertisement directly, so no advertisement has to be
    // played.
    NetLinks::RollMarbleForAd(false);
    // Long enough for the wheel and the walk together, so the pawn has come to rest.
    Watch(7);
    EXPECT_GT(PawnSquare(), 0);
    EXPECT_THAT(TextOf("obj_ads"), HasSubstr("1 / "));
}

TEST_F(EventScreens, ARollThatIsStoppedOnTheWayOutOfTheGameIsNoError) {
    Set(dice, 1);
    Object& screen = OpenAt(marble);
    Press("mBtnRollDice");
    // Stops in the middle of the roll, while it still waits for its animations. Stopping them all
    // must end the roll without an error and without closing the screen.
    Watch(2.3);
    Tweens::StopAll();
    Steps(3);
    EXPECT_TRUE(screen.IsActive());
    EXPECT_THAT(Complaints(), testing::IsEmpty());
}

// ---- The lottery and the letters ----

TEST_F(EventScreens, DrawsEndAtThePrizesLeftAndSoDoesTheBadge) {
    Change([](Caller& caller) {
        caller.SetResource(lots, 10);
        for (auto& prize : TableMgr::GetList<tc_event_random_shop>(1)) {
            // Prize 5 has two of its 15 left, so 13 count as bought; the others are sold out.
            // Which prize is drawn is thus certain.
            int left = prize->SHOP_TID == 5 ? 2 : 0;
            HeldOrNew<RandomShopBuyLimitInfo>(caller.user, prize->SHOP_TID)->buy_count = prize->BUY_LIMIT - left;
        }
    });
    BigInteger before = Have(diamond);
    OpenAt(randomSummon);
    EXPECT_TRUE(IsLit(ePipmarkType::fixed_time_event_summon));
    Press("btn_draw");
    // The presses ask for more than there is: ten lots are held, but only two prizes remain, so
    // the draw stops at 2 and 8 lots are left.
    for (int i = 0; i < 4; ++i) Press("btn_plus");
    Press("btn_confirm");
    EXPECT_THAT(TextOf("prize_5"), HasSubstr("2 / 15")) << "until the balloon has burst";
    EXPECT_EQ(rewardsShown, 0);
    Watch(2.5);
    EXPECT_EQ(rewardsShown, 1);
    EXPECT_EQ(Have(lots), 8);
    EXPECT_EQ(Have(diamond), before + 100);
    EXPECT_THAT(TextOf("prize_5"), HasSubstr("0 / 15"));
    // The badge goes out although lots remain, because there is nothing left to draw.
    EXPECT_FALSE(IsLit(ePipmarkType::fixed_time_event_summon));
    CloseRewards();
    Wait(0.3);
    Photograph("event_lottery_sold_out");
}

TEST_F(EventScreens, AWordNeedsEachLetterAsOftenAsItHasItAndSpareLettersBuyGoods) {
    // The letters' resources follow each other from 701: C is 703, E is 705 and T is 720.
    auto letter = [](char sign) { return eSubTypeResource(701 + sign - 'A'); };
    Change([&](Caller& caller) {
        // Emptied first, so letters the account had before don't complete a word.
        for (char sign = 'A'; sign <= 'Z'; ++sign) caller.SetResource(letter(sign), 0);
        for (char sign : std::string("CATEIM")) caller.SetResource(letter(sign), sign == 'E' ? 5 : 1);
    });
    OpenAt(alphabet);
    std::string grey;
    for (auto* group : Shown("word_4")->GetAllBelow<CanvasGroup>()) grey += group->grey ? 'x' : '.';
    // With a single T in hand both of the word's Ts are grey, the first and the fourth sign. The
    // two Es are not, since five are held.
    EXPECT_THAT(grey, testing::StartsWith("x..x...")) << "TEA TIME has two Ts";
    Press("word_1/btn_reward");
    EXPECT_EQ(Have(letter('C')), 0);
    CloseRewards();

    Press("tab_letters");
    // The last C went into the word, so its letter is no longer offered for exchange.
    EXPECT_FALSE(Shown("letter_703"));
    Press("letter_705");
    Press("btn_minus");
    for (int i = 0; i < 4; ++i) Press("btn_plus");
    Press("btn_confirm");
    EXPECT_EQ(Have(fixed_time_event_alphabet_coin), 50);
    CloseRewards();

    Press("tab_goods");
    Press("goods_503/btn_buy");
    Press("btn_confirm");
    // The price takes all 50 coins earned from the letters, which shows that the exchanged coins
    // can be spent right away.
    EXPECT_EQ(Have(fixed_time_event_alphabet_coin), 0);
}

// ---- The cards and the treasure ----

TEST_F(EventScreens, NoCoinIsSpentWhileTheCardStageCantBeEnteredAndAPaidEntryWaits) {
    bool isPossible = false, isBusy = true;
    int entries = 0;
    // The answers are read by reference, so the test can change them while the screen is open.
    GlobalEvent::IsPossibleChangeContent.Add(mScope, [&] { return isPossible; });
    AppLinks::IsBattlefieldBusy.Add(mScope, [&] { return isBusy; });
    GlobalEvent::ChangeContent.Add(mScope, [&](auto&&...) { ++entries; });
    Object& screen = OpenAt(zedadaCard);
    Press("btn_start");
    // Entering isn't possible, so the press must end before the coin is paid.
    EXPECT_EQ(Have(fixed_time_event_zedada_coin), 2);
    isPossible = true;
    Press("btn_start");
    EXPECT_EQ(Have(fixed_time_event_zedada_coin), 1);
    // Here the coin is paid, but the battlefield is busy: the entry has to be kept and carried out
    // once that ends, or the coin would be lost.
    EXPECT_EQ(entries, 0) << "a change of content began before the reply came";
    isBusy = false;
    Steps(2);
    EXPECT_EQ(entries, 1);
    EXPECT_FALSE(screen.IsActive());
}

TEST_F(EventScreens, TheTreasureLeadsToTheNextLevelExceptOnTheLast) {
    Set(fixed_time_event_treasure_key, 4);
    OpenAt(treasure);
    EXPECT_FALSE(CanTouch("place_0/obj_close"));
    for (int place : {1, 3, 5, 7}) {
        Press(fmt::format("place_{}/obj_close", place));
        // For places 1, 3, 5 and 7 the halves are 0, 1, 2 and 3, the number of prizes from earlier
        // chests. The current one must not be shown yet.
        EXPECT_EQ(rewardsShown, place / 2) << "the chest opens first";
        Watch(1.5);
        CloseRewards();
    }
    EXPECT_EQ(rewardsShown, 4);
    EXPECT_EQ(Have(fixed_time_event_treasure_treasure), 1);
    Press("btn_next");
    Press("mBtn1");
    EXPECT_EQ(TextOf("txt_treasure_info"), "2단계");
    // Place 0 couldn't be touched on the first level, so this also shows that the second level has
    // a layout of its own.
    EXPECT_TRUE(CanTouch("place_0/obj_close"));
    Press("btn_chances");
    EXPECT_THAT(TextOf("TreasureInfoPopup"), HasSubstr("25.00%"));

    // Progress on level 12 with the treasure found. There is no level after it, so the button to
    // go on must be missing.
    Change([](Caller& caller) { caller.user.userFixedTimeEventInfo.treasureInfo = {12, 12, true, {0}, {0}}; });
    Start();
    OpenAt(treasure);
    EXPECT_TRUE(Shown("obj_treasure") && Shown("obj_finished"));
    EXPECT_FALSE(Shown("btn_next"));
    Photograph("event_treasure_finished");
}

TEST_F(EventScreens, TheHuntsQuestsPayKeysAndPutItsBadgeOut) {
    OpenAt(treasure);
    EXPECT_TRUE(IsLit(ePipmarkType::fixed_time_event_treasure));
    Press("tab_quests");
    Press("btn_rewardall");
    // One key was there from the start and one comes from the quests.
    EXPECT_EQ(Have(fixed_time_event_treasure_key), 1 + 1);
    EXPECT_FALSE(IsLit(ePipmarkType::fixed_time_event_treasure));
}

TEST_F(EventScreens, TheOpenQuestListFollowsTheNextHuntsCategory) {
    OpenAt(treasure);
    Press("tab_quests");
    EXPECT_TRUE(Shown("quest_3101"));
    // Changes the event in the client's data while the list is open, as a new hunt would. The list
    // has to drop the old category's quests without being opened again.
    UserDataManager::I().fixedTimeEventInfos.at(int(treasure))->shop_category = 2;
    Wave();
    EXPECT_FALSE(Shown("quest_3101"));
}

TEST_F(EventScreens, EveryPageFits) {
    Change([](Caller& caller) {
        // Progress in the middle of things, with rewards partly taken and with neither dice nor
        // card coins, so the pages are also seen in the state where something is lacking.
        caller.user.userFixedTimeEventInfo.marbleInfo = {8, 3, 16, {10001}, {20001}};
        caller.user.userFixedTimeEventInfo.treasureInfo = {5, 5, true, {0, 7, 2}, {3, 0, 1}};
        caller.SetResource(dice, 0);
        caller.SetResource(fixed_time_event_zedada_coin, 0);
    });
    const std::pair<eFixedTimeEventType, std::string> pages[] = {
        {marble, "tab_board"},    {marble, "tab_packages"},  {randomSummon, "tab_draw"}, {randomSummon, "tab_packages"},
        {alphabet, "tab_words"},  {alphabet, "tab_letters"}, {zedadaCard, "tab_card"},   {treasure, "tab_hunt"},
        {treasure, "tab_quests"}, {treasure, "tab_goods"},   {treasure, "btn_chances"}};
    for (auto& page : pages) {
        // The page is opened inside the function handed over, and the screen's parent is returned,
        // so the view isn't limited to the screen object itself.
        LookAt(fmt::format("event_{}_{}", NameOf(page.first), page.second), [&]() -> Object& {
            Object& screen = OpenAt(page.first);
            Press(page.second);
            return *screen.Parent();
        });
    }
}

// ---- The rate-up summon ----

TEST_F(RateUpScreens, DrawsCountForTheChosenHeroAndEarnHisRewards) {
    // The second hero, because the first is chosen by default and would get the points even if the
    // press did nothing.
    int tid = Featured().at(1);
    OpenRateUp();
    Press(fmt::format("rateup_{}", tid));
    Watch(0.5);
    Press("btn_summon_10");
    EXPECT_EQ(FindHeld<RateUpSummonEventRewardInfo>(User(), tid)->reward_point, 10);
    AppManager::I().CloseUI("01_Contents/UI/Summon/RES/Bundle/SummonResultPopup");
    Wait(0.3);
    EXPECT_TRUE(Shown("obj_reward_pipmark"));
    Press("btn_track");
    Press("btn_track_reward");
    EXPECT_EQ(FindHeld<RateUpSummonEventRewardInfo>(User(), tid)->reward_step, 1);
    EXPECT_FALSE(Shown("obj_reward_pipmark"));
    CloseRewards();

    // Two weeks on, the featured heroes change. The open popup has to close, the old tab has to go
    // and the choice falls back to the first of the new ones.
    Pass(14 * 24h);
    RunTimer();
    EXPECT_FALSE(Shown("RateUpSummonEventPopup"));
    EXPECT_FALSE(Shown(fmt::format("rateup_{}", tid)));
    auto* first = Shown(fmt::format("rateup_{}", Featured().at(0)));
    EXPECT_TRUE(first && first->Get<Button>()->selected);

    // Without a running event the tab itself disappears, and the ordinary summon has to take its
    // place instead of an empty page.
    UserDataManager::I().rateupSummonEventInfos.clear();
    Watch(0.5);
    EXPECT_FALSE(Shown("tab_rate_up"));
    EXPECT_TRUE(Shown("summonSlot"));
}

TEST_F(RateUpScreens, OnlySpareCardsOfHeroesAtTheirLastLimitAreExchanged) {
    // A hundred cards, but the hero can still use them for his limit, so there is nothing to
    // exchange and the popup stays away.
    OwnCards(2000, 100, false);
    OpenRateUp();
    Press("btn_exchange");
    EXPECT_FALSE(Shown("ChangePlayerCardPopup"));

    OwnCards(1000, 25, true);
    OwnCards(3002, 5, true);
    Press("btn_exchange");
    EXPECT_THAT(TextOf("ChangePlayerCardPopup"),
                testing::AllOf(HasSubstr("X 3"), HasSubstr("20"), Not(HasSubstr("100"))));
    Press("btn_change");
    // The popup closes by itself once nothing is left to exchange.
    EXPECT_FALSE(Shown("ChangePlayerCardPopup"));
    EXPECT_EQ(Have(ticket_summon_limit_player), 3);
    // Of 25 cards 20 were handed in, the number the popup named; the 5 that remain don't make up
    // another exchange.
    EXPECT_EQ(FindHeld<PlayerInfo>(User(), 1000)->count, 5);
}

TEST_F(RateUpScreens, AnExchangeWhoseReplyWasLostLeavesNothingToExchange) {
    OwnCards(1000, 25, true);
    OpenRateUp();
    Press("btn_exchange");
    // Set after the popup has opened, so the exchange is carried out and only its answer is lost.
    server.Spoil(ChangePlayerCardReq::path, [](auto& reply) { reply.hangUp = true; });
    Press("btn_change");
    Watch(2);
    // The client has learnt of the exchange without that reply, so the popup can't offer the same
    // cards a second time.
    EXPECT_EQ(FindHeld<PlayerInfo>(User(), 1000)->count, 5);
    EXPECT_FALSE(Shown("ChangePlayerCardPopup"));
}

TEST_F(RateUpScreens, EveryPageFits) {
    OwnCards(1000, 25, true);
    Change([&](Caller& caller) {
        int tid = Featured().at(0);
        *Seasons::RateUpProgress(caller, tid) = {tid, 1, 75};
    });
    // The buttons lead to the tab, the reward track, the exchange, the skill and the info, each
    // from a freshly opened screen.
    for (std::string button : {"tab_rate_up", "btn_track", "btn_exchange", "btn_skill", "btn_rateup_info"}) {
        LookAt("rateup_" + button, [&]() -> Object& {
            Object& screen = OpenRateUp();
            Press(button);
            return *screen.Parent();
        });
    }
}
