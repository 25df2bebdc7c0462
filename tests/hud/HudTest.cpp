/*
 * Plays the battle lobby, its headers, banners, advice and sleep screen by taps, drags and
 * GlobalEvent calls, and checks what the screen, the stored settings and the user's data say
 * afterwards. The fixture finds elements by name below the LobbyManager's host and reads their
 * text, fill or active state. Tests first put table rows or user records in place, then raise the
 * event or tap that makes the screen read them. Time is stepped by hand through calls such as
 * Wait, Frame, Play and Until, so an expectation about a banner or a cooldown depends on the steps
 * before it.
 */
#include "engine/Steps.h"
#include "engine/asset/TemplateReader.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Input.h"
#include "game/battle/scene/StageInfoExtension.h"
#include "game/battle/units/UnitView.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/TimeManager.h"
#include "game/core/assets/MonoPoolMgr.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/tables/ArenaTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/StageTables.h"
#include "game/ui/hud/LobbyManager.h"
#include "game/ui/hud/SleepMod.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/ui/widgets/LobbyButton.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ContentInfoExtension.h"
#include "game/userdata/queries/RankInfoExtension.h"
#include "tests/support/BattleFixture.h"
#include "tests/support/ScreenFixture.h"

using testing::ElementsAre;
using testing::IsEmpty;
using enum eContentType;
using enum ePlayerType;

namespace {

// The static helpers look their object up anew at each call and keep nothing, so a test can go on
// using them after a screen or the field has been opened again.
class HudTest : public BattleFixture {
protected:
    void SetUp() override {
        BattleFixture::SetUp();
        // The lobby's own switches answer here.
        listener.End();
        // The expected strings below, such as the header titles, are written out in Korean, so the
        // locale is fixed before any of them is read.
        LocalizeHelper::SetLocale(eLocale::Korean);
        // A fatal failure in SetUp makes the framework skip the test's body, so no test runs on a
        // field without a player.
        ASSERT_TRUE(Until("Player"));
    }

    static UserInfoClient& User() { return MyTeam().User(); }
    static Object& Lobby() { return World::I().Find<LobbyManager>()->Host(); }
    // Call it only once the sleep screen has been opened, since the result is used without a
    // check.
    static Object& Sleep() { return AppManager::I().GetOpenUI(SleepMod::path)->Host(); }
    // The element of this name, shown or not; "a/b" is one somewhere inside another.
    static Object& Element(std::string_view path, const Object& within = Lobby()) {
        size_t slash = path.find('/');
        for (auto* rect : within.GetAllBelow<RectTransform>(true)) {
            // For "hero_dorvik/btn_face" this finds hero_dorvik first and then searches below it
            // for btn_face. The first match decides: if nothing below it bears the second name,
            // the search throws and doesn't try a later element with the same first name. Without
            // a slash, substr takes the whole path.
            if (rect->Host().name != path.substr(0, slash)) continue;
            return slash == path.npos ? rect->Host() : Element(path.substr(slash + 1), rect->Host());
        }
        // A mistyped name thus fails the test with the name in the message, instead of passing for
        // an element that is hidden.
        throw std::runtime_error(fmt::format("there is no {}", path));
    }
    static std::string Says(std::string_view path, const Object& within = Lobby()) {
        return Element(path, within).Get<Text>()->text;
    }
    // Runs from 0 for an empty image to 1 for a full one.
    static float Filled(std::string_view path) { return Element(path).Get<Image>()->amount; }
    // Settings are kept per user, as in "camtype_" followed by the uid. The default of -1 tells a
    // setting that was never written from one stored as 0.
    static int64_t Stored(const std::string& name) {
        return Engine::I().settings->GetInt(fmt::format("{}_{}", name, User().uid), -1);
    }
    static std::string Title() { return Element("obj_stage_info").GetBelow<Text>(true)->text; }

