/*
 * Drives the card screen, the skill popup and the profile popups, and compares what they display
 * with the user data and with the requests the test server counted. A test prepares the account,
 * opens a screen by its asset path or through a link, presses objects by name and then reads
 * texts, marks and counters. A test that edits the client's user data directly under an open
 * screen has to mark it changed and step some frames before reading the screen. One fixture
 * supplies the openers and event counters; a second builds on it to visit other players.
 */
#include "engine/physics/Collider.h"
#include "engine/ui/Button.h"
#include "engine/ui/Hand.h"
#include "engine/ui/ListView.h"
#include "game/battle/units/UnitView.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UILinks.h"
#include "game/net/ClanCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/ProfileCalls.h"
#include "game/tables/ConstTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/ShopTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/PresetInfoExtension.h"
#include "server/social/Neighbours.h"
#include "tests/support/GrowthScreenFixture.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

constexpr auto hero = eRewardMainType::player, butler = eRewardMainType::ruzaz;
const std::string equipCall = "api/v1/User/EquipPlayer", presetCall = "api/v1/Item/SetPlayerEquipPreset";
const std::string lobbyFolder = "01_Contents/UI/MainUI/RES/Bundle/Prefab/";

class Cards : public GrowthScreenFixture {
protected:
    // The base has to be set up first. The two handlers then stand in for the fight: one counts
    // the refreshes it is told of, the other answers from isFree whether the party may be changed
    // now.
    void SetUp() override {
        GrowthScreenFixture::SetUp();
        GlobalEvent::RefreshBasicStagePresetInfo.Add(battle, [this] { ++choices; });
        GlobalEvent::IsPossibleChangeContent.Add(battle, [this] { return isFree; });
    }
    // Goes to a tab through the screen's own Shortcut, which takes its argument as text. Tabs 0 to
    // 3 hold the heroes by type and tab 4 holds the butlers. The three frames let the screen
    // follow before a test looks up cells.
    Object& OpenAt(int tab = 0) {
        Object& screen = Open("01_Contents/UI/Player/RES/Bundle/PlayerPopup");
        screen.Call("Shortcut", std::to_string(tab));
        Steps(3);
        return screen;
    }
    // The cell has to be on screen and has to contain the mark, as neither lookup is checked;
    // false therefore means that the mark is there but switched off.
    bool Shows(const std::string& cell, const std::string& mark) { return Shown(cell)->Find(mark)->IsActive(); }
    PlayerEquipInfo Party(int preset) { return PresetInfoExtension::GetPlayerEquipInfoFromPreset(User(), preset); }
    // Replaces the whole reply with one that holds just an error result, so the client gets
    // well-formed JSON that says no. The doubled braces are fmt's way of writing single ones. It
    // lasts until the same path is spoiled again, as the test of the failed ranks does with a
    // handler that changes nothing.
    void Fail(const std::string& path) {
        server.Spoil(path, [](HttpServer::Reply& reply) {
            reply.body = fmt::format(R"({{"result": {}}})", int(eResult::invalid_request));
        });
    }

    Scope battle;
    // How often the fight was told to take over the party; a test expects it to rise when the
    // screen closes, not when a card is chosen.
    int choices = 0;
    bool isFree = true;
};

}  // namespace

// ---- The party ----

TEST_F(Cards, AChoiceIsStoredAtOnceAndFightsWhenTheScreenCloses) {
    Give(hero, 2001);
    Give(butler, 2);
    OpenAt(1);
    EXPECT_FALSE(SoundManager::I().IsPossibleSkillVoice());
    // This hero was not given to the account, so the button says that he is not owned instead of
    // offering him.
    Press("hero_2002");
    EXPECT_EQ(TextOf("btn_equip"), "미보유");
    for (auto* step : {"hero_2001", "btn_equip"}) Press(step);
    EXPECT_EQ(Party(0).dorvik, 2001);
    EXPECT_TRUE(Shows("hero_2001", "obj_worn"));
    EXPECT_FALSE(Shows("hero_2000", "obj_worn"));
    // From here the handler refuses changes. The press must then leave the butler unchosen and the
    // button still offering him, so that the same press works once isFree is true again.
    isFree = false;
    for (auto* step : {"tab_ruzaz", "butler_2", "btn_equip"}) Press(step);
    EXPECT_THAT(TextOf(), HasSubstr("콘텐츠 진행중에는"));
    EXPECT_EQ(TextOf("btn_equip"), "선택");
    isFree = true;
    Press("btn_equip");
    EXPECT_EQ(Party(0).ruzaz, 2);
    EXPECT_EQ(choices, 0) << "the fight goes on while the player chooses";
    Press("btn_back");
    EXPECT_EQ(choices, 1);
    EXPECT_TRUE(SoundManager::I().IsPossibleSkillVoice());
}

