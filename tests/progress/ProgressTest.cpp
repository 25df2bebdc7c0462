/*
 * Plays the client against a test server and checks how quests are counted, claimed and listed,
 * and how the guide arrow and the story lead the player. A test usually writes the same state to
 * both sides, the server's through OnServer and the client's through Merge, because neither write
 * reaches the other. It then taps controls by their names and compares what is shown, where the
 * arrow rests and how many requests of a kind the server has counted. In the tests of the fight
 * OpenField comes first, since the arrow and the field's buttons are looked up in the running
 * world. The list tests at the end open quest screens directly and change the account through
 * Change.
 */
#include "engine/object/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/FreePlace.h"
#include "engine/ui/ListView.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/NetLinks.h"
#include "game/net/QuestCalls.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/StageCalls.h"
#include "game/tables/GuideTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/progress/GuideArrow.h"
#include "game/ui/progress/PipmarkManager.h"
#include "game/ui/progress/ScenarioManager.h"
#include "game/ui/widgets/ProgressBar.h"
#include "game/userdata/Merge.h"
#include "tests/support/GrowthScreenFixture.h"
#include "tests/support/ModeFixture.h"

using namespace std::chrono_literals;
using testing::HasSubstr;

namespace {

// Quest groups, the keys by which FindHeld picks a QuestInfo. The step within a group is given to
// SetQuest separately.
constexpr int mainQuest = 100, dailyVisit = 2, dailyMonsters = 3, dailySeconds = 4, repeatedMonsters = 11;

// ---- Over the fight ----

class MainQuestTest : public ModeFixture {
protected:
    static UserInfoClient& User() { return MyTeam().User(); }
    // The client's own record, not a copy: it follows every later count. The group must already be
    // held, as the result of FindHeld is dereferenced unchecked.
    static QuestInfo& Quest(int group) { return *FindHeld<QuestInfo>(User(), group); }
    // On both sides, as a count that has started over.
    void SetQuest(int group, int step, int64_t value = 0) {
        // The later update_date is what lets a lower value replace a higher count. With an equal
        // date Merge would keep the count that the client already has, as the first test below
        // shows.
        QuestInfo quest{group, step, value, Quest(group).update_date + 1};
        OnServer([&](Caller& caller) { *FindHeld<QuestInfo>(caller.user, group) = quest; });
        Merge(std::make_shared<QuestInfo>(quest));
        Frame();
    }
    // Grants one of each weapon on the server and merges an equal record into the client, so that
    // both sides agree when a request names the weapon.
    void Own(std::initializer_list<int> weapons) {
        for (int tid : weapons) {
            OnServer([=](Caller& caller) { caller.Grant(RewardInfo{int(eRewardMainType::equipment), tid, 1}); });
            Merge(std::make_shared<EquipmentInfo>(EquipmentInfo{.tid = tid, .count = 1}));
        }
    }
    static GuideArrow& Arrow() { return *World::I().Find<GuideArrow>(); }
    // The name of the control at which the arrow comes to rest; empty without an arrow.
    std::string Pointed() {
        // The arrow needs time to travel; asked earlier, this would name whatever lies under it on
        // its way.
        Wait(1.2);
        auto* mark = Arrow().Host().Children().front().get();
        if (!mark->IsActive()) return "";
        // Asks what a tap at the mark would hit, not what the arrow was told to aim at. A control
        // covered by another one therefore yields the name of the cover. The hit may be a label
        // inside a button, so the nearest Control at or above it gives the name.
        Object* hit = Hand::At(mark->GetAbove<Canvas>()->ToScreen(mark->WorldPosition()));
        return hit->GetAbove<Control>()->Host().name;
    }
    // Taps these, and expects that the arrow points at each before.
    void Follow(std::initializer_list<const char*> names) {
        // A wrong target is only recorded, and the tap still goes to the named control. A failed
        // tap ends Follow, but not the test that called it.
        for (const char* name : names) {
            EXPECT_EQ(Pointed(), name);
            ASSERT_TRUE(Tap(name)) << name;
        }
    }
};

TEST_F(MainQuestTest, CountsOutliveOlderRepliesAndReachTheServer) {
    OpenField();
    SetQuest(mainQuest, 6);
    SetQuest(dailyMonsters, 1);
    // A copy with count 0, which the kills below don't touch. Merged with its date unchanged it
    // must not undo the 19; with a later date its 0 must win.
    QuestInfo older = Quest(dailyMonsters);
    GlobalEvent::MonsterKillEvent(19);
    EXPECT_EQ(TextOf("txt_quest_value"), "19/20");
    Merge(std::make_shared<QuestInfo>(older));
    EXPECT_EQ(Quest(dailyMonsters).currentValue, 19);

    GlobalEvent::MonsterKillEvent(1);
    Follow({"btn_main_quest_reward"});
    ASSERT_TRUE(PlayUntil([] { return Quest(mainQuest).step == 7; }, 5));
    // The test never sends the daily count itself. The claim of the main quest has to bring all 19
    // + 1 = 20 kills to the server.
    OnServer([](Caller& caller) { EXPECT_EQ(FindHeld<QuestInfo>(caller.user, dailyMonsters)->currentValue, 20); });

    ++older.update_date;
    Merge(std::make_shared<QuestInfo>(older));
    EXPECT_EQ(Quest(dailyMonsters).currentValue, 0) << "a new day";
}

TEST_F(MainQuestTest, TheKillThatCompletesAQuestLightsItsBadge) {
    OpenField();
    // One kill short of completion: 999 must leave the badge dark, and the next kill makes 1000.
    SetQuest(repeatedMonsters, 1, 999);
    auto isLit = [] { return PipmarkManager::I().GetPipmarkState(ePipmarkType::lobby_quest_repeat); };
    Wait(1);
    ASSERT_FALSE(isLit());
    GlobalEvent::MonsterKillEvent(1);
    Frame();
    EXPECT_TRUE(isLit());
}

TEST_F(MainQuestTest, ATickOfTheClockCountsOneSecondAtMost) {
    int64_t before = Quest(dailySeconds).currentValue;
    DateTime later = TimeManager::I().GetServerTime() + 1h;
    // The four times add 2 seconds in all, although the first alone jumps ahead by 3600. A
    // repeated time and a small step back must not add up to more.
    for (DateTime time : {later, later, later - 5s, later + 1s}) TimeManager::RefreshTimeEvent(time);
    EXPECT_EQ(Quest(dailySeconds).currentValue, before + 2);
    // After a step back of a whole hour counting goes on from the new time: both ticks add a
    // second, 2 + 2 = 4. Otherwise the count would stand still until the clock had caught up.
    for (DateTime time : {later - 1h, later - 1h + 1s}) TimeManager::RefreshTimeEvent(time);
    EXPECT_EQ(Quest(dailySeconds).currentValue, before + 4) << "the clock was corrected";
}

TEST_F(MainQuestTest, AWaitingRewardTakesItsPlaceFromStepTwelveOn) {
    OpenField();
    SetQuest(mainQuest, 11);
    EXPECT_TRUE(IsShown("main_quest_11"));
    // The visit's reward has been waiting since before step 11, yet only from step 12 on does it
    // take the main quest's place. Moving dailyVisit to step 2 clears it; later tests do so first
    // to keep the main quest in view.
    SetQuest(mainQuest, 12);
    EXPECT_TRUE(IsShown("side_quest")) << "today's visit";
    SetQuest(dailyVisit, 2);
    EXPECT_TRUE(IsShown("main_quest_12"));
    // 3500 kills hold three full thousands, so three rewards wait and the remaining 500 pay
    // nothing.
    SetQuest(repeatedMonsters, 1, 3500);
    EXPECT_EQ(TextOf("side_quest/txt_count"), "30") << "three times ten diamonds";
}

TEST_F(MainQuestTest, AClaimIsSentOnceAndComesBackWhenItFails) {
    OpenField();
    SetQuest(mainQuest, 3, 2);
    Refuse(QuestRewardReq::path);
    // Both buttons are fetched before the click, because the claim button is hidden afterwards and
    // couldn't be found by name. Its parent is a button of its own.
    auto* claim = Hand::Shown("btn_main_quest_reward").at(0)->Get<Button>();
    auto* widget = claim->Host().Parent()->Get<Button>();
    claim->Click();
    // A quest update arrives while the claim is under way. It must not bring the claim button
    // back, or a second request could be sent.
    GlobalEvent::UpdateClientSideQuestEvent();
    widget->Click();
    EXPECT_FALSE(claim->IsActive());
    EXPECT_EQ(AppManager::I().GetActiveUICount(), 0) << "a second tap leads nowhere";
    // Once the server has refused, the reward can be claimed again. The count of 1 below includes
    // the refused request, so nothing was repeated unasked.
    EXPECT_TRUE(Shows("btn_main_quest_reward", 5));
    EXPECT_EQ(server.Count(QuestRewardReq::path), 1);
}

TEST_F(MainQuestTest, TheArrowFindsAPlayerWhoStrays) {
    OpenField();
    // Two weapons, so that there is a wrong one to choose.
    Own({2001, 2002});
    SetQuest(dailyVisit, 2);
    SetQuest(mainQuest, 53);
    Follow({"btn_inventory", "tab_dorvik", "weapon_2001"});
    EXPECT_EQ(Pointed(), "btn_equip");
    Photograph("guide");
    // What he taps, and where the arrow points then. The pairs build on each other: each starts on
    // the screen that the one before has left, so their order matters. After the last one the
    // arrow first stays away.
    const std::pair<const char*, const char*> strayings[] = {{"weapon_2002", "weapon_2001"},
                                                             {"tab_quillo", "tab_dorvik"},
                                                             {"tab_cherish", "tab_weapon"},
                                                             {"btn_back", "btn_inventory"},
                                                             {"btn_contents", ""}};
    for (auto [tapped, pointed] : strayings) {
        ASSERT_TRUE(Tap(tapped));
        EXPECT_EQ(Pointed(), pointed) << "after " << tapped;
    }
    Wait(6);
    EXPECT_EQ(Pointed(), "btn_back") << "he seems lost";
}

TEST_F(MainQuestTest, ALookAtAScreenCountsAtTheEndOfItsWay) {
    OpenField();
    SetQuest(dailyVisit, 2);
    SetQuest(mainQuest, 25);
    Follow({"btn_menu"});
    EXPECT_EQ(Pointed(), "btn_quest");
    // Opening the menu is only part of the way and must not count. The look counts once the quest
    // screen itself is open.
    EXPECT_EQ(Quest(mainQuest).currentValue, 0);
    Follow({"btn_quest"});
    EXPECT_TRUE(PlayUntil([] { return Quest(mainQuest).currentValue == 1; }, 5));
}

TEST_F(MainQuestTest, TheArrowSwitchesAutomaticSkillsOnButNeverOff) {
    OpenField();
    SetQuest(mainQuest, 10);
    Follow({"btn_auto_skill"});
    EXPECT_EQ(Pointed(), "");
    // This tap switches the skills off again, so the arrow returns. While they were on it stayed
    // away, as following it would have undone the step.
    ASSERT_TRUE(Tap("btn_auto_skill"));
    EXPECT_EQ(Pointed(), "btn_auto_skill");
}

TEST_F(MainQuestTest, TheArrowLeadsThroughTheQuestionAboutAGoodTitle) {
    OpenField();
    // Takes auto& because the two sides have different user types; the same setup then runs on
    // both.
    auto ownGoodTitle = [](auto& user) {
        HeldOrNew<TitleInfo>(user, 1);
        HeldOrNew<TitlePreset>(user, int(user.userTitleInfo.activePresetID))->statInfos = {
            std::make_shared<TitleStatInfo>(1, 501)};
    };
    ownGoodTitle(User());
    OnServer([&](Caller& caller) { ownGoodTitle(caller.user); });
    Give(eSubTypeResource::title_stone, 100);
    SetQuest(dailyVisit, 2);
    SetQuest(mainQuest, 153);
    Follow({"btn_growth", "tab_title", "btn_roll", "mBtn1"});
    EXPECT_TRUE(PlayUntil([] { return Quest(mainQuest).currentValue == 1; }, 5));
    // One roll has been counted and the quest wants more, so the arrow starts the round again at
    // the same button.
    EXPECT_EQ(Pointed(), "btn_roll");
}

TEST_F(MainQuestTest, TheArrowLeadsFromABatchThatIsTooDearToSingleLevels) {
    OpenField();
    auto chooseLargestBatch = [](auto& user) { user.player_enchant_count_type = 2; };
    chooseLargestBatch(User());
    OnServer([&](Caller& caller) { chooseLargestBatch(caller.user); });
    // Give sets the amount rather than adding to it, as the 0 further down shows. With 1000 gold a
    // single level is affordable but the largest batch is not, so the arrow first leads to
    // count_0.
    Give(eSubTypeResource::gold, 1000);
    SetQuest(dailyVisit, 2);
    SetQuest(mainQuest, 19);
    Follow({"btn_growth", "count_0"});
    EXPECT_EQ(Pointed(), "btn_train_zoffle");
    Give(eSubTypeResource::gold, 0);
    EXPECT_EQ(Pointed(), "");
}

TEST_F(MainQuestTest, TheArrowLeadsPastWhatIsOfNoUse) {
    OpenField();
    SetQuest(dailyVisit, 2);
    // Sets how often an advertisement has been used, on both sides. 99 uses it up and 0 makes it
    // available again. The client's record is written directly and not through Merge, so
    // MarkChanged has to announce the change.
    auto watch = [&](eAdRewardType ad, int times) {
        auto use = [=](auto& user) { HeldOrNew<AdInfo>(user, ad)->count = times; };
        OnServer([&](Caller& caller) { use(caller.user); });
        use(User());
        UserState::MarkChanged();
    };
    // The next level of a mode may be too hard.
    SetQuest(mainQuest, 113);
    Follow({"btn_contents", "tab_express"});
    EXPECT_EQ(Pointed(), "btn_enter") << "there is nothing to sweep yet";
    // From here on one condition changes at a time and the arrow falls back step by step: sweep
    // with a ticket, sweep for an advertisement, and at last enter the race.
    SetCleared(eContentType::ZazodaExpressStage, 2);
    EXPECT_EQ(Pointed(), "btn_sweep");
    Give(eSubTypeResource::ticket_content_type3, 0);
    EXPECT_EQ(Pointed(), "btn_sweep_ad");
    watch(eAdRewardType::sweep_zedazed, 99);
    EXPECT_EQ(Pointed(), "btn_enter") << "a race needs no ticket";
    AppManager::I().CloseAllUI();

    // Players of earlier versions got another piece.
    Give(eSubTypeResource::puzzle_piece_stone, 100);
    // Each piece has its own quest step, 101 with 225 and 102 with 226. On the second pass 101 is
    // still owned, so the arrow has to pick the piece by the step and not just take the first.
    for (int owned : {101, 102}) {
        OnServer([=](Caller& caller) { HeldOrNew<PuzzlePieceInfo>(caller.user, owned); });
        Merge(std::make_shared<PuzzlePieceInfo>(PuzzlePieceInfo{.tid = owned}));
        SetQuest(mainQuest, owned == 101 ? 225 : 226);
        Follow({"btn_inventory", "tab_puzzle", "puzzle_1", "slot_0", owned == 101 ? "piece_101" : "piece_102"});
        EXPECT_EQ(Pointed(), "btn_enchant");
        AppManager::I().CloseAllUI();
    }

    // Ten draws are too dear.
    Give(eSubTypeResource::diamond, 100);
    Give(eSubTypeResource::ad_ticket, 1);
    watch(eAdRewardType::summon_weapon, 99);
    SetQuest(mainQuest, 112);
    Follow({"btn_summon", "tab_weapon"});
    EXPECT_EQ(Pointed(), "btn_summon_1");
    watch(eAdRewardType::summon_weapon, 0);
    Follow({"btn_summon_ad", "btn_watch"});
    EXPECT_TRUE(PlayUntil([] { return Quest(mainQuest).currentValue == 10; }, 5));
}

TEST_F(MainQuestTest, TheArrowTakesAFreeOfferAlong) {
    OpenField();
    SetQuest(dailyVisit, 2);
    SetQuest(mainQuest, 50);
    for (bool claimsOneByOne : {false, true}) {
        auto offer = std::make_shared<BillingView>(claimsOneByOne ? "offer_promotion" : "offer_quest",
                                                   TimeManager::I().GetUnixServerTime() + 7200);
        // The server gets a copy of its own. Sharing the pointer would let a change on one side
        // show on the other without any request.
        OnServer([&](Caller& caller) { caller.user.billingViews.push_back(std::make_shared<BillingView>(*offer)); });
        Merge(offer);
        ASSERT_TRUE(Until("Announcement"));
        BigInteger before = Have(eSubTypeResource::player_stone);
        Follow({"btn_buy", "mBtn1"});
        EXPECT_EQ(Pointed(), "btn_open_all");
        // One offer is collected reward by reward, the other with a single button. The loop ends
        // when no reward button is left, and a failed tap ends the test, so it can't run forever.
        if (claimsOneByOne) {
            while (Sees("btn_reward")) ASSERT_TRUE(Tap("btn_reward") && Tap("obj_close"));
            Wait(6);  // the arrow leaves time to who goes his own way
        } else {
            Follow({"btn_open_all"});
            EXPECT_TRUE(PlayUntil([&] { return Have(eSubTypeResource::player_stone) > before; }, 5));
            Follow({"obj_close"});
        }
        // With the offer done, closing its screen brings the arrow back to the main quest's own
        // way.
        Follow({"Button"});
        EXPECT_EQ(Pointed(), "btn_player");
    }
}

TEST_F(MainQuestTest, TheArrowScrollsAGridToItsCell) {
    OpenField();
    Own({1014});
    SetQuest(mainQuest, 1000);
    AppManager::I().OpenUI("01_Contents/UI/Inventory/RES/Bundle/InventoryPopup");
    Wait(0.5);
    // A large bottom margin shortens the visible grid until the weapon's cell lies outside it. The
    // assertion below makes sure of that, since otherwise no scrolling would be needed.
    Hand::Shown("scrollView").at(0)->Get<RectTransform>()->margin.bottom = 260;
    Wait(0.5);
    ASSERT_TRUE(Hand::Shown("weapon_1014").empty());
    // A way is a chain of taps joined by ">", and "screen/control" names a control within a
    // screen. As the inventory is already open, the arrow skips the first tap.
    Arrow().Introduce("btn_inventory > InventoryPopup/weapon_1014", nullptr);
    EXPECT_EQ(Pointed(), "weapon_1014");
}

TEST_F(MainQuestTest, TheWayToTheStickersGoesOnWithoutTheirPopup) {
    OpenField();
    Arrow().Introduce(tc_guide::PathOf(int(eLimitContentsType::sticker)), nullptr);
    Follow({"btn_menu"});
}

TEST_F(MainQuestTest, TheArrowLeavesTheRetrySwitchOfAContentAlone) {
    OpenField();
    SetQuest(mainQuest, 1000);
    Arrow().Introduce(tc_guide::PathOf(1), nullptr);
    EXPECT_EQ(Pointed(), "auto_try");
    ASSERT_TRUE(Tap("btn_contents"));
    Wait(0.5);
    // The popup has a control of the same name. It must be visible here, or the last check would
    // pass without proving anything.
    ASSERT_TRUE(Sees("ContentPopup/auto_try"));
    EXPECT_NE(Pointed(), "auto_try");
}

TEST_F(MainQuestTest, TheArrowHidesNoText) {
    OpenField();
    SetQuest(mainQuest, 1000);
    Arrow().Introduce(tc_guide::PathOf(1), nullptr);
    ASSERT_EQ(Pointed(), "auto_try");
    GlobalEvent::OpenStageWaveInfoFlowUI(3);
    Wait(0.5);
    ASSERT_TRUE(IsShown("stageWavePopup"));
    // The box is 48 wide and high around the arrow's middle: an arrow at (100, 200) covers (76,
    // 176) to (124, 224). No readable line may reach into it.
    Vec2 arrow = MiddleOf(*Hand::Shown("guide_tap/pointer").at(0)->Children().front());
    EXPECT_EQ(Covered(ReadableLines(), {arrow.x - 24, arrow.y - 24, 48, 48}), 0);
}

TEST_F(MainQuestTest, OpenedContentsAreIntroducedInTurnAndOnce) {
    OpenField();
    OnServer([](Caller& caller) { caller.user.pvpInfo.open_step = 1; });
    // Marks the stickers as already introduced, so that only the other opened contents are left to
    // be shown.
    Merge(std::make_shared<OpenContentInfo>(OpenContentInfo{int(eLimitContentsType::sticker), true}));
    SetQuest(mainQuest, 200);
    NetLinks::QuestClaimed();
    EXPECT_FALSE(IsShown("btn_opened"));

    SetQuest(dailyVisit, 2);
    // A value equal to the table's GOAL completes the step, which brings up the popup that the
    // next claim has to remove.
    SetQuest(mainQuest, 221, TableMgr::Get<tc_quest>(mainQuest, 221)->GOAL);
    EXPECT_FALSE(Hand::Shown("CompleteMainQuestPopup").empty());
    NetLinks::QuestClaimed();
    Wait(0.5);
    EXPECT_TRUE(Hand::Shown("CompleteMainQuestPopup").empty()) << "it would cover the picture";
    Photograph("opened");
    Follow({"btn_opened", "btn_contents"});
    // Opening the contents screen reports nothing yet. A content is reported when its own tab has
    // been tapped, so the two tabs below make two requests.
    EXPECT_EQ(server.Count(OpenContentReq::path), 0);
    Follow({"tab_space_police", "btn_back", "btn_opened", "btn_contents", "tab_puzzle"});
    Wait(1);
    EXPECT_EQ(server.Count(OpenContentReq::path), 2);
    // Another claim must not offer again what has been introduced.
    NetLinks::QuestClaimed();
    EXPECT_FALSE(IsShown("btn_opened"));
}

TEST_F(MainQuestTest, TheStickerBookIsIntroducedWithAStickerOrWithout) {
    OpenField();
    SetQuest(dailyVisit, 2);
    SetQuest(mainQuest, 120);
    NetLinks::QuestClaimed();
    Follow({"btn_opened", "btn_menu", "btn_sticker", "tab_category_1"});
    EXPECT_EQ(Pointed(), "btn_back") << "he has nothing to stick";

    // The sticker arrives while the book is open. The arrow has to turn from the back button to
    // sticking it, without a new introduction.
    OnServer([](Caller& caller) { caller.Grant(RewardInfo{int(eRewardMainType::sticker), 2, 1}); });
    Merge(std::make_shared<StickerInfo>(StickerInfo{.tid = 2, .count = 1}));
    Follow({"btn_stick", "mBtn1", "btn_back"});
    Wait(1);
    EXPECT_TRUE(FindHeld<StickerCollectInfo>(User(), 1));
    EXPECT_EQ(server.Count(OpenContentReq::path), 1);
}

class StoryTest : public MainQuestTest {
protected:
    // Runs before SetUp, so the game starts with skippedOpening empty and these tests meet the
    // synopsis and the story.
    StoryTest() { skippedOpening.reset(); }
    // Every page takes two taps. The first comes too early and must not turn it, the second
    // follows after four seconds. If the early tap turned the page, the synopsis would run out
    // before the loop does.
    void ReadSynopsis() {
        ASSERT_TRUE(Shows("btn_synopsis"));
        for (int page = 0; page < 3; ++page) {
            ASSERT_TRUE(Tap("btn_synopsis")) << "too early to turn it";
            Wait(4);
            Photograph(fmt::format("synopsis-{}", page));
            ASSERT_TRUE(Tap("btn_synopsis"));
        }
    }
};

TEST_F(StoryTest, ItComesAgainUntilTheServerKnows) {
    ReadSynopsis();
    ASSERT_TRUE(Shows("btn_story", 1));
    EXPECT_FALSE(SoundManager::I().IsPossibleSkillVoice());
    Wait(0.4);
    std::string begun = TextOf("txt_script");
    // The line has run for well under its first second, so the back key must not ask about
    // skipping; the text just goes on.
    Hand::Back();
    Wait(0.3);
    EXPECT_FALSE(Sees("mBtn1")) << "not in a line's first second";
    EXPECT_GT(TextOf("txt_script").size(), begun.size());

    // A second start without the story having been ended. The server hasn't heard of its end, so
    // the story returns, but the synopsis does not.
    Start();
    GetIn();
    ASSERT_TRUE(Shows("btn_story", 1)) << "without the synopsis";
    // Passes the line's first second; from then on the back key opens the question and, pressed
    // again, closes it.
    Wait(1.2);
    Hand::Back();
    ASSERT_TRUE(Until("mBtn1"));
    Hand::Back();
    ASSERT_TRUE(Tap("btn_skip")) << "the back key closes the question";
    ASSERT_TRUE(Tap("mBtn1"));
    Follow({"btn_main_quest_reward"});
    EXPECT_EQ(server.Count(EndScenarioReq::path), 1);

    ASSERT_TRUE(Tap("RewardResultPopup/obj_close"));
    Wait(3);
    EXPECT_THAT(TextOf("txt_script"), HasSubstr(User().nick)) << "the next step has a line too";
    AppManager::I().ResetUICanvas();
    EXPECT_TRUE(SoundManager::I().IsPossibleSkillVoice());

    // This story can be skipped in the same way, but its end isn't reported: the count of requests
    // stays at 1.
    ScenarioManager::PlayPvpScenario();
    ASSERT_TRUE(Tap("btn_skip"));
    ASSERT_TRUE(Tap("mBtn1"));
    Wait(1);
    EXPECT_FALSE(IsShown("btn_story"));
    EXPECT_EQ(server.Count(EndScenarioReq::path), 1);
}

// ---- Lists ----

class QuestListTest : public GrowthScreenFixture {
protected:
    Object& OpenScreen(const std::string& name) { return Open("01_Contents/UI/Quest/RES/Bundle/" + name); }
    // Starts the time of a returning player now and ends it after the given span. Both dates come
    // from the realm's clock, so 30h ends 108000 seconds after the start.
    void ComeBack(std::chrono::seconds left) {
        Change([&](Caller& caller) {
            caller.user.return_user_start = caller.realm.Now();
            caller.user.return_user_end = caller.realm.Now() + left.count();
        });
    }
};

TEST_F(QuestListTest, AClaimedDailyQuestPaysAgainForAnAdvertisement) {
    OpenScreen("LobbyQuestPopup");
    BigInteger before = Have(eSubTypeResource::diamond);
    EXPECT_FALSE(CanTouch("quest_3/btn_reward"));
    EXPECT_TRUE(CanTouch("quest_3/btn_move") && CanTouch("quest_2/btn_move"));
    Press("quest_2/btn_reward");
    EXPECT_EQ(Have(eSubTypeResource::diamond), before + 100);
    // Opening the screen anew shows that the claimed state comes from the player's records and not
    // from the old widgets.
    AppManager::I().CloseAllUI();
    OpenScreen("LobbyQuestPopup");
    EXPECT_TRUE(CanTouch("quest_2/btn_ad_reward"));
    EXPECT_FALSE(Shown("btn_rewardall")->Get<Button>()->interactable);
    // 99 uses up the advertisement, so the second reward is gone too and the row reads as
    // finished.
    Change([](Caller& caller) { HeldOrNew<AdInfo>(caller.user, eAdRewardType::daily_quest_2)->count = 99; });
    Wait(0.1);
    EXPECT_FALSE(CanTouch("quest_2/btn_ad_reward"));
    EXPECT_THAT(TextOf("quest_2"), HasSubstr("수령 완료"));
}

TEST_F(QuestListTest, AchievementsAreListedOnceAndFinishedOnesLast) {
    // Moves one achievement to its end. It stays in the list, which still has 6 rows, but gives up
    // the first one.
    Change([](Caller& caller) { FindHeld<QuestInfo>(caller.user, 21)->step = 31; });
    OpenScreen("LobbyQuestPopup");
    Press("tab_challenge");
    auto* list = Shown("scrollView")->Get<ListView>();
    ASSERT_EQ(list->Count(), 6);
    EXPECT_EQ(list->RowOf(0)->name, "quest_22");
}

TEST_F(QuestListTest, TheLadderIsClimbedInOrder) {
    Set(eSubTypeResource::have_resource_event_1, 125);
    OpenScreen("NewUserQuestPopup");
    Wait(0.5);
    EXPECT_FLOAT_EQ(Shown("ladder_2")->GetBelow<ProgressBar>()->Filled(), 0.5f);
    // The second rung is already reached, but can't be taken before the first; its mark appears
    // once ladder_0 is claimed.
    EXPECT_FALSE(CanTouch("ladder_1/obj_pipmark"));
    BigInteger before = Have(eSubTypeResource::diamond);
    Press("ladder_0");
    EXPECT_EQ(Have(eSubTypeResource::diamond), before + 500);
    EXPECT_EQ(Hand::Shown("ladder_1/obj_pipmark").size(), 1u);
}

TEST_F(QuestListTest, DaysOpenAtMidnightAndTheTrackClosesAtItsEnd) {
    ComeBack(30h);
    Object& screen = OpenScreen("ReturnUserQuestPopup");
    Press("tab_day_2");
    EXPECT_TRUE(Shown("quest_4001"));
    EXPECT_THAT(TextOf(), HasSubstr("2일차에 개방됩니다."));
    // It is noon.
    TimeManager::I().SetTimeManager(User().return_user_start + 12 * 3600 + 60);
    Wait(1.1);
    EXPECT_EQ(Hand::Shown("obj_lock").size(), 8u);
    Press("tab_day_2");
    EXPECT_TRUE(Shown("quest_4011") && Shown("quest_4702") && Shown("quest_4700"));
    TimeManager::I().SetTimeManager(User().return_user_end + 1);
    // The open screen has to notice the passed end by itself. It is only switched off, so the
    // reference stays usable.
    Wait(1.1);
    EXPECT_FALSE(screen.IsActive());
}

TEST_F(QuestListTest, Looks) {
    // Fills the ladder partly and opens the returning player's track, so that the pictures show
    // progress.
    Set(eSubTypeResource::have_resource_event_1, 125);
    ComeBack(100h);
    for (std::string name : {"LobbyQuestPopup", "NewUserQuestPopup", "ReturnUserQuestPopup"})
        LookAt(name, [&]() -> Object& { return OpenScreen(name); });
}

}  // namespace
