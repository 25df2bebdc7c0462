/*
 * Drives the menu of modes, the result windows, the stage picker and the presets by pressing and
 * reading them, with no battle behind them. The fixture answers the two events with which a screen
 * asks to start a fight, and keeps what was asked for in a list that the tests read. A test
 * usually prepares the player's records on the server, opens a screen, presses its buttons and
 * compares texts, requests and records. Tests that end in LookAt fill the screens with long or
 * plentiful content to see whether it fits.
 */
#include "engine/ui/Hand.h"
#include "engine/ui/Toggle.h"
#include "game/battle/stats/PlayerAttributeController.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/NetLinks.h"
#include "game/records/calls/CollectionCalls.h"
#include "game/records/calls/StageCalls.h"
#include "game/tables/AdTables.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/ModeTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ContentInfoExtension.h"
#include "tests/support/GrowthScreenFixture.h"

namespace {

using namespace testing;
using enum eContentType;
using enum eSubTypeResource;

const std::string menu = "01_Contents/UI/Content/RES/Bundle/ContentPopup",
                  picker = "01_Contents/UI/Dungeon/RES/Bundle/ChangeStagePopup",
                  presets = "01_Contents/UI/Preset/RES/Bundle/PresetPopup";

// The result is a whole list with one copied record, so assigning it replaces whatever a preset
// held before.
template <class Record>
Records<Record> Only(Record record) {
    return {std::make_shared<Record>(record)};
}

// There is no battle here: what it would be asked for is written down.
class ModeScreensTest : public GrowthScreenFixture {
protected:
    void SetUp() override {
        GrowthScreenFixture::SetUp();
        // The handlers capture the fixture, so a test may change isFree at any time and the next
        // press sees it. Both are added under the same scope. The two flags of a change of content
        // are dropped; only type and id are kept.
        GlobalEvent::IsPossibleChangeContent.Add(battle, [this] { return isFree; });
        GlobalEvent::ChangeContent.Add(battle, [this](eContentType type, int tid, bool, bool) {
            entered.push_back({type, tid});
        });
    }

    void SetCleared(eContentType type, int level, BigInteger score = 0) {
        // The whole record is overwritten, or made if missing. Leaving the score out therefore
        // sets it back to 0.
        Change([&](Caller& caller) { *HeldOrNew<ContentInfo>(caller.user, type) = {type, level, score}; });
    }
    void SetStages(int current, int cleared) {
        Change([&](Caller& caller) {
            caller.user.userStageInfo.cur_stage_id = current;
            caller.user.userStageInfo.clear_stage_id = cleared;
        });
    }
    Object& OpenAt(eContentType type) {
        Object& screen = Open(menu);
        // The screen is told the type as text, after it has opened, and needs to settle before its
        // card can be read.
        screen.Call("SetLastOpenContent", std::to_string(int(type)));
        Settle();
        return screen;
    }
    // Presses, and tells all that can be read then.
    std::string After(const std::string& name) {
        Press(name);
        return TextOf();
    }
    // Only the green channel is looked at, which is enough to tell a met requirement from an unmet
    // one.
    bool IsGreen(const std::string& name) { return Shown(name)->Get<Text>()->color.g > 0.5f; }