TEST_F(Cards, EachPresetKeepsWhatWasChosenInIt) {
    for (int tid : {1001, 1002}) Give(hero, tid);
    OpenAt();
    // Puts 1001 into preset 0 and 1002 into preset 2, then goes back to 0. The worn mark must
    // follow the preset on display, and neither choice may overwrite the other.
    for (auto* step : {"hero_1001", "btn_equip", "preset_2", "hero_1002", "btn_equip", "preset_0"}) Press(step);
    EXPECT_TRUE(Shows("hero_1001", "obj_worn"));
    EXPECT_EQ(std::pair(Party(0).zoffle, Party(2).zoffle), std::pair(1001, 1002));

    // Closed before the answer, the fight waits for the party that becomes active.
    Object& screen = OpenAt();
    // Clicked directly and closed in the next statement, with no Settle between, so the preset
    // request is still open when the screen goes. Refreshing at that moment would hand the fight
    // the old party, hence 0 before Settle and 1 after it.
    Shown("preset_2")->Get<Button>()->Click();
    screen.Call("CloseUI");
    EXPECT_EQ(choices, 0);
    Settle();
    EXPECT_EQ(choices, 1);
    EXPECT_EQ(User().userPlayerEquipInfo.activePresetID, 2);
}

// The request does go out once, so the cover is up while the answer is awaited. A refusal has to
// remove it as well, or the screen would stay blocked, and preset 0 has to remain the selected
// one.
TEST_F(Cards, ARefusedPresetTakesTheCoverOffAndLeavesTheActiveOneLit) {
    Fail(presetCall);
    OpenAt();
    Press("preset_3");
    EXPECT_EQ(server.Count(presetCall), 1);
    EXPECT_FALSE(Shown("obj_lock_preset"));
    EXPECT_TRUE(Shown("preset_0")->Get<Button>()->selected);
}

TEST_F(Cards, ACardChosenAsTheScreenClosesStopsNothing) {
    OpenAt();
    // Taken while the screen is still up, because Shown would not find it after the close. The
    // late choice is then sent through this pointer, as a press that arrives during closing would
    // be.
    Object* figure = Shown("uiPlayer");
    Press("btn_back");
    EXPECT_TRUE(figure->CallAbove("Choose", "1001"));
}

TEST_F(Cards, EveryCardStandsInTheScreenWithoutBeingAFighter) {
    // Shows one card and checks its figure. The tab has to match the card: a hero's is his TYPE
    // less one, so TYPE 1 is on tab 0, and butlers are on tab 4.
    auto look = [&](int tab, int tid) {
        Object& screen = OpenAt(tab);
        Shown("uiPlayer")->CallAbove("Choose", std::to_string(tid));
        Wait(1.2);
        auto figures = screen.GetAllBelow<UnitView>();
        // More than one figure would mean that the one shown before was left behind. ASSERT
        // returns from the lambda only, so after a failure the loops still go on to the next card.
        ASSERT_EQ(figures.size(), 1u) << tid;
        EXPECT_THAT(std::string(figures[0]->GetAnimator().StateName()), HasSubstr("IDLE")) << tid;
        // A figure on display must not be hit by anything, so its collider has to be off.
        EXPECT_FALSE(figures[0]->Host().GetBelow<Collider>()->IsEnabled()) << tid;
    };
    for (auto& row : TableMgr::GetAllList<tc_player>()) look(int(row->TYPE) - 1, row->TID);
    for (auto& row : TableMgr::GetAllList<tc_ruzaz>()) look(4, row->TID);
}

// ---- Growing ----