    // ASSERT_TRUE leaves only this helper when a tap fails; the failure is recorded, but the
    // calling test runs on.
    void GoToSleep() { ASSERT_TRUE(Tap("btn_menu") && Tap("btn_sleep")); }
    // The pictures are for looking at and are compared with nothing. The path is relative to the
    // working directory.
    void Photograph(const std::string& name) {
        std::filesystem::create_directories("build/pictures");
        SavePicture("build/pictures/" + name + ".png");
    }
};

// ---- The lobby ----

TEST_F(HudTest, ThePlayersChoicesReachTheBattleAndOutliveTheGame) {
    std::vector<int> zooms;
    OpenField();
    GlobalEvent::ChangeCamZoom.Add(listener, [&](int step) { zooms.push_back(step); });
    EXPECT_FALSE(GlobalEvent::GetAutoSkill() || GlobalEvent::IsTryStage());
    for (auto* name : {"btn_auto_skill", "auto_try", "btn_cam_type", "btn_cam_type"}) ASSERT_TRUE(Tap(name)) << name;
    // Two taps on the camera button give two steps, 2 and then 0, and the last one is what the
    // camtype setting must hold.
    EXPECT_THAT(zooms, ElementsAre(2, 0));
    EXPECT_EQ(Stored("autoskill"), 1);
    EXPECT_EQ(Stored("camtype"), 0);
    EXPECT_EQ(Stored("autoBasicStageTry"), 1);

    // The listener is ended before the game starts again, so that zoom steps of the new start
    // aren't added to the list.
    listener.End();
    Start();
    GetIn();
    EXPECT_TRUE(GlobalEvent::GetAutoSkill() && GlobalEvent::IsTryStage());
    EXPECT_EQ(GlobalEvent::GetCamType(), 0);
}

TEST_F(HudTest, AButtonShowsOnceItsContentIsOpen) {
    // Reads one line of markup as a template and clones it below Tracks, which gives the test a
    // button whose lock it controls itself.
    auto add = [](const std::string& line) -> Object& {
        return TemplateReader::Read("the test", "Line", line)->Clone(&Element("Tracks"));
    };
    Object& locked = add(R"(<LobbyButton screen="Mail/RES/Bundle/MailPopup" contents="sticker"/>)");
    // By this row the sticker content opens with stage 1. The test changes the table directly, so
    // MarkChanged and a frame are needed for the button to look at its lock before it is checked.
    TableMgr::Put<tc_unlock>({{eLimitContentsType::sticker, "", eContentsUnlockType::last_stage_tid, 1}});
    UserState::MarkChanged();
    Frame();
    EXPECT_FALSE(locked.IsActive());

    // A whole fight has to be won here, hence the long limit. The test doesn't call MarkChanged
    // this time: clearing the stage must bring the button out by itself.
    ASSERT_TRUE(Until("stageFirstClearPopup", 90));
    ASSERT_TRUE(locked.IsActive());
    locked.Get<Button>()->Click();
    EXPECT_TRUE(Until("MailPopup"));
}

TEST_F(HudTest, AFingerOnTheFieldSteersTheChosenHeroAndOneOnAButtonDoesNot) {
    OpenField();
    ASSERT_TRUE(Tap("hero_dorvik/btn_face"));
    EXPECT_EQ(Scene().SelectPlayer(), dorvik);
    EXPECT_TRUE(Element("hero_dorvik/obj_select").IsActive() && !Element("hero_zoffle/obj_select").IsActive());

    Vec2 from = Hero(dorvik).Pos();
    // A touchpad presses and releases within a frame.
    Input::I().Press(0, *Hand::Find("obj_canvas"));
    Input::I().Release(0, *Hand::Find("obj_canvas"));
    Frame();
    // The same drag of 200 is made twice. Begun on the zoom button it must leave the hero exactly
    // where he stood, which also shows that the short press before it left no steering behind.
    // Begun on the field it must take him more than 1 to the right.
    ASSERT_TRUE(Play(Hand::Drag("btn_zoom_in", {200, 0}, 1)));
    EXPECT_EQ(Hero(dorvik).Pos(), from);
    ASSERT_TRUE(Play(Hand::Drag("obj_canvas", {200, 0}, 1)));
    EXPECT_GT(Hero(dorvik).Pos().x, from.x + 1);
}

TEST_F(HudTest, AFingerThatRestsOnTheFieldSteersOnInTheNextStage) {
    OpenField();
    // A press right after the lobby has opened would count for nothing.
    Wait(0.3);
    Vec2 at = *Hand::Find("obj_canvas");
    Input::I().Press(0, at);
    Frame();
    // The finger goes 80 to the side and is not lifted until the end of the test, so manual
    // movement in the next stage can come only from this one press.
    Input::I().Move(0, at + Vec2{80, 0});
    Wait(0.3);
    EXPECT_TRUE(Hero(zoffle).IsManualMove());
    Scene().MoveStage(1);
    // During the move between stages the heroes aren't steered by this check's rules, so it waits
    // for the move to end before asking again.
    ASSERT_TRUE(PlayUntil([] { return !Scene().IsMoveStage(); }));
    Wait(0.3);
    EXPECT_TRUE(Hero(zoffle).IsManualMove());
    Input::I().Release(0, at);
}

TEST_F(HudTest, ASkillIsCastByHandOnceItIsReady) {
    OpenField();
    int casts = 0;
    GlobalEvent::UseSkill.Add(listener, [&](ePlayerType, int) { ++casts; });
    // The enemy stands within reach, 2 to the side, and has hit points enough to be there still
    // when the cooldown is over.
    Spawn({.pos = Hero(dorvik).Pos() + Vec2{2, 0}, .hp = 1'000'000});
    Wait(0.1);
    ASSERT_TRUE(Tap("skill_2000"));
    EXPECT_EQ(casts, 0) << "it still cools down";

    // The cover over the skill is its remaining cooldown, so a fill of 0 means ready.
    ASSERT_TRUE(PlayUntil([] { return Filled("skill_2000/mSkillCool") == 0; }));
    // The second tap goes to a locked slot and must add nothing, so the count stays at 1.
    ASSERT_TRUE(Tap("skill_2000") && Tap("hero_dorvik/skill_locked"));
    EXPECT_EQ(casts, 1);
    // After the cast the cover must come back nearly whole, which shows that the cooldown has
    // begun anew.
    EXPECT_TRUE(PlayUntil([] { return Filled("skill_2000/mSkillCool") > 0.9f; }, 5));
}

TEST_F(HudTest, AFallenHeroCantBeChosenAndHisSkillsStayCoveredUntilTheNextRun) {
    OpenField();
    MyTeam().SetAllDie();
    Wait(0.5);
    int choices = 0;
    GlobalEvent::SetPlayerSelectUI.Add(listener, [&](int) { ++choices; });
    ASSERT_TRUE(Tap("hero_dorvik/btn_face"));
    EXPECT_EQ(choices, 0);
    // A cooldown report that comes in after the hero's fall must not uncover his skill: the fill
    // stays at 1.
    GlobalEvent::ChangeSkillCool(2000, 1, 10);
    EXPECT_EQ(Filled("skill_2000/mSkillCool"), 1);

    // Opening the field again is the next run. The cover has to fall below half and the hero's hit
    // points have to be full.
    OpenField();
    Wait(0.1);
    EXPECT_LT(Filled("skill_2000/mSkillCool"), 0.5);
    EXPECT_EQ(Filled("hero_dorvik/img_player_hp"), 1);
}

TEST_F(HudTest, TheEventButtonAndTheRateUpMarkFollowTheEvents) {
    // With no unlock rows, the event lists are the one thing this test varies.
    TableMgr::Put<tc_unlock>({});
    auto& data = UserDataManager::I();
    // The lists are changed directly, so each question first marks the state as changed and gives
    // the lobby a moment to read it.
    auto isOn = [&](const char* name) {
        UserState::MarkChanged();
        Wait(0.05);
        return Element(name).IsActiveSelf();
    };
    data.fixedTimeEventInfos.clear();
    EXPECT_FALSE(isOn("btn_event"));
    data.fixedTimeEventInfos = {std::make_shared<FixedTimeEventInfo>()};
    EXPECT_TRUE(isOn("btn_event"));

    // The mark shows only near the end of an event. With 7210 seconds left it is off and with 7190
    // it is on, so the limit lies about two hours before the end; an event that ended a second ago
    // has no mark. The margin of 10 seconds keeps the short waits from tipping a case over.
    for (auto [secondsLeft, isMarked] : {std::pair(7210, false), {7190, true}, {-1, false}}) {
        DateTime end = TimeManager::I().GetServerTime() + std::chrono::seconds(secondsLeft);
        data.rateupSummonEventInfos = {std::make_shared<RateUpSummonEventInfo>(RateUpSummonEventInfo{.end_date = end})};
        EXPECT_EQ(isOn("obj_rateup_summon"), isMarked) << secondsLeft;
    }
}

TEST_F(HudTest, WhatIsHiddenFightsOnAndComesBack) {
    ASSERT_TRUE(Tap("btn_menu") && Tap("btn_hide_ui"));
    // The result of this tap is left unchecked on purpose: the button is hidden, and what counts
    // is that automatic skills stay off.
    Tap("btn_auto_skill");
    EXPECT_FALSE(GlobalEvent::GetAutoSkill());
    for (auto* hero : {"zoffle", "dorvik", "pelmora", "quillo"}) ASSERT_TRUE(Tap(std::string("btn_hide_") + hero));
    EXPECT_FALSE(Hero(quillo).PlayerView().IsViewSpriteActive());
    // The stage has to be cleared while both the interface and the heroes are hidden, so hiding
    // must stop nothing but the drawing.
    EXPECT_TRUE(PlayUntil([] { return User().userStageInfo.clear_stage_id == 1; }));
    ASSERT_TRUE(Tap("btn_show_ui") && Tap("btn_auto_skill"));
    EXPECT_TRUE(Hero(quillo).PlayerView().IsViewSpriteActive() && GlobalEvent::GetAutoSkill());
}

TEST_F(HudTest, TheMeterCountsTheHeroesOfOneRunOfAContent) {
    OpenField(RazizBankStage);
    // Showing the meter with true also starts its count from zero, which the second call below
    // relies on.
    GlobalEvent::ShowDamageInfoUI(true);
    auto rows = [] {
        std::vector<std::string> texts;
        for (auto* row : Lobby().GetAllBelow<PlayerDmgInfo>()) texts.push_back(Says("txt_damage", row->Host()));
        return texts;
    };
    // Dorvik gets 600 twice and reads "1,200". Ruzaz has no row of its own and its 600 appears
    // nowhere, and the 5 given to zoffle with false isn't counted either.
    for (auto hero : {dorvik, ruzaz, dorvik}) GlobalEvent::AddContentDamage(hero, 600, true);
    GlobalEvent::AddContentDamage(zoffle, 5, false);
    EXPECT_THAT(rows(), ElementsAre("0", "1,200", "0", "0"));
    GlobalEvent::ShowDamageInfoUI(true);
    EXPECT_THAT(rows(), ElementsAre("0", "0", "0", "0"));

    // A hero who goes alone is alone on the meter.
    GlobalEvent::ShowPlayerFaceUI(int(pelmora) - 1);
    // The event above takes a hero's number less one, and leaves a single row in place of four.
    GlobalEvent::AddContentDamage(pelmora, 70, true);
    EXPECT_THAT(rows(), ElementsAre("70"));
}

TEST_F(HudTest, APressRipplesUnderTheFingerAndReachesWhatLiesThere) {
    ASSERT_TRUE(Tap("btn_auto_skill"));
    EXPECT_TRUE(GlobalEvent::GetAutoSkill());
    Canvas& front = *Canvas::Shown().back();
    // Asked anew each time, because ripples come and go: one must be there right after the tap and
    // none a second later.
    auto ripples = [&] { return front.Host().GetAllBelow<ParticleAutoDisable>(); };
    ASSERT_FALSE(ripples().empty());
    // The ripple's place is turned into screen pixels before it is compared, and may be off by
    // less than one pixel.
    EXPECT_LT((front.ToScreen(ripples().back()->Host().WorldPosition()) - Input::I().Position()).Length(), 1);
    Wait(1);
    EXPECT_TRUE(ripples().empty());
}

// ---- The header ----

TEST_F(HudTest, EachContentHasItsHeader) {
    // The first name is the title after RefreshStageInfoUI with 12, the second the title after
    // RefreshStageInfoNameUI with 9. Equal names mean that the second event must leave the title
    // alone.
    struct Case {
        eContentType type;
        std::string name, nameAtLevel9;
        bool hasSwitch;
    };
    // This content takes its title from the user's record and not from the event: a held level of
    // 4 reads as step 5, the next one to play, though 12 and 9 are passed in. The quillo dungeon
    // likewise ignores both numbers and reads 1.
    HeldOrNew<ContentInfo>(User(), RazizBankStage)->level = 4;
    for (auto& [type, name, nameAtLevel9, hasSwitch] : {Case{RazizBankStage, "5단계", "5단계", true},
                                                        {LimitDungeonQuillo, "1단계", "1단계", true},
                                                        {ZazodaExpressStage, "1단계", "9단계", false},
                                                        {SeasonRankBigBossStage, "1단계", "9단계", false},
                                                        {PuzzleStage, "12단계", "9단계", false},
                                                        {GameCenterStage, "12단계", "12단계", true},
                                                        {PromotionBigBossStage, "승급전", "승급전", false},
                                                        {ClanRaidBigBossStage, "길드 레이드", "길드 레이드", false},
                                                        {BasicStage, "2-2 STAGE", "2-2 STAGE", false}}) {
        SCOPED_TRACE(int(type));
        GlobalEvent::RefreshStageInfoUI(type, 12);
        EXPECT_EQ(Title(), name);
        GlobalEvent::RefreshStageInfoNameUI(type, 9);
        EXPECT_EQ(Title(), nameAtLevel9);
        EXPECT_EQ(Element("auto_content_try").IsActive(), hasSwitch);
        EXPECT_EQ(Element("auto_try").IsActive(), type == BasicStage);
        // These two contents offer no way out in the header. The basic stage has none either, as
        // there is nothing to leave it for.
        bool isPaidFor = type == SeasonRankBigBossStage || type == ClanRaidBigBossStage;
        EXPECT_EQ(Element("obj_content_exit").IsActive(), type != BasicStage && !isPaidFor);
    }
}

TEST_F(HudTest, AContentKeepsItsSwitchAndIsLeftAfterAQuestion) {
    OpenField(JJMedicineStage);
    ASSERT_TRUE(Tap("auto_content_try"));
    EXPECT_TRUE(ContentInfoExtension::GetAutoTry(JJMedicineStage));
    // The exit asks first. mBtn2 declines, and after a second the content must still be running;
    // mBtn1 agrees and leads back to the first basic stage.
    ASSERT_TRUE(Tap("obj_content_exit") && Tap("mBtn2"));
    Wait(1);
    EXPECT_EQ(Scene().CurContent(), JJMedicineStage);
    ASSERT_TRUE(Tap("obj_content_exit") && Tap("mBtn1"));
    EXPECT_TRUE(PlayUntil([] { return Scene().CurContent() == BasicStage && Title() == "1-1 STAGE"; }, 5));
}

TEST_F(HudTest, TheGaugeKeepsWithinItsEnds) {
    struct Case {
        eGaugeType type;
        int cur, max;
        std::string text;
        float fill;
    };
    using enum eGaugeType;
    // The value is held between 0 and the maximum, so 9 of 4 reads "4 / 4" and -1 reads "0 / 4". A
    // maximum of 0 gives a full gauge. Reverse shows what is left: 4 - 1 = 3, a fill of 0.75.
    // Single writes the bare value, even above the maximum, while its fill stops at 1. Score takes
    // its text from the third and fourth arguments, 7 and 8, but its fill from the first two, 1 of
    // 2.
    for (auto& [type, cur, max, text, fill] : {Case{normal, 9, 4, "4 / 4", 1},
                                               {normal, -1, 4, "0 / 4", 0},
                                               {normal, 0, 0, "0 / 0", 1},
                                               {reverse, 1, 4, "3 / 4", 0.75f},
                                               {percent, 1, 3, "33.33%", 0.333f},
                                               {single, 1500, 4, "1,500", 1},
                                               {score, 1, 2, "7 / 8", 0.5f}}) {
        GlobalEvent::RefreshGauge(cur, max, 7, 8, type);
        EXPECT_EQ(Says("gauge/txt_gauge"), text);
        EXPECT_NEAR(Filled("gauge/img_gauge"), fill, 0.001) << text;
    }
}

TEST_F(HudTest, TheArenaShowsTheHighestTierOnlyForTheFirstThree) {
    // Each tier covers a band of a hundred points: tier 1 runs from 100 to 199, tier 3 from 300 to
    // 399.
    auto tier = [](int number) {
        return tc_pvp_tier{.TIER = number, .SCORE_MIN = number * 100, .SCORE_MAX = number * 100 + 99, .ICON = number};
    };
    TableMgr::Put<tc_pvp_tier>({tier(1), tier(2), tier(3)});
    Scene().enemyInfo = std::make_shared<UserInfoClient>();
    // 350 points lie in tier 3, which is shown at rank 3 but becomes tier 2 at rank 4. 250 points
    // are tier 2 and stay so at rank 4, since only the highest tier is held back. 900 lies in no
    // band and falls to tier 1, even for the first in rank.
    for (auto [points, rank, shown] : {std::array{350, 3, 3}, {350, 4, 2}, {250, 4, 2}, {900, 1, 1}}) {
        HeldOrNew<ResourceInfo>(*Scene().enemyInfo, eSubTypeResource::pvp_point)->SetValue(points);
        Scene().enemyRank = rank;
        GlobalEvent::RefreshStageInfoUI(PvpStage, 0);
        EXPECT_EQ(Element("side_enemy/img_pvp_tier").Get<Image>()->sprite, RankInfoExtension::GetPvpRankTierImg(shown))
            << points << " at rank " << rank;
    }
    // 999 of 1000 is 99.9 percent, and the label cuts it to 99 instead of rounding up, so a side
    // that was hit never reads as whole here. The false picks the enemy's side; one's own gauge
    // must stay full.
    GlobalEvent::RefreshHpGauge(999, 1000, false, eGaugeType::pvp);
    EXPECT_EQ(Says("side_enemy/txt_gauge"), "<color=green>99%</color>");
    EXPECT_EQ(Filled("side_my/img_gauge"), 1);
}

TEST_F(HudTest, EachRunOfTheCardEventCountsFromNothing) {
    // Each run adds card 0 twice and card 1 once. If the refresh at the start of a run didn't
    // clear the counts, the second run would end at 4 and 2.
    for (int run = 0; run < 2; ++run) {
        GlobalEvent::RefreshStageInfoUI(EventZedadaCardStage, 0);
        for (int card : {0, 1, 0}) GlobalEvent::AddCardCount(card);
    }
    EXPECT_EQ(GlobalEvent::GetCardCount(0), 2);
    EXPECT_EQ(Says("txt_flex_count"), "x 1");
}

// ---- Banners and advice ----

TEST_F(HudTest, ABannerGoesAfterItsTimeWhateverItIsToldMeanwhile) {
    OpenField();
    Wait(1.5);
    GlobalEvent::OpenStageWaveInfoFlowUI(0);
    Wait(1);
    EXPECT_TRUE(Sees("obj_boss") && !Sees("obj_wave"));
    // The banner has stood for 1 already. The new number changes its text but not its time, so
    // another 0.3 is enough for it to go.
    GlobalEvent::OpenStageWaveInfoFlowUI(1234);
    EXPECT_EQ(Says("txt_wave"), "1234");
    Wait(0.3);
    EXPECT_FALSE(Sees("stageWavePopup"));

    // That of a content begins anew instead.
    for (auto* content : {"900", "104"}) {
        // Each content banner waits 1, so 2 have passed since the first was opened, yet one is
        // still up: opening it again restarted its time, and it didn't open a second one.
        AppManager::I().OpenUI("01_Contents/UI/Dungeon/RES/Bundle/ContentStartPopup")->Call("SetInfo", content);
        Wait(1);
        EXPECT_EQ(AppManager::I().GetActiveUICount(), 1);
    }
    Photograph("content-start");
    Wait(0.3);
    EXPECT_EQ(AppManager::I().GetActiveUICount(), 0);

    // The next fight doesn't begin with the last one's boss.
    GlobalEvent::OpenStageWaveInfoFlowUI(0);
    GlobalEvent::OpenStageFirstClearFlowUI();
    // Nothing is stepped between this call and the check, so moving to a content has to put both
    // banners away at once.
    GlobalEvent::MoveContentPlay(false, int(eContentType::PvpStage));
    EXPECT_FALSE(Element("stageWavePopup").IsActive() || Element("stageFirstClearPopup").IsActive());
}

TEST_F(HudTest, ADefeatEndsAutomaticProgressAndTellsWhereToGrow) {
    using enum eStageFailedCheck;
    auto row = [](eStageFailedCheck type, float value, const char* name) {
        return tc_stage_failed{.CHAPTER = 1, .TYPE = type, .VALUE = value, .PRODUCT_ID = name, .NAME = name};
    };
    // All rows belong to chapter 1. Their values are either 0, which is easily met, or 99, which
    // this team doesn't reach.
    TableMgr::Put<tc_stage_failed>({row(user_lv, 0, "first"), row(pierce, 99, "stats"), row(player_level_low, 0, "met"),
                                    row(user_lv, 99, "second"), row(user_lv, 99, "third"), row(ruzaz_count, 99, "a"),
                                    row(zirev_level_average, 99, "b"), row(player_tier_high, 99, "c"),
                                    row(ruzaz_tier_high, 99, "d"), row(title_tier_average, 99, "e"),
                                    row(ruzaz_level_sum, 99, "f")});
    // Collects the shown texts only, in the order of the list.
    auto lines = [] {
        std::vector<std::string> texts;
        for (auto* text : Element("obj_conditions").GetAllBelow<Text>()) texts.push_back(text->text);
        return texts;
    };
    ASSERT_TRUE(Tap("auto_try"));
    MyTeam().SetAllDie();
    ASSERT_TRUE(Until("stageFailedPopup"));
    // Five lines are expected. Of the user_lv rows only the first is listed; the pierce row and
    // the level row met at 0 are left out; a to d follow in the table's order, and e and f are cut
    // off.
    EXPECT_THAT(lines(), ElementsAre("first", "a", "b", "c", "d"));
    EXPECT_TRUE(Sees("txt_auto_off"));
    Wait(0.5);
    Photograph("defeat");
    EXPECT_EQ(StageInfoExtension::GetRecommendStagePackage(), "") << "no stage is cleared yet";
    Wait(4);
    EXPECT_FALSE(GlobalEvent::IsTryStage()) << "also in the next stage";
    ASSERT_TRUE(Tap("auto_try"));
    EXPECT_FALSE(Sees("txt_auto_off")) << "it is on again";
    Wait(0.5);
    ASSERT_TRUE(Tap("auto_try"));

    User().userStageInfo.clear_stage_id = 1;
    // With stage 1 cleared there is a recommendation, and of the two user_lv rows at 99 the
    // earlier one wins.
    EXPECT_EQ(StageInfoExtension::GetRecommendStagePackage(), "second");
    // A stage that demands far more pierce and defence than the team has puts the pierce row's
    // package first. It also leaves room for just three rows in the list below instead of five.
    ChangeRow<tc_stage>(1, [](auto& stage) { stage.NEED_PIERCE = stage.NEED_DEFENCE = 9999; });
    EXPECT_EQ(StageInfoExtension::GetRecommendStagePackage(), "stats");
    GlobalEvent::OpenStageFailedUI(true);
    EXPECT_THAT(lines(), ElementsAre("first", "a", "b"));
    EXPECT_FALSE(Sees("txt_auto_off")) << "it was off already";
    ASSERT_TRUE(Tap("btn_close_advice"));
    EXPECT_FALSE(Sees("stageFailedPopup"));
}

TEST_F(HudTest, TheMenuGivesWayToTheAdvice) {
    ASSERT_TRUE(Tap("btn_menu") && Until("btn_mail"));
    Wait(1);
    // The place is noted while the button is still shown, because the advice takes it away and it
    // couldn't be found afterwards.
    Vec2 mail = *Hand::Find("btn_mail");
    GlobalEvent::OpenStageFailedUI(true);
    Frame();
    EXPECT_FALSE(Sees("btn_mail"));
    EXPECT_TRUE(Input::I().IsTooEarly(mail)) << "the finger was about to press there";
    EXPECT_TRUE(Until("btn_close_advice"));
}

TEST_F(HudTest, AdviceLeadsToItsPlaceOrSaysWhatOpensIt) {
    using enum eLimitContentsType;
    const struct {
        const char* line;
        eLimitContentsType contents;
        const char* tab;
    } places[] = {
        {"advice_account", level_growth, "tab_level"}, {"advice_zirev", zirev, "tab_zirev"},
        {"advice_title", title, "tab_title"},          {"advice_butler", ruzaz, "tab_ruzaz"},
        {"advice_artifact", artifact, "tab_artifact"}, {"advice_accessory", ruzaz_equipment, "tab_accessory"}};
    // The high demand is what brings up obj_pierce, behind which the lines to tap are found.
    ChangeRow<tc_stage>(1, [](auto& stage) { stage.NEED_PIERCE = 9999; });
    GlobalEvent::OpenStageFailedUI(true);
    ASSERT_TRUE(Tap("stageFailedPopup/obj_pierce"));
    // While everything is locked, each line must answer with the message that says what opens its
    // content. mBtn1 closes the message, and the advice has to be there still for the next round.
    for (auto& [line, contents, tab] : places) {
        ASSERT_TRUE(Tap(line)) << line;
        EXPECT_THAT(Hand::Shown("mMsg").at(0)->Get<Text>()->text,
                    testing::HasSubstr(ContentsManager::ShowContentsLockMsg(contents)))
            << line;
        ASSERT_TRUE(Tap("mBtn1"));
        EXPECT_TRUE(Sees(line)) << "the other lines may still help";
    }
    // Step 1000 of the main quest lies beyond what these contents ask for. The advice is now
    // opened in each round, since following a line leaves it and the round ends by closing all
    // screens.
    HeldOrNew<QuestInfo>(User(), Const::MAIN_QUEST_GROUP_ID)->step = 1000;
    for (auto& [line, contents, tab] : places) {
        GlobalEvent::OpenStageFailedUI(true);
        ASSERT_TRUE(Tap("stageFailedPopup/obj_pierce") && Tap(line)) << line;
        EXPECT_TRUE(Hand::Shown(tab).at(0)->Get<Toggle>()->on) << line;
        AppManager::I().CloseAllUI();
    }
}

TEST_F(HudTest, EachCheckMeasuresItsOwnKindOfGrowth) {
    using enum eStageFailedCheck;
    // True when the user's measure lies below the row's value, that is, when the advice applies.
    auto fallsShort = [](eStageFailedCheck type, float value) {
        return StageInfoExtension::Check({.TYPE = type, .VALUE = value});
    };
    auto& user = User();
    user.ruzazInfos.clear();
    user.playerEnchantInfos.clear();
    user.playerEquipmentInfos.clear();
    // Two kinds of emptiness are told apart. These checks fall short even of 0 when nothing is
    // owned, while the averages after them count as met even against 99.
    for (auto type :
         {ruzaz_level_sum, title_tier_average, ruzaz_equipment_equip_average, ruzaz_equipment_enchant_average})
        EXPECT_TRUE(fallsShort(type, 0)) << int(type) << ": who has nothing is always advised";
    for (auto type : {gold_enchant_average, equipment_tier_average, equipment_level_average})
        EXPECT_FALSE(fallsShort(type, 99)) << int(type) << ": there is nothing to take the mean of";

    TableMgr::Put<tc_ruzaz_equipment>({{.TID = 1, .TIER = 4}, {.TID = 2, .TIER = 6}});
    auto hold = [&]<class Record>(Record record) { Hold(user, std::make_shared<Record>(record)); };
    // Player_level_low takes the weakest hero, so pelmora at 3 decides and the others at 8 don't
    // matter.
    for (auto& hero : user.playerInfos) hero->lv = hero->type == pelmora ? 3 : 8;
    hold(PlayerInfo{.type = zoffle, .tid = 1003, .lv = 0, .breaklimit = 2});
    hold(RuzazInfo{.tid = -1, .enchant = 7, .count = 3});
    hold(PlayerEnchantInfo{zoffle, 10});
    hold(PlayerEnchantInfo{dorvik, 5});
    hold(PlayerEquipmentInfo{zoffle, 1107});
    hold(PlayerEquipmentInfo{dorvik, 1102});
    hold(EquipmentInfo{.tid = 1107, .enchant = 30});
    hold(ZirevInfo{.tid = 1, .enchant = 11});
    hold(RuzazEquipmentInfo{.tid = 2});
    hold(RuzazEquipmentPreset{user.userRuzazEquipmentInfo.activePresetID,
                              {std::make_shared<EquipRuzazEquipmentInfo>(0, 1)}});
    user.userBreakLimitInfo = std::make_shared<UserBreakLimitInfo>(UserBreakLimitInfo{
        2, {std::make_shared<UserBreakLimitPlayerLevelInfo>(UserBreakLimitPlayerLevelInfo{zoffle, 9})}});
    // Worked examples: gold enchants of 10 and 5 average 7.5; of the two worn pieces one has
    // enchant 30 and the other adds nothing, which gives 15; the single ruzaz has enchant 7 for
    // the sum and 3 for the count.
    for (auto [type, measure] : {std::pair{player_tier_high, 13.f},
                                 {player_level_low, 3},
                                 {player_break_limit_sum, 2},
                                 {ruzaz_tier_high, 1},
                                 {ruzaz_level_sum, 7},
                                 {ruzaz_count, 3},
                                 {gold_enchant_average, 7.5f},
                                 {player_equip_level_average, 2009},
                                 {equipment_tier_average, 4.5f},
                                 {equipment_level_average, 15},
                                 {zirev_level_average, 11},
                                 {ruzaz_equipment_equip_average, 4},
                                 {ruzaz_equipment_enchant_average, 1.2f}}) {
        // Testing right at the measure and 0.01 above it pins each result from both sides, and
        // shows that an exact match counts as met.
        EXPECT_TRUE(!fallsShort(type, measure) && fallsShort(type, measure + 0.01f)) << int(type);
    }
}

// ---- Totals and sleep ----

TEST_F(HudTest, TotalsAddUpByKindInTheOrderOfTheirComing) {
    // The reference is used across Reset and a new field, so the totals have to be one lasting
    // object.
    auto& totals = *StageTotals::Find();
    ASSERT_TRUE(Until("stageFirstClearPopup", 90));
    EXPECT_EQ(totals.ClearStage, 1);
    EXPECT_GT(totals.PlayTime.Seconds(), 3u);
    EXPECT_FALSE(totals.TotalRewardInfos.Entries().empty());

    totals.Reset();
    RewardResult result;
    auto& gained = result.addStackReward;
    gained.playerInfos = {std::make_shared<PlayerInfo>(PlayerInfo{.tid = 7, .count = 1})};
    gained.playerIconInfos = {std::make_shared<PlayerIconInfo>(PlayerIconInfo{7, 2})};
    gained.stickerInfos = {std::make_shared<StickerInfo>(StickerInfo{7, 1})};
    GlobalEvent::RefreshBasicStageTotalReward(result);
    // The same result is sent again with an item added, so the earlier rewards count twice: icons
    // 2 + 2 = 4, players 1 + 1 = 2. Within one result icons come before players, the item comes
    // last because it arrived later, and the sticker isn't listed.
    gained.itemInfos = {std::make_shared<ItemInfo>(ItemInfo{7, 5})};
    GlobalEvent::RefreshBasicStageTotalReward(result);
    using Kind = eRewardMainType;
    EXPECT_THAT(totals.TotalRewardInfos.Entries(),
                ElementsAre(Reward{Kind::player_icon, 7, 4}, Reward{Kind::player, 7, 2}, Reward{Kind::item, 7, 5}));

    OpenField();
    // 3725.5 seconds are one hour, two minutes and 5.5 seconds; the fraction is dropped.
    mEngine->Step(3725.5);
    EXPECT_EQ(totals.PlayTime.Text(), "001:02:05");
}

TEST_F(HudTest, TheStagesGoOnWhileTheGameSleepsAndOnlyTheWholeSlideWakesIt) {
    // The field's camera is noted while awake, because being asleep is partly judged by another
    // one having become the main camera.
    Camera* field = Camera::Main();
    ASSERT_TRUE(Tap("auto_try"));
    GoToSleep();
    // All six signs are returned together so that they can be required to switch as one, all on or
    // all off.
    auto isAsleep = [&] {
        return std::array{Scene().effects.IsSleeping,
                          mEngine->targetFrameRate == 30,
                          mEngine->drawInterval == 3,
                          Camera::Main() != field,
                          !Hero(zoffle).PlayerView().IsViewSpriteActive(),
                          mEngine->settings->GetInt("sfx") == 0};
    };
    EXPECT_THAT(isAsleep(), testing::Each(true));
    EXPECT_EQ(Says("mCurPlayTimeLabel", Sleep()), "000:00:00");
    // Going back must not wake the game. The fight then has to reach stage 2 on its own, which is
    // why auto_try was tapped before going to sleep.
    Hand::Back();
    ASSERT_TRUE(Until("stage_2", 90));
    EXPECT_EQ(Says("stage_2", Sleep()), "현재 스테이지 1-2");
    ASSERT_TRUE(Tap("mBtnRewardInfo"));
    Wait(0.3);
    EXPECT_FALSE(Sleep().GetAllBelow<RewardSlot>().empty());
    Photograph("sleep-rewards");

    // A slide of 200 stops short and must change nothing; one of 260 goes the whole way and must
    // undo every sign of sleep.
    ASSERT_TRUE(Play(Hand::Drag("mUnlock", {200, 0})));
    Wait(0.1);
    EXPECT_THAT(isAsleep(), testing::Each(true));
    ASSERT_TRUE(Play(Hand::Drag("mUnlock", {260, 0})));
    Wait(0.1);
    EXPECT_THAT(isAsleep(), testing::Each(false));

    // A new sleep starts with an empty list, so the rewards of the first one must not appear
    // again.
    GoToSleep();
    ASSERT_TRUE(Tap("mBtnRewardInfo"));
    Wait(0.3);
    EXPECT_THAT(Sleep().GetAllBelow<RewardSlot>(), IsEmpty());
}

TEST_F(HudTest, TenMinutesWithoutATouchSendTheGameToSleep) {
    OpenField();
    // Steps second by second and carries on from where the last call stopped, so calls without a
    // touch between them add up.
    auto sleepsAfter = [&](int seconds) {
        for (int i = 0; i < seconds; ++i) mEngine->Step(1);
        return Scene().effects.IsSleeping;
    };
    Scene().effects.Options().IsAutoSleep.Set(false);
    EXPECT_FALSE(sleepsAfter(700));
    Scene().effects.Options().IsAutoSleep.Set(true);
    // The 700 seconds spent with the option off must not count, or these 599 would already be too
    // many. The tap starts the count again: 599 are still awake, and 2 more make 601.
    EXPECT_FALSE(sleepsAfter(599));
    ASSERT_TRUE(Tap("btn_zoom_in"));
    EXPECT_FALSE(sleepsAfter(599));
    EXPECT_TRUE(sleepsAfter(2));
}

// ---- The look ----

TEST_F(HudTest, EveryTextFitsInEveryLanguage) {
    OpenField();
    ChangeRow<tc_stage>(1, [](auto& stage) { stage.NEED_PIERCE = stage.NEED_DEFENCE = 9999; });
    Scene().enemyInfo = std::make_shared<UserInfoClient>();
    Scene().enemyInfo->nick = "Challenger";
    Scene().enemyInfo->playerEquipInfo = std::make_shared<PlayerEquipInfo>(PlayerEquipInfo{1001, 2002, 3003, 4004});
    // Turns on every lobby button before each look, so that the texts are tried with the lobby at
    // its fullest. The locale's number in the picture's name keeps the languages from overwriting
    // each other.
    auto look = [&](const Object& screen, const std::string& name) {
        for (auto* button : Lobby().GetAllBelow<LobbyButton>(true)) button->SetActive(true);
        Wait(0.4);
        EXPECT_THAT(ScreenFixture::Misfits(screen), IsEmpty()) << name;
        Photograph(fmt::format("{}-{}", name, int(LocalizeHelper::Locale())));
    };
    for (auto locale : {eLocale::Korean, eLocale::English, eLocale::ChineseSimplified, eLocale::ChineseTraditional}) {
        // The language is set before the field opens, so that the texts are written in it from the
        // start.
        LocalizeHelper::SetLocale(locale);
        OpenField();
        GlobalEvent::ShowMenuUI(true);
        GlobalEvent::ShowDamageInfoUI(false);
        look(Lobby(), "lobby");
        GlobalEvent::OpenStageFailedUI(true);
        ASSERT_TRUE(Tap("stageFailedPopup/obj_pierce") && Tap("btn_menu"));
        look(Lobby(), "menus");

        // The advice and the menu are put away before the headers are looked at.
        GlobalEvent::OpenStageFailedUI(false);
        GlobalEvent::ShowMenuUI(false);
        for (auto type : {RazizBankStage, PvpStage, EventZedadaCardStage}) {
            OpenField(type);
            GlobalEvent::ShowDamageInfoUI(type != EventZedadaCardStage);
            if (type == RazizBankStage) {
                GlobalEvent::ShowNeedStatUI(true, true);
                Lobby().GetBelow<StageInfo>()->OnClickDefenceInfo();
            }
            if (type == PvpStage) GlobalEvent::OpenStageClearFlowUI();
            look(Lobby(), fmt::format("header{}", int(type)));
        }

        AppManager::I().OpenUI(SleepMod::path, false, UIRootLayer::Screen);
        look(Sleep(), "sleep");
        // Put away without the slide, so that the next language's lobby isn't looked at from
        // behind it.
        Sleep().SetActive(false);
    }
}

}  // namespace