    Scope battle;
    bool isFree = true;
    // It grows with each entry and is not emptied by opening a screen, so a test with several
    // cases has to clear it.
    std::vector<std::pair<eContentType, int>> entered;
};

// ---- The menu ----

TEST_F(ModeScreensTest, LevelsAreLeafedThroughButTheNextOneIsEntered) {
    // With level 1 cleared the card opens at 2. One step back shows 1 as cleared, and a second is
    // refused with a message. The button to enter says 2 throughout, because it follows what is
    // cleared and not the card.
    SetCleared(JJMedicineStage, 1);
    Open(menu);
    Press("tab_medicine");
    EXPECT_EQ(TextOf("text_cur_stage"), "2단계");
    EXPECT_FALSE(Shown("obj_clear"));
    Press("btn_prev");
    EXPECT_TRUE(Shown("obj_clear"));
    EXPECT_THAT(After("btn_prev"), HasSubstr("마지막 단계입니다."));
    EXPECT_EQ(TextOf("text_cur_stage"), "1단계");
    EXPECT_EQ(TextOf("text_enter"), "2단계 입장");

    // Preset and automatic retry are kept for each mode by itself: after they are chosen for one,
    // the other tab still shows the first preset and no retry.
    Press("main_2");
    Press("auto_try");
    EXPECT_EQ(ContentInfoExtension::GetPreset(JJMedicineStage), 2);
    EXPECT_TRUE(ContentInfoExtension::GetAutoTry(JJMedicineStage));
    Press("tab_bank");
    EXPECT_TRUE(Shown("main_0")->Get<Toggle>()->on);
    EXPECT_FALSE(Shown("auto_try")->Get<Toggle>()->on);

    Press("tab_medicine");
    Press("btn_enter");
    EXPECT_THAT(entered, ElementsAre(Pair(JJMedicineStage, 2)));
    EXPECT_FALSE(Shown("ContentPopup"));
}

TEST_F(ModeScreensTest, WhatStandsAgainstEnteringIsTold) {
    struct Case {
        eContentType type;
        eSubTypeResource ticket;
        int tickets, cleared;
        bool isFree;
        std::string refusal;
    };
    // The refused cases each have one obstacle: a fight going on, all 30 levels cleared, or no
    // ticket. The cases with an empty refusal get in: the express without a ticket and with 30
    // cleared, the game centre without a ticket and even while the battle isn't free.
    const Case cases[] = {
        {RazizBankStage, ticket_content_type1, 1, 0, false, "콘텐츠 진행중에는 불가능합니다."},
        {JJMedicineStage, ticket_content_type2, 1, 30, true, "업데이트를 기다려 주세요."},
        {ZazodaExpressStage, ticket_content_type3, 0, 30, true, ""},
        {GameCenterStage, ticket_content_type1, 0, 0, false, ""},
        {PuzzleStage, ticket_content_type6, 0, 0, true, "재화가 부족합니다."},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(int(test.type));
        Set(test.ticket, test.tickets);
        SetCleared(test.type, test.cleared);
        isFree = test.isFree;
        entered.clear();
        OpenAt(test.type);
        // An empty refusal is found in any text, so for those cases the next line does the work.
        // It compares the number of entries with a bool: one if nothing is refused, none
        // otherwise.
        EXPECT_THAT(After("btn_enter"), HasSubstr(test.refusal));
        EXPECT_EQ(entered.size(), test.refusal.empty());
    }
}

TEST_F(ModeScreensTest, TheLastTicketSweptGivesWayToAdvertisementsUntilTheyAreUsedUp) {
    Set(ticket_content_type2, 1);
    // The stones start at 0, so that the amount held after the sweep can be compared directly with
    // the table's reward.
    Set(ruzaz_stone, 0);
    OpenAt(JJMedicineStage);
    EXPECT_THAT(After("btn_sweep"), HasSubstr("최초 클리어시 소탕이 가능합니다."));

    // The sweep pays for the best level, 3, although the card still shows 1. The reward is
    // announced before the confirmation and credited after it.
    SetCleared(JJMedicineStage, 3);
    EXPECT_EQ(TextOf("btn_sweep"), "3단계 소탕");
    EXPECT_EQ(TextOf("text_cur_stage"), "1단계") << "the card stays where the player has turned it";
    Press("btn_sweep");
    EXPECT_EQ(TextOf("rewards"),
              UICommonMethod::GetResourceUnit(TableMgr::Get<tc_jj_medicine_stage>(3)->REWARD_VALUE[0]));
    Press("btn_ok");
    EXPECT_EQ(Have(ruzaz_stone), TableMgr::Get<tc_jj_medicine_stage>(3)->REWARD_VALUE[0]);
    Press("obj_close");
    // That was the only ticket, so the button for advertisements takes the place of the usual one,
    // with 0 used of the daily number.
    EXPECT_FALSE(Shown("btn_sweep"));
    int daily = TableMgr::Get<tc_ad_reward>(eAdRewardType::sweep_jj)->DAILY_COUNT;
    EXPECT_THAT(TextOf("btn_sweep_ad"), EndsWith(fmt::format("0 / {}", daily)));
    EXPECT_TRUE(Shown("btn_sweep_ad")->Get<Control>()->interactable);

    // With the day's number used up, the button stays in view but can't be pressed.
    Change([&](Caller& caller) { HeldOrNew<AdInfo>(caller.user, eAdRewardType::sweep_jj)->count = daily; });
    Settle();
    EXPECT_FALSE(Shown("btn_sweep_ad")->Get<Control>()->interactable);
}

TEST_F(ModeScreensTest, TheGameCenterPaysLastWeeksFloorOnce) {
    OpenAt(GameCenterStage);
    EXPECT_FALSE(Shown("btn_sweep") || Shown("btn_sweep_ad") || Shown("costSlot"));
    EXPECT_THAT(After("btn_weekly"), HasSubstr("지난주 플레이 기록이 없습니다."));
    Change([](Caller& caller) { caller.user.userStageInfo.weekly_gamecenter_stage = 4; });
    Press("btn_weekly");
    Press("obj_close");
    EXPECT_THAT(After("btn_weekly"), HasSubstr("이미 받은 보상입니다."));
    // Three presses make one request. Having no record and having been paid already are both
    // settled without asking the server.
    EXPECT_EQ(server.Count(WeeklyRewardGameCenterReq::path), 1);
}

TEST_F(ModeScreensTest, ALimitDungeonIsJudgedByItsOwnHeroWhoStaysChosen) {
    SetCleared(LimitDungeonPelmora, 4);
    // Four levels are cleared, so the fifth is the one to be judged. Pierce is set to exactly what
    // it needs and defence to one less: equal is enough, one short isn't.
    auto row = TableMgr::Get<tc_limit_stage>(2, 5);
    OpenAt(LimitDungeonQuillo);
    UnitStat& stat = *UserDataManager::I().playerAttribute->unitStats.at(ePlayerType::pelmora);
    stat.pierce = row->NEED_PIERCE;
    stat.defence = row->NEED_DEFENCE - 1;
    Press("hero_pelmora");
    EXPECT_TRUE(IsGreen("txt_pierce"));
    EXPECT_FALSE(IsGreen("txt_defence"));

    // Going to another tab and back keeps the hero, although the menu was opened at a different
    // one.
    Press("tab_bank");
    Press("tab_limit");
    EXPECT_EQ(TextOf("text_enter"), "5단계 입장");
    Press("btn_enter");
    // This mode is entered by the id of the row, 103, while the button speaks of level 5.
    EXPECT_THAT(entered, ElementsAre(Pair(LimitDungeonPelmora, 103)));
}

TEST_F(ModeScreensTest, ALadderOpensAtTheBestLevel) {
    SetCleared(PuzzleStage, 20, 20);
    // The menu is reached by the shortcut from elsewhere and not by opening it directly, so the
    // wait covers that opening. The list stands at the cleared level 20, while entering starts at
    // 16; the two are separate numbers.
    ContentsManager::MoveContents(eLimitContentsType::puzzle);
    Wait(0.5);
    EXPECT_THAT(TextOf("listAdapter"), AllOf(HasSubstr("20단계"), HasSubstr("22단계"), Not(HasSubstr("17단계"))));
    EXPECT_EQ(TextOf("text_enter"), "16단계 입장");
    EXPECT_FALSE(Shown("auto_try"));
}

TEST_F(ModeScreensTest, ALockedTabTellsWhatOpensIt) {
    // Quest 60 is enough for the medicine but not for the express, which needs 89. Pressing the
    // locked tab only tells this, and the bank stays on show.
    ReachMainQuest(60);
    Open(menu);
    EXPECT_FALSE(Shown("lock_medicine"));
    EXPECT_THAT(After("tab_express"), HasSubstr("메인퀘스트 89번"));
    EXPECT_EQ(TextOf("text_name"), "갑부은행");
    LookAt("modes_locked", [&]() -> Object& { return Open(menu); });
}

TEST_F(ModeScreensTest, EveryCardFits) {
    // These values make the cards full: a finished mode, a score of nine digits and a ticket count
    // of zero.
    SetCleared(JJMedicineStage, 30);
    SetCleared(ZirevBigBossStage, 7, 123'456'789);
    Set(ticket_content_type4, 0);
    for (auto type : {JJMedicineStage, ZazodaExpressStage, ZirevBigBossStage, GameCenterStage, SpacePoliceStage,
                      PuzzleStage, LimitDungeonZoffle}) {
        LookAt(fmt::format("modes_{}", int(type)), [&]() -> Object& { return OpenAt(type); });
    }
    Set(ticket_content_type5, 50);
    SetCleared(SpacePoliceStage, 25);
    // The window to be judged is the one that opens over the menu, so that is what is returned
    // after the amount has been raised five times.
    LookAt("sweep", [&]() -> Object& {
        OpenAt(SpacePoliceStage);
        Press("btn_sweep");
        for (int i = 0; i < 5; ++i) Press("btn_plus");
        return *Shown("UseItemPopup");
    });
}

TEST_F(ModeScreensTest, EveryResultFits) {
    auto look = [this](const std::string& name, const std::string& popup, auto raise) {
        // The comma runs raise first and then looks up the popup it has brought up.
        LookAt(name, [&]() -> Object& { return raise(), *Shown(popup); });
    };
    // Three of every ornament in the table give the longest list of rewards this result can be
    // asked to show.
    auto rewards = std::make_shared<RewardResult>();
    for (auto& row : TableMgr::GetAllList<tc_zirev>())
        rewards->addStackReward.zirevInfos.push_back(
            std::make_shared<ZirevInfo>(ZirevInfo{.tid = row->TID, .count = 3}));
    look("result_rich", "ResultContentPopup", [&] {
        NetLinks::ShowContentResult({ZirevBigBossStage, true, rewards, 30, 987'654'321, 29, 123'456'789});
    });
    // Only the type is given, and the remaining fields keep their defaults, which make a lost
    // fight without rewards.
    look("result_lost", "ResultContentPopup", [] { NetLinks::ShowContentResult({.type = LimitDungeonPelmora}); });
    look("promotion", "ClearPromotionPopup", [] { NetLinks::ShowPromotion(7); });
    look("arena", "PvpStageResultPopup", [] { GlobalEvent::PvpStageResultFlowUI(false, 12, 8); });
}

// ---- The stage picker ----

TEST_F(ModeScreensTest, ThePickerOpensAtTheCurrentStageAndLeadsAsFarAsTheNextOne) {
    // The picker opens at the chapter of stage 17, scrolled so that 17 can be touched and 13
    // can't. As 24 is cleared, 25 can be entered and 26 is still closed.
    SetStages(17, 24);
    Open(picker);
    EXPECT_EQ(TextOf("txt_chapter_name"), "Chapter 2");
    EXPECT_TRUE(CanTouch("stage_17/btn_enter"));
    EXPECT_FALSE(CanTouch("stage_13/btn_enter"));

    Press("btn_prev");
    // The pages move for a moment, and touch is judged by where a button lies, so it is checked
    // only after they have come to rest.
    Wait(0.7);
    EXPECT_TRUE(CanTouch("stage_10/btn_enter"));
    EXPECT_THAT(After("btn_prev"), HasSubstr("스테이지가 없습니다."));
    Press("btn_next");
    Press("btn_next");
    Wait(0.7);
    EXPECT_TRUE(CanTouch("stage_26/obj_deactive"));
    EXPECT_FALSE(CanTouch("stage_26/btn_enter"));

    Press("stage_25/btn_enter");
    EXPECT_THAT(entered, ElementsAre(Pair(BasicStage, 25)));
    EXPECT_FALSE(Shown("ChangeStagePopup"));
    LookAt("stages", [&]() -> Object& { return Open(picker); });
}

// ---- The presets ----

TEST_F(ModeScreensTest, AMainPresetTakesOtherPresetsAndARefusalLeavesItAsItWas) {
    auto option = TableMgr::GetAllList<tc_title_stat_option>().back();
    // Only the third title preset gets an option. The first stays without one, and choosing it
    // brings up a hint and sends no request.
    Change([&](Caller& caller) {
        HeldOrNew<TitleInfo>(caller.user, 1);
        FindHeld<TitlePreset>(caller.user, 3)->statInfos = Only(TitleStatInfo{1, option->TID});
    });
    Open(menu);
    Press("btn_presets");
    Press("main_1");
    Press("titlePresets/preset_1");
    EXPECT_EQ(server.Count(ChangePresetReq::path), 0);
    EXPECT_THAT(TextOf("titleSlots"), HasSubstr("옵션 변경 필요"));

    Press("titlePresets/preset_3");
    EXPECT_THAT(TextOf("titleSlots"), Not(HasSubstr("옵션 변경 필요")));
    // Place 1 among the infos belongs to the titles. The choice has to land in main preset 1 and
    // leave main preset 0 at its own first one.
    auto taken = [&](int main) { return FindHeld<MainPreset>(User(), main)->infos.at(1)->index; };
    EXPECT_EQ(taken(1), 3);
    EXPECT_EQ(taken(0), 0);

    // The reply is replaced by a refusal. After its message is closed the mark must be back on
    // preset 3, not on the one just pressed.
    server.Spoil(ChangePresetReq::path, [](auto& reply) { reply.body = R"({"result":-1})"; });
    Press("titlePresets/preset_4");
    Press("mBtn1");
    EXPECT_TRUE(Shown("titlePresets")->Find("preset_3")->Get<Control>()->selected);
    EXPECT_FALSE(Shown("titlePresets")->Find("preset_4")->Get<Control>()->selected);
}

TEST_F(ModeScreensTest, TheEditorShowsTheChosenPresetAndItsArrowsOnlyLeadElsewhere) {
    // Each bar is taken in a freshly opened menu: main preset 1 is chosen there, must be on in the
    // editor too, and gets its third sub-preset before the arrow leads away.
    for (auto& [bar, arrow, screen] : {std::tuple("playerPresets", "btn_go_player", "PlayerPopup"),
                                       {"ruzazEquipmentPresets", "btn_go_ruzaz_equipment", "InventoryPopup"},
                                       {"titlePresets", "btn_go_title", "GrowthPopup"},
                                       {"artifactPresets", "btn_go_artifact", "InventoryPopup"}}) {
        Open(menu);
        Press("main_1");
        Press("btn_presets");
        EXPECT_TRUE(Hand::Shown("PresetPopup/main_1").at(0)->Get<Toggle>()->on);
        Press(std::string(bar) + "/preset_3");
        Press(arrow);
        EXPECT_TRUE(Shown(screen));
        Hand::Back();
        Settle();
    }
    auto expectFirstOnesActive = [](const auto& user) {
        EXPECT_EQ(user.userPlayerEquipInfo.activePresetID, 0);
        EXPECT_EQ(user.userRuzazEquipmentInfo.activePresetID, 0);
        EXPECT_EQ(user.userTitleInfo.activePresetID, 0);
        EXPECT_EQ(user.userArtifactInfo.activePresetID, 0);
    };
    // Main preset 1 was only edited, so what the player actually wears must still be the first of
    // each kind, on the client as well as on the server.
    expectFirstOnesActive(User());
    server.WithAccount("mina", [&](Account& account) { expectFirstOnesActive(*account.user); });
}

TEST_F(ModeScreensTest, ChoicesMadeOneRightAfterTheOtherAreAllKept) {
    Open(presets);
    std::vector bars{"playerPresets", "titlePresets", "artifactPresets"};
    // The picks follow each other without settling, so a later one is made before the earlier has
    // been answered. No reply may undo a choice made in the meantime.
    for (auto* bar : bars) Shown(bar)->Call("Pick", "2");
    Settle();
    for (auto* bar : bars) EXPECT_TRUE(Shown(bar)->Find("preset_2")->Get<Control>()->selected) << bar;
}

TEST_F(ModeScreensTest, ANewNameShowsWhereverThePresetIsOffered) {
    Open(menu);
    Press("btn_presets");
    // Nothing has been typed at this press, so no request may go out. The second press, with a
    // name in the field, is the one that counts.
    Press("btn_rename");
    EXPECT_EQ(server.Count(ChangePresetNameReq::path), 0);
    ASSERT_TRUE(Play(Hand::Type("idInputField", "보스전용으뜸세팅")));
    Press("btn_rename");
    Hand::Back();
    Settle();
    EXPECT_FALSE(Shown("PresetPopup"));
    EXPECT_EQ(TextOf("main_0"), "보스전용으뜸세팅");
}

TEST_F(ModeScreensTest, AFullPresetFits) {
    // Everything is owned before the presets are filled, because they refer to the last equipment
    // and artifact held. Equipment is entered by its tid, an artifact by the uid of the single
    // piece.
    OwnEverything();
    Give(eRewardMainType::artifact, TableMgr::GetAllList<tc_artifact>().back()->TID);
    Change([](Caller& caller) {
        auto& user = caller.user;
        FindHeld<MainPreset>(user, 0)->name = "보스전용으뜸세팅";
        HeldOrNew<TitleInfo>(user, 1);
        HeldOrNew<TitleInfo>(user, 2);
        int option = TableMgr::GetAllList<tc_title_stat_option>().back()->TID;
        FindHeld<TitlePreset>(user, 0)->statInfos = Only(TitleStatInfo{1, option});
        FindHeld<RuzazEquipmentPreset>(user, 0)->equipInfos =
            Only(EquipRuzazEquipmentInfo{1, user.ruzazEquipmentInfos.back()->tid});
        FindHeld<EquipArtifactPresetInfo>(user, 0)->artifactEquipInfos =
            Only(ArtifactEquipInfo{0, user.artifactInfos.back()->artifact_uid});
    });
    LookAt("presets", [&]() -> Object& { return Open(presets); });
}

}  // namespace