TEST_F(Cards, AHeroGainsLevelsGivesThemBackAndBreaksHisLimit) {
    constexpr auto stone = eSubTypeResource::player_stone;
    auto row = TableMgr::Get<tc_player>(1001);
    // Exactly the price of the first seven levels. The hold below lasts longer than that needs, so
    // it ends at level 7 for want of stones and leaves 0.
    BigInteger means = row->Price(0).Cost(0, 7);
    Set(stone, means);
    // Comes with just the copies that the first break of the limit takes, which is why the dot
    // lights up and goes out again after it.
    Give(hero, 1001, *row->BreakLimitCopies(0));
    OpenAt();
    Press("hero_1001");
    EXPECT_FALSE(Shown("btn_reset"));
    Hold("btn_levelup", 1.5f);
    EXPECT_EQ(TextOf("txt_lv"), "Lv.7 / 50");
    // The seven levels of one hold reach the server as a single request, not one for each level.
    EXPECT_EQ(server.Count("api/v1/User/LevelUpPlayer"), 1);
    EXPECT_EQ(Have(stone), 0);

    EXPECT_TRUE(Shown("obj_pipmark_breaklimit"));
    Press("btn_breaklimit");
    EXPECT_EQ(TextOf("txt_lv"), "Lv.7 / 70");
    EXPECT_FALSE(Shown("obj_pipmark_breaklimit"));

    // A reset returns all the stones spent on levels but keeps the broken limit: Lv.7 / 70 becomes
    // Lv.0 / 70 and the stones are back at their first amount.
    Press("btn_reset");
    EXPECT_THAT(TextOf(), HasSubstr("요리사 조플"));
    Press("mBtn1");
    EXPECT_EQ(TextOf("txt_lv"), "Lv.0 / 70");
    EXPECT_EQ(Have(stone), means);
}

