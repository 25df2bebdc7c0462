/*
 * Checks how rewards are shown, explained and led to: results, slots, info popups, sources, locks
 * and shortcuts. A test shows a widget from an inline template or opens a popup through NetLinks,
 * UILinks or ContentsManager, then taps it and reads its texts. Where exact numbers matter, it
 * first puts table rows of its own with TableMgr::Put, so that the expected values can be worked
 * out from the test itself. Progress and amounts are written into the player's records; when such
 * a record changes behind an open screen, the test calls UserState::MarkChanged and lets a step
 * pass before it looks again.
 */
#include "engine/ui/Hand.h"
#include "engine/ui/Input.h"
#include "engine/ui/Toggle.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UILinks.h"
#include "game/net/NetLinks.h"
#include "game/tables/AdTables.h"
#include "game/tables/BoxTables.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/ContentTables.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/IconTables.h"
#include "game/tables/ItemSources.h"
#include "game/tables/QuestTables.h"
#include "game/tables/ResourceTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/ui/widgets/RewardPopups.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/ui/widgets/StepRewardSlot.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "tests/ui/RewardScreens.h"

namespace {

using namespace testing;
using enum eRewardMainType;
constexpr auto gold = eSubTypeResource::gold, diamond = eSubTypeResource::diamond;

class RewardWidgets : public RewardScreens {
protected:
    // The green values of the stat lines that show.
    static std::vector<std::string> Gains() {
        constexpr std::string_view open = "<color=green>+";
        std::vector<std::string> gains;
        for (auto& text : Texts()) {
            // Cuts out what stands between the opening with its plus sign and the last tag. From
            // "<color=green>+1,500</color>" the 14 leading characters go and the last '<' is at
            // 19, which leaves the 5 characters "1,500". Texts with another beginning are passed
            // over.
            if (text.starts_with(open)) gains.push_back(text.substr(open.size(), text.rfind('<') - open.size()));
        }
        return gains;
    }
    // Only the step is written here. A screen that is already open learns of it after
    // UserState::MarkChanged.
    static void ReachMainQuest(int step) { HeldOrNew<QuestInfo>(User(), 100)->step = step; }
    // Gives a new result at each call, so a test may add to its own. Its lists are out of order on
    // purpose: gold before diamonds, and gear as 1001, 1013, 1002. Gold also comes a second time
    // by mail, which lets the tests see that mail is kept apart.
    static Shared<RewardResult> Haul() {
        auto result = std::make_shared<RewardResult>();
        result->addStackReward.resourceInfos = {New(ResourceInfo{gold, 1'234'567}), New(ResourceInfo{diamond, 50})};
        result->addStackReward.equipmentInfos = {New(EquipmentInfo{1001, 0, 3}), New(EquipmentInfo{1013, 0, 1}),
                                                 New(EquipmentInfo{1002, 0, 2})};
        result->sendMailRewardInfos = {New(RewardInfo{int(resource), int(gold), 7}),
                                       New(RewardInfo{int(player_icon), 1003, 1})};
        return result;
    }
};

TEST_F(RewardWidgets, ResultsAreOrderedByKindThenByWorthWithMailLast) {
    Start();
    std::vector<int> ids;
    for (auto& reward : RewardsToShow(*Haul())) ids.push_back(reward.id);
    // Diamonds go ahead of gold and the gear is sorted anew. The mailed gold isn't moved up or
    // added to the other gold; the mail stays at the end in the order it had.
    EXPECT_THAT(ids, ElementsAre(int(diamond), int(gold), 1013, 1002, 1001, int(gold), 1003));

    // Without a result no popup opens, which must be checked before the real one covers the
    // screen.
    NetLinks::ShowRewardResult(nullptr);
    EXPECT_EQ(Top(), nullptr);
    NetLinks::ShowRewardResult(Haul());
    Wait(0.4);
    ASSERT_TRUE(Top());
    // The 1,234,567 gold are shortened to 1.23a, while small counts are written out. The 7 is the
    // mailed gold.
    EXPECT_THAT(Texts(), IsSupersetOf({"50", "1.23a", "3", "7"}));
    Photograph("reward-result");
    EXPECT_THAT(Complaints(), IsEmpty());
}

TEST_F(RewardWidgets, AResultWithAnAdvertisementLeftClosesOnlyByItsButtons) {
    Start(1280, 720, eLocale::English);
    constexpr auto purpose = eAdRewardType::expedition_reward;
    int daily = TableMgr::Get<tc_ad_reward>(purpose)->DAILY_COUNT;
    auto many = Haul();
    // The ids run from 1001 to 1014 and start over. With the five of the haul and its two mails
    // this makes 47 rewards, enough to show whether a crowded popup still fits.
    for (int i = 0; i < 40; ++i) many->addStackReward.equipmentInfos.push_back(New(EquipmentInfo{1001 + i % 14, 0, 1}));
    // One advertisement is left for today, so the popup makes its offer.
    HeldOrNew<AdInfo>(User(), purpose)->count = daily - 1;
    NetLinks::ShowRewardResultPopup(many, purpose, 0);
    Wait(0.4);
    auto tapBeside = [] {
        // Near the left edge at half the height of 720, which is beside the popup and not on it.
        Input::I().Press(0, {40, 360});
        Input::I().Release(0, {40, 360});
    };
    tapBeside();
    AppManager::I().CloseUILast();
    // Neither the tap beside it nor the back key has closed the popup.
    ASSERT_TRUE(Top());
    EXPECT_THAT(Texts(), Contains(fmt::format("{} / {}", daily - 1, daily)));
    EXPECT_THAT(Misfits(Top()->Host()), IsEmpty());
    Photograph("reward-result-ad");

    // What the advertisement brings takes the place of its offer.
    HeldOrNew<AdInfo>(User(), purpose)->count = daily;
    // Closing by path works where the back key is refused, and it clears the way for the second
    // popup.
    AppManager::I().CloseUI(Top()->ResPath);
    NetLinks::ShowRewardResultPopup(Haul(), purpose, 0);
    Wait(0.6);
    ASSERT_TRUE(Top());
    // The daily count is used up, so there is no offer to lose, and a tap beside the popup is
    // enough to close it.
    tapBeside();
    EXPECT_EQ(Top(), nullptr);
}

TEST_F(RewardWidgets, AShortcutLeavesEvenTheOfferOfAnAdvertisement) {
    Start();
    NetLinks::ShowRewardResultPopup(Haul(), eAdRewardType::expedition_reward, 0);
    // Should the back key be able to close this popup, the shortcut below would prove nothing.
    ASSERT_FALSE(Top()->isPossibleBackBtnEvent);
    ContentsManager::MoveContents(eLimitContentsType::inventory);
    EXPECT_EQ(TopName(), "InventoryPopup");
    // A single open screen means that the result was closed and not just covered by the inventory.
    EXPECT_EQ(AppManager::I().GetActiveUICount(), 1);
}

TEST_F(RewardWidgets, AStepIsClaimedOnlyWhileItIsClaimable) {
    Start();
    auto* slot = Show(R"(<StepRewardSlot name="step"/>)").Get<StepRewardSlot>();
    for (auto state : {StepState::Claimable, StepState::Ahead, StepState::Locked, StepState::Claimed}) {
        // Belongs to one round only. The callback refers to it, and the next SetStep hands the
        // slot a new callback before it is tapped again.
        bool claimed = false;
        slot->SetStep(Reward{resource, int(diamond), 50}, state, [&] { claimed = true; });
        Wait(0.4);
        ASSERT_TRUE(Tap("step"));
        EXPECT_EQ(claimed, state == StepState::Claimable);
        EXPECT_EQ(Top() != nullptr, !claimed) << "the other states show what the reward is";
        // Takes away the info popup that three of the four states open, so that the next tap can
        // reach the slot.
        AppManager::I().CloseAllUI();
    }
}

TEST_F(RewardWidgets, ACurrencyShowsAPreviewUntilThePlayersStateChanges) {
    Start();
    Own(gold, 5000);
    Object& bar = Show(R"(<ResourceSlotInfos subTypeResources="gold;none;diamond"/>)");
    // Three currencies are named but only two texts appear, since the place for none shows
    // nothing.
    EXPECT_THAT(TextsOf(bar), ElementsAre("5,000", "0"));
    // Changes the text alone. The player still owns 5,000, and that is what the next change of
    // state brings back.
    GlobalEvent::SetResourceText(gold, 1200);
    EXPECT_THAT(TextsOf(bar), ElementsAre("1,200", "0"));
    UserState::MarkChanged();  // as by a refusal, which leaves the amount as it was
    Steps(1);
    EXPECT_THAT(TextsOf(bar), ElementsAre("5,000", "0"));
    Own(gold, 4000);
    // No preview is pending here, so the new amount shows without the test marking a change
    // itself.
    EXPECT_THAT(TextsOf(bar), ElementsAre("4,000", "0"));
}

TEST_F(RewardWidgets, AnIconShowsWhatThePlayerMadeOfAThing) {
    Start();
    Object& icon = Show(R"(<RewardSlot _defaultRewardSetting="1;2;500"/>)");
    EXPECT_THAT(TextsOf(icon), ElementsAre("500"));
    // A level of 12 reads "+12" beside the count 4, but zeros leave no text at all. The third kind
    // of gear shows neither of its numbers here, and an amount below zero isn't written either.
    const std::pair<OwnedItem, std::vector<std::string>> cases[] = {
        {OwnedItem::Of(EquipmentInfo{1001, 12, 4}), {"+12", "4"}},
        {OwnedItem::Of(EquipmentInfo{1001, 0, 0}), {}},
        {OwnedItem::Of(RuzazEquipmentInfo{1001, 3, 9}), {}},
        {OwnedItem::Of(RewardInfo{int(resource), int(gold), -5}), {}},
    };
    // One slot takes all the cases in turn, so a text left behind by the case before would be
    // found.
    for (auto& [item, texts] : cases) {
        icon.Get<RewardSlot>()->SetInfo(item);
        EXPECT_EQ(TextsOf(icon), texts);
    }
    Show(R"(<RewardRow/>)").Get<RewardRow>()->SetItems(*Haul());
    EXPECT_THAT(Complaints(), IsEmpty());
}

// ---- What a thing is ----

TEST_F(RewardWidgets, TheInfoTellsWhatAThingGivesAsItIsOwnedOrAsItComes) {
    Start();
    constexpr auto flat = eUserStatType(1);
    tc_equipment sword;
    sword.TID = 1001, sword.EQUIP_STAT_TYPE = sword.HAVE_STAT_TYPE = flat;
    // Two stats grow with the level, one while the gear is worn and one while it is merely owned.
    // At level 5 they are 1000 + 5 x 100 = 1,500 and 10 + 5 x 0.5 = 12.5.
    sword.EQUIP_BASE_VALUE = 1000, sword.EQUIP_ADD_VALUE = 100, sword.HAVE_BASE_VALUE = 10, sword.HAVE_ADD_VALUE = 0.5;
    TableMgr::Put<tc_equipment>({sword});
    TableMgr::Put<tc_zirev>({{.TID = 1, .STAT_TYPE = flat, .BASE_VALUE = 20, .ADD_VALUE = 3}});
    TableMgr::Put<tc_ruzaz>({{.TID = 1,
                              .STAT_TYPE = flat,
                              .STAT_VALUE = 7,
                              .STAT_ADD_VALUE = 2,
                              .BREAKLIMIT_STAT_TYPE = {1, 1},
                              .BREAKLIMIT_STAT_VALUE = {30, 40}}});
    TableMgr::Put<tc_artifact>({{.TID = 1, .STAT_TYPE = flat, .STAT_VALUE = 5}});
    Records<ArtifactAbilityInfo> lines{New(ArtifactAbilityInfo{.statType = flat, .statValue = 9})};
    // A bare reward is shown as it comes, a held record as it is. Gear comes without levels, so
    // 1,000, but a zirev comes at level 1: 20 + 3 = 23, against 20 for a held one at level 0. A
    // ruzaz gives 7 + 4 x 2 = 15 at level 4, and its two limit values are green only as it comes.
    // The artifact's extra line counts just when the last flag is set. An unknown id and a kind
    // without stats give nothing.
    const std::pair<OwnedItem, std::vector<std::string>> cases[] = {
        {{{equipment, 1001}}, {"1,000", "10"}},
        {OwnedItem::Of(EquipmentInfo{1001, 5, 1}), {"1,500", "12.5"}},
        {{{zirev, 1}}, {"23"}},
        {OwnedItem::Of(ZirevInfo{1, 0, 1}), {"20"}},
        {{{ruzaz, 1}}, {"7", "30", "40"}},
        {OwnedItem::Of(RuzazInfo{1, 4, 2, 1}), {"15"}},
        {OwnedItem::Of(ArtifactInfo{1, 1, lines, false}), {"5"}},
        {OwnedItem::Of(ArtifactInfo{1, 1, lines, true}), {"5", "9"}},
        {{{equipment, 404}}, {}},
        {{{item, 1}}, {}},
    };
    for (auto& [thing, gains] : cases) {
        ShowRewardInfo(thing);
        EXPECT_EQ(Gains(), gains) << NameOf(thing.reward.kind) << " " << thing.label;
    }

    // Both lists hold a single 0, which is the case of a thing without any effect; the popup says
    // so in words.
    TableMgr::Put<tc_player_icon>({{.TID = 1, .HAVE_STAT_TYPE = {0}, .HAVE_STAT_VALUE = {0}}});
    ShowRewardInfo({{player_icon, 1}});
    EXPECT_THAT(Texts(), IsSupersetOf({"효과 없음", "0"}));
}

TEST_F(RewardWidgets, AnIconThatIsUsedAgainOpensItsOwnThingAndItsSources) {
    Start();
    Own(gold, 1'234'567);
    ReachMainQuest(1);
    auto* slot = Show(R"(<RewardSlot name="icon"/>)").Get<RewardSlot>();
    slot->SetInfo(OwnedItem::Of(EquipmentInfo{1001, 5, 1}));
    // The slot held gear a moment ago. What a tap opens must follow the last SetInfo, and the
    // amount it tells is what the player owns, not the 10 on the slot.
    slot->SetInfo(Reward{resource, int(gold), 10});
    ASSERT_TRUE(Tap("icon"));
    EXPECT_THAT(Texts(), IsSupersetOf({"재화 정보", "1,234,567"}));

    Wait(0.4);
    ASSERT_TRUE(Tap("btn_get_contents"));
    EXPECT_THAT(Texts(), Contains("골드"));
    Wait(0.4);
    // At quest step 1 these contents are still locked, so the source is listed together with the
    // condition that opens it.
    std::string condition = ContentsManager::ShowContentsLockMsg(eLimitContentsType::contents_1);
    EXPECT_THAT(Texts(), IsSupersetOf({std::string("스테이지"), condition}));
    // Far enough to lift the lock. The popup stays open and has to drop the condition by itself.
    ReachMainQuest(1000);
    UserState::MarkChanged();
    Steps(1);
    EXPECT_THAT(Texts(), Not(Contains(condition)));

    // No gear has this id, so the popup says that there is nowhere to get it.
    UILinks::ShowGetContents(int(equipment), 404);
    EXPECT_THAT(Texts(), Contains("지금은 얻을 수 있는 곳이 없습니다."));
}

TEST_F(RewardWidgets, ABoxListsEachThingThatCanComeOnceAndTheBackKeyClosesWhatIsInFront) {
    Start();
    // The last number of a row is its weight. Diamonds have 0 and can never come, so they are left
    // out; gold has two rows with different counts and is listed once, without a count.
    TableMgr::Put<tc_randombox>({{1, int(resource), int(gold), 10, 5},
                                 {1, int(resource), int(diamond), 10, 0},
                                 {1, int(equipment), 1001, 1, 5},
                                 {1, int(resource), int(gold), 99, 1}});
    UILinks::ShowRewardInfo(int(random_box), 1);
    Wait(0.4);
    ASSERT_TRUE(Tap("btn_box_info"));
    Wait(0.4);
    auto* grid = Top()->Host().GetBelow<RewardGrid>();
    EXPECT_THAT(grid->Data->List(), ElementsAre(Reward{resource, int(gold)}, Reward{equipment, 1001}));

    // Row 1 is the gear. Its info opens above the list, and the back key then takes away only that
    // info.
    grid->RowOf(1)->Get<RewardSlot>()->OnClickSlot();
    EXPECT_THAT(Texts(), Contains("장비 정보"));
    AppManager::I().CloseUILast();
    EXPECT_EQ(TopName(), "RandomboxRewardInfoPopup");
}

TEST_F(RewardWidgets, TheInfoOfEveryThingFitsInEveryLanguage) {
    for (auto& display : displays) {
        Start(display.width, display.height, display.locale);
        ReachMainQuest(20);
        std::vector<Reward> things{{clan_point}, {buff, 1}};
        // The row types can't be deduced from arguments, which is why the call below names them
        // through operator(). The fold goes through the tables in the order they are named and
        // adds one reward for each row.
        auto add = [&]<class... Rows>() {
            (std::ranges::for_each(TableMgr::GetAllList<Rows>(),
                                   [&](auto& row) { things.push_back(Reward::Of(*row)); }),
             ...);
        };
        add.operator()<tc_player, tc_ruzaz, tc_zirev, tc_artifact, tc_sticker, tc_puzzle_piece, tc_player_icon>();
        // Resources are listed by their sub type, as that is the id a resource reward carries.
        for (auto& row : TableMgr::GetAllList<tc_resource_icon>()) things.push_back({resource, int(row->SUB_TYPE)});
        for (auto& thing : things) {
            ShowRewardInfo({thing});
            // One step lets the layout settle before the texts are measured.
            Steps(1);
            EXPECT_THAT(Misfits(Top()->Host()), IsEmpty()) << NameOf(thing.kind) << " " << thing.id;
        }
        ShowRewardInfo(OwnedItem::Of(EquipmentInfo{1013, 12, 3}));
        Behold("info-gear-" + display.name);
        ShowRewardInfo({Reward::Of(*TableMgr::GetAllList<tc_ruzaz>().back())});
        Behold("info-butler-" + display.name);
        ShowRewardInfo({{random_box, 3}});
        Behold("info-box-" + display.name);
        Tap("btn_box_info");
        Behold("box-" + display.name);
        UILinks::ShowGetContents(int(resource), int(gold));
        Behold("sources-" + display.name);
        EXPECT_THAT(Complaints(), IsEmpty());
    }
}

// ---- Locks and shortcuts ----

TEST_F(RewardWidgets, ALockSaysWhatOpensIt) {
    using enum eContentsUnlockType;
    using Contents = eLimitContentsType;
    Start();
    // Four locks: one for each way of telling a condition, and one whose stage has no text to
    // give.
    TableMgr::Put<tc_unlock>({{Contents::pvp, "", main_quest_clear, 12},
                              {Contents::clan, "", player_summon_level, 3},
                              {Contents::chat, "", last_stage_tid, 23},
                              {Contents::icon, "", last_stage_tid, 99'999}});
    EXPECT_EQ(UILinks::ShowContentsLockMsg(Contents::pvp), "메인퀘스트 12번 진행 시 해금");
    EXPECT_EQ(UILinks::ShowContentsLockMsg(Contents::clan), "쿠뮬라 소환 레벨 3 달성 시 해금");
    // The stage id 23 is told as chapter and stage, 3-3, and not as the bare id.
    EXPECT_EQ(UILinks::ShowContentsLockMsg(Contents::chat), "3-3스테이지 도달시 해금");
    // An empty text comes both from a stage that isn't found and, in the next line, from contents
    // that have no row among the locks.
    EXPECT_EQ(UILinks::ShowContentsLockMsg(Contents::icon), "");
    EXPECT_EQ(UILinks::ShowContentsLockMsg(Contents::quest), "");
}

TEST_F(RewardWidgets, AShortcutToATabOfALockedScreenOnlySaysSo) {
    using Contents = eLimitContentsType;
    Start();
    ReachMainQuest(5);
    // The player is at step 5 and the lock wants 6, so it is closed by one step. The row names
    // growth, yet the shortcut below goes to fitness.
    TableMgr::Put<tc_unlock>({{Contents::growth, "", eContentsUnlockType::main_quest_clear, 6}});
    ShowRewardInfo({{resource, int(gold)}});

    ContentsManager::MoveContents(Contents::clan_rank_reward);  // open, but without a screen
    Wait(0.4);
    // No message came up, so contents without a screen are passed over in silence.
    EXPECT_FALSE(Hand::Find("mBtn1"));
    EXPECT_FALSE(ContentsManager::HaveMoveContents(Contents::clan_rank_reward));

    ContentsManager::MoveContents(Contents::fitness);
    Wait(0.4);
    // The message of the lock has this button; pressing it puts the message away.
    EXPECT_TRUE(Tap("mBtn1"));
    Wait(0.4);
    // The popup from which the shortcut was taken is still there, so a refused shortcut closes
    // nothing.
    EXPECT_EQ(TopName(), "RewardInfoPopup");
}

TEST_F(RewardWidgets, AShortageOffersTheShortcutsThatLeadSomewhereAndTakesOneToItsTab) {
    using Contents = eLimitContentsType;
    Start();
    // Emptied so that only the shortcuts of the next table can lead anywhere.
    TableMgr::Put<tc_get_item_contents>({});
    TableMgr::Put<tc_resource_shortcut>(
        {{gold, Contents::clan_rank_reward, -1, "nowhere"}, {gold, Contents::cherish_combine, -1, "keepsakes"}});
    ResourceInfoExtension::ShowWhenNotEnouthResource(diamond);
    // Diamonds have no shortcut in the table, so their shortage opens nothing.
    EXPECT_EQ(Top(), nullptr);
    ResourceInfoExtension::ShowWhenNotEnouthResource(gold);
    Behold("shortage");
    // The shortcut to contents without a screen is left out instead of being offered as a dead
    // end.
    EXPECT_THAT(Texts(), AllOf(Contains("keepsakes"), Not(Contains("nowhere"))));

    ASSERT_TRUE(Tap("obj_shortcut"));
    ASSERT_EQ(TopName(), "InventoryPopup");
    EXPECT_EQ(AppManager::I().GetActiveUICount(), 1);
    // The second tab is on and the first is off, so the shortcut chose the tab as well as the
    // screen.
    EXPECT_TRUE(Top()->Host().GetAllBelow<Toggle>().at(1)->on);
    EXPECT_FALSE(Top()->Host().GetAllBelow<Toggle>().at(0)->on);
}

TEST_F(RewardWidgets, TheSourcesOfAResourceIncludeItsShortcuts) {
    using Contents = eLimitContentsType;
    Start();
    // What each day or each fight pays is in no table of rewards.
    for (auto& mode : TableMgr::GetAllList<tc_content>()) {
        // A mode that costs nothing to sweep has no resource whose source could be missing.
        if (mode->SWEEP_COST_TYPE == eSubTypeResource::none) continue;
        // Runs over the game's own table, so a new mode whose cost has no shortcut fails here,
        // with its type in the message.
        EXPECT_FALSE(TableMgr::GetList<tc_resource_shortcut>(mode->SWEEP_COST_TYPE).empty()) << int(mode->TYPE);
    }
    UILinks::ShowGetContents(int(resource), int(eSubTypeResource::ticket_pvp));
    Behold("sources-ticket");
    EXPECT_THAT(Texts(), AllOf(Contains("매일 자정에 충전"), Not(Contains(HasSubstr("얻을 수 있는 곳이 없습니다")))));
    EXPECT_FALSE(Hand::Find("obj_move")) << "there is nowhere to go";

    // The quest is now a source of gold in both tables. It must be listed once, under its own
    // name, so the shortcut "again" is dropped and "away" stays.
    TableMgr::Put<tc_get_item_contents>({{resource, int(gold), {int(Contents::quest)}}});
    TableMgr::Put<tc_resource_shortcut>(
        {{gold, Contents::quest, -1, "again"}, {gold, Contents::expedition, -1, "away"}});
    UILinks::ShowGetContents(int(resource), int(gold));
    Wait(0.4);
    EXPECT_THAT(Texts(), AllOf(Contains("퀘스트"), Contains("away"), Not(Contains("again"))));
    // The path picks the button of one source, since several may have a button of that name.
    EXPECT_TRUE(Tap("source_expedition/obj_move"));
    EXPECT_EQ(TopName(), "ExpeditionPopup");
}

}  // namespace