TEST_F(Cards, AHoldStopsBeforeTheLevelThatCannotBeReset) {
    // Plenty of stones, so that the hold is ended by the rule about resets and not by a shortage.
    Set(eSubTypeResource::player_stone, 1'000'000'000);
    Give(hero, 1001);
    // Four levels below 49, where the hold has to stop with its warning. The last step to 50 takes
    // a press of its own, so that nobody slides past the point of no return by holding on.
    Change([](Caller& caller) { FindHeld<PlayerInfo>(caller.user, 1001)->lv = 45; });
    OpenAt();
    Press("hero_1001");
    Hold("btn_levelup", 0.6f);
    EXPECT_EQ(TextOf("txt_lv"), "Lv.49 / 50");
    EXPECT_THAT(TextOf(), HasSubstr("초기화할 수 없습니다."));
    EXPECT_TRUE(Shown("btn_reset"));
    Press("btn_levelup");
    EXPECT_EQ(TextOf("txt_lv"), "Lv.50 / 50");
}

TEST_F(Cards, TheButlersTabOpensWithItsContent) {
    ReachMainQuest(141);
    OpenAt(4);
    Wait(2);
    Press("tab_ruzaz");
    EXPECT_THAT(TextOf(), HasSubstr("142번"));
    EXPECT_FALSE(Shown("butler_1"));
    Photograph("Cards-locked");
    // The screen stays open while the quest moves on; the tab has to look at the quest again when
    // it is pressed, not keep the answer it got at opening.
    ReachMainQuest(142);
    Wait(2);
    Press("tab_ruzaz");
    EXPECT_TRUE(Shown("butler_1"));
}

TEST_F(Cards, CombiningChoosesTheFirstButlerAndListsItsResultsAsTheyCame) {
    OpenAt(4);
    Press("butler_3");
    Press("btn_combine");
    Records<RuzazInfo> results;
    // The counts are ten times the tid and the order is unsorted on purpose: 2, 5, 3 must read 20
    // 50 30, while a sorted list would read 20 30 50.
    for (int tid : {2, 5, 3}) results.push_back(std::make_shared<RuzazInfo>(RuzazInfo{.tid = tid, .count = tid * 10}));
    NetLinks::ShowCombinedRuzazList(results, {}, {}, {});
    Wait(0.5);
    EXPECT_EQ(TextOf("results"), "20 50 30");
    // The third butler was pressed before, yet the combining popup starts with the first one, and
    // with that one alone marked.
    EXPECT_EQ(Hand::Shown("PlayerPopup/butler_1/obj_chosen").size(), 1u);
}

TEST_F(Cards, WhoLacksAHerosCopiesNeedsAUniversalCardOrIsLedToTheSummons) {
    const std::string call = "api/v1/User/BreakLimitPlayer";
    // No copies of the hero are given, so this one universal card has to pay for the break.
    Set(eSubTypeResource::player_card, 1);
    OpenAt(0);
    EXPECT_EQ(Hand::Shown("btn_breaklimit/icon").size(), 1u) << "the picture of what is paid";
    Press("btn_breaklimit");
    EXPECT_EQ(server.Count(call), 1);
    Set(eSubTypeResource::player_card, 0);
    Press("btn_breaklimit");
    // Still 1: a shortage is noticed on the client and sends no request.
    EXPECT_EQ(server.Count(call), 1);
    EXPECT_THAT(TextOf(), HasSubstr("재화가 부족합니다."));
    Wait(2);
    Photograph("Cards-shortage");
    // The shortage message offers the way to the summons. Following it also has to close the card
    // screen, or the two would lie on top of each other.
    Press("obj_shortcut");
    EXPECT_TRUE(Shown("SummonPopup"));
    EXPECT_FALSE(Shown("PlayerPopup"));
}

TEST_F(Cards, AButlerNeedsToBeOwnedAndHisCopiesToBeThere) {
    const std::string breakCall = "api/v1/Item/BreakLimitRuzaz";
    Set(eSubTypeResource::ruzaz_stone, 100'000);
    // Enough copies for one break. Of the two presses on btn_breaklimit below, the first succeeds
    // and the second is turned down before anything is sent, so the count stays at 1.
    Give(butler, 3, *TableMgr::Get<tc_ruzaz>(3)->BreakLimitCopies(0));
    OpenAt(4);
    for (auto* step : {"butler_2", "btn_levelup"}) Press(step);
    EXPECT_THAT(TextOf(), HasSubstr("보유하지 않은 집사입니다."));
    for (auto* step : {"butler_3", "btn_levelup", "btn_breaklimit", "btn_breaklimit"}) Press(step);
    EXPECT_THAT(TextOf(), HasSubstr("집사가 부족합니다."));
    EXPECT_EQ(server.Count(breakCall), 1);
    auto held = FindHeld<RuzazInfo>(User(), 3);
    EXPECT_EQ(std::pair(held->enchant, held->breaklimit), std::pair(1, 1));
    Press("btn_combine");
    EXPECT_TRUE(Shown("RuzazCombinePopup"));
}

TEST_F(Cards, ASkillTellsOfItsDamageOrOfItsBuff) {
    Object& popup = Open("01_Contents/UI/Player/RES/Bundle/SkillInfoPopup");
    for (auto [tid, words] : {std::pair(1200, "300%"), {4200, "30%"}, {4400, "160%"}, {5800, "20%"}, {6000, "5분의"}}) {
        popup.Call("SetSkillInfoPopup", std::to_string(tid));
        // The space in front makes the number match as a whole: "20%" alone would also be found in
        // "120%".
        EXPECT_THAT(TextOf("text_desc"), HasSubstr(std::string(" ") + words));
    }
}

TEST_F(Cards, ACellSaysMaxOnlyAtTheTopThatBreakLimitsHaveRaised) {
    Give(hero, 3005);
    // 58 is above 50, the top that hero 1001 shows before his first break. A cell that compared
    // with that first top would already say Max at 58, though three breaks have raised it to 110.
    for (auto [level, label] : {std::pair(58, "Lv.58"), {110, "Lv.Max"}}) {
        Change([level = level](Caller& caller) {
            auto card = FindHeld<PlayerInfo>(caller.user, 3005);
            card->lv = level;
            card->breaklimit = 3;
        });
        OpenAt(2);
        EXPECT_THAT(TextOf("hero_3005"), HasSubstr(label));
    }
}

TEST_F(Cards, TheScreensFit) {
    // Photographed before OwnEverything, since the test has no step that takes the cards away
    // again.
    LookAt("Heroes-new", [&]() -> Object& { return OpenAt(); });
    OwnEverything();
    Change([](Caller& caller) {
        auto card = FindHeld<PlayerInfo>(caller.user, 3005);
        card->lv = 67;
        card->breaklimit = 3;
        FindHeld<RuzazInfo>(caller.user, 6)->enchant = 23;
    });
    for (auto [name, tab, cell] : {std::tuple("Heroes-rich", 2, "hero_3005"), {"Butlers-rich", 4, "butler_6"}}) {
        LookAt(name, [&]() -> Object& {
            Object& screen = OpenAt(tab);
            Press(cell);
            Wait(0.6);
            return screen;
        });
    }
    LookAt("Skill", [&]() -> Object& {
        Object& popup = Open("01_Contents/UI/Player/RES/Bundle/SkillInfoPopup");
        popup.Call("SetSkillInfoPopup", "1800");
        return popup;
    });
}

// ---- The player's own profile ----

using Profiles = Cards;

TEST_F(Profiles, TheStatsAreListedByHeroAndWithRunningSubscriptions) {
    auto subscription = *TableMgr::GetAllList<tc_subscription_reward>().begin();
    tc_subscription_reward generous = *subscription;
    // A copy of a real row, so the product stays known while its stat is one the test can predict:
    // 23.5 on top of the basic 100 gives 123.5%.
    generous.STAT_TYPE = {int(eUserStatType::attack_speed)};
    generous.STAT_VALUE = {23.5f};
    TableMgr::Put<tc_subscription_reward>({generous});
    auto running = std::make_shared<SubscriptionInfo>(SubscriptionInfo{generous.PRODUCT_ID, INT64_MAX});
    User().billingInfo.subscriptionInfos = {running};
    Open(lobbyFolder + "UserInfoPopup");
    auto scrollDown = [&] {
        // Attack speed stands far down the list, so it has to be scrolled into view before its
        // text can be read.
        Shown("scrollView")->Get<ListView>()->ScrollToItem(9);
        Steps(2);
    };
    scrollDown();
    EXPECT_THAT(TextOf("scrollView"), HasSubstr("공격 속도 123.5%"));
    // The record is shared with the user data, so this ends the subscription there too. Nothing
    // announces such a direct edit, hence MarkChanged and two frames before the text is read.
    running->expire_date = 1;
    UserState::MarkChanged();
    Steps(2);
    EXPECT_THAT(TextOf("scrollView"), HasSubstr("공격 속도 100%"));

    Press("tab_dorvik");
    EXPECT_THAT(TextOf("scrollView"), AllOf(HasSubstr("도르빅 최종 체력 300"), Not(HasSubstr("조플"))));
}

TEST_F(Profiles, ExperienceCountsTheLevelsThatWait) {
    int level = User().user_lv;
    auto next = TableMgr::Get<tc_account_exp>(level + 1), after = TableMgr::Get<tc_account_exp>(level + 2);
    // One point short of two whole levels. At level 1, with 100 and 420 to go, that is 519 points:
    // 100% for the first and 419 of 420 for the second, about 199.8%. Capping at 100% would hide
    // the level that waits.
    Set(eSubTypeResource::user_exp, next->ACCUMULATED_EXP + after->EXP - 1);
    Open(lobbyFolder + "UserInfoPopup");
    EXPECT_THAT(TextOf("txt_exp"), testing::MatchesRegex("19[0-9](\\.[0-9]{1,3})?%"));
}

TEST_F(Profiles, AnOwnedIconOrFrameIsPutOnAndAFrameTakenOff) {
    // Tries to put on one cell's icon or frame, then closes the popup on top so that the list
    // beneath can take the next press.
    auto equip = [&](const std::string& cell) {
        Press(cell);
        Press("btn_equip");
        AppManager::I().CloseUILast();
        Wait(0.3);
    };
    Open(lobbyFolder + "UserInfoPopup");
    Press("btn_icon");
    // Dorvik, Quillo and the wooden frame give 1% each.
    EXPECT_THAT(TextOf("listAdapter"), HasSubstr("3%"));
    equip("icon_5");
    EXPECT_THAT(TextOf(), HasSubstr("보유하지 않은 프로필입니다."));
    equip("icon_1");
    // Covers both presses before it: neither the icon that isn't owned nor icon 1 may cost a
    // request.
    EXPECT_EQ(server.Count("api/v1/User/EquipPlayerIcon"), 0);
    equip("icon_3");
    EXPECT_TRUE(Shows("icon_3", "obj_worn"));
    Press("tab_frame");
    equip("icon_1001");
    EXPECT_EQ(User().viewInfo.viewPlayerIconFrameTid, 1001);
    // Cell 0 stands for no frame. Taking the frame off has to leave the icon alone, so that one is
    // still 3 at the end.
    equip("icon_0");
    EXPECT_EQ(User().viewInfo.viewPlayerIconFrameTid, 0);
    EXPECT_EQ(User().viewInfo.viewPlayerIconTid, 3);
}

// ---- Other players ----

namespace {

class OtherProfiles : public Cards {
protected:
    void SetUp() override {
        Cards::SetUp();
        server.With(GrowNeighbours);
        // Needs the neighbours from the line before, as the account is looked up among them and
        // dereferenced without a check.
        server.With([&](Realm& realm) { master = realm.FindAccount(NeighbourId(1))->user->uid; });
    }
    Object& Visit() {
        UILinks::SendTargetUserInfo(master);
        Settle();
        Wait(0.4);
        return *Shown("PlayerUserInfoPopup");
    }
    // As a player of this grade sees a fellow of that grade.
    Object& VisitFellow(int64_t uid, eClanMemberGrade own, eClanMemberGrade his, int64_t hisClan = 7) {
        UserDataManager::I().myClanInfo = std::make_shared<ClanInfo>(ClanInfo{.clan_uid = 7});
        UserDataManager::I().myClanMemberInfo = std::make_shared<ClanMemberInfo>(ClanMemberInfo{.member_grade = own});
        auto member = std::make_shared<ClanMemberInfo>(ClanMemberInfo{.clan_uid = hisClan, .member_grade = his});
        Network::SendTargetUserInfo(uid, member, true);
        Settle();
        Wait(0.4);
        return *Shown("PlayerUserInfoPopup");
    }

    int64_t master = 0;
};

}  // namespace

TEST_F(OtherProfiles, RanksThatFailedAreAskedForAgain) {
    const std::string rankCall = "api/v1/Rank/UserRankInfo";
    Fail(rankCall);
    Visit();
    EXPECT_NE(TextOf("txt_clan_name"), "");
    EXPECT_EQ(TextOf("txt_stage_rank"), "-");
    EXPECT_FALSE(Shown("obj_loading"));
    // Lifts the failure by putting a handler in its place that leaves the reply as it is; the
    // refresh button must then fetch the rank and disappear.
    server.Spoil(rankCall, [](HttpServer::Reply&) {});
    for (auto* step : {"mBtn1", "obj_refresh"}) Press(step);
    EXPECT_EQ(TextOf("txt_stage_rank"), "1위");
    EXPECT_FALSE(Shown("obj_refresh"));
}

TEST_F(OtherProfiles, OnlyThoseWhoLeadHisClanGetButtons) {
    using Grade = eClanMemberGrade;
    struct Case {
        int64_t uid;
        Grade own, his;
        int64_t clan;
        std::string buttons;
    };
    // A master may expel, hand over his post and appoint a deputy, or dismiss one who already is.
    // A best member can't be made deputy, and a deputy can expel plain members only. Someone from
    // another clan, or the player himself, gets no buttons at all.
    for (auto& each :
         {Case{master, Grade::master, Grade::member, 7, "추방 길드장 위임 부길드장 임명"},
          Case{master, Grade::master, Grade::sub_master, 7, "추방 길드장 위임 부길드장 해임"},
          Case{master, Grade::master, Grade::best_member, 7, "추방 길드장 위임"},
          Case{master, Grade::sub_master, Grade::member, 7, "추방"},
          Case{master, Grade::sub_master, Grade::best_member, 7, ""}, Case{master, Grade::master, Grade::member, 8, ""},
          Case{User().uid, Grade::master, Grade::master, 7, ""}}) {
        VisitFellow(each.uid, each.own, each.his, each.clan);
        EXPECT_EQ(TextOf("obj_clan"), each.buttons);
    }

    VisitFellow(master, Grade::master, Grade::member);
    // mBtn2 declines the question and mBtn1 accepts it. After the accepted one the popup has to
    // close, since its player is no longer a fellow.
    for (auto* step : {"btn_kick", "mBtn2"}) Press(step);
    EXPECT_EQ(server.Count("api/v1/Clan/KickMember"), 0);
    for (auto* step : {"btn_kick", "mBtn1"}) Press(step);
    EXPECT_EQ(server.Count("api/v1/Clan/KickMember"), 1);
    EXPECT_FALSE(Shown("PlayerUserInfoPopup"));
}

TEST_F(OtherProfiles, TheProfilesFit) {
    LookAt("Profile-other",
           [&]() -> Object& { return VisitFellow(master, eClanMemberGrade::master, eClanMemberGrade::member); });
    LookAt("Profile-own", [&]() -> Object& { return Open(lobbyFolder + "UserInfoPopup"); });
    Give(eRewardMainType::player_icon, 1003);
    for (auto& way : {std::vector{"btn_icon", "tab_frame"}, {"btn_icon", "tab_frame", "icon_1003"}}) {
        LookAt(std::string("Profile-") + way.back(), [&]() -> Object& {
            Object& screen = Open(lobbyFolder + "UserInfoPopup");
            for (auto* step : way) Press(step);
            // The parent is returned so that the popups opened over the profile are looked at as
            // well.
            return *screen.Parent();
        });
    }
    LookAt("Returning", [&]() -> Object& {
        // Has to be set before the popup opens, which is to show three notes for this kind of
        // user.
        User().user_type = eUserType::return_user_lv2;
        Object& popup = Open(lobbyFolder + "ReturnUserPopup");
        EXPECT_EQ(Shown("notes")->GetAllBelow<Text>().size(), 3u);
        return popup;
    });
}
