/*
 * Drives the inventory and combining screens like a player's finger, then compares what the screen
 * says, what the client's user holds and which calls reached the server. A test first gives goods,
 * then opens a screen and presses, because most screens are judged from a known stock. Amounts are
 * often set to exactly the price or one below it, so that a single step too many or too few shows.
 * Call counts run on through a test, so a later expectation includes the earlier calls. Tests that
 * change the server behind the client's back do it after opening, so that the screen still shows
 * the old state.
 */
#include "engine/ui/Button.h"
#include "engine/ui/Hand.h"
#include "engine/ui/Text.h"
#include "game/core/app/AppManager.h"
#include "game/net/GearCalls.h"
#include "game/tables/GearTables.h"
#include "game/tables/HeroTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/LevelUpButton.h"
#include "game/ui/widgets/TabbedScreen.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/NewMarks.h"
#include "game/userdata/client/UserState.h"
#include "tests/support/GrowthScreenFixture.h"

using testing::HasSubstr;
using testing::Not;

namespace {

constexpr auto stone = eSubTypeResource::equipment_stone;
constexpr auto gear = eRewardMainType::equipment;
const std::string enchantCall = "api/v1/Item/EnchantEquipment";

class Inventory : public GrowthScreenFixture {
protected:
    // A shortcut below 1000 names a tab, such as 2 for ornaments or 4 for accessories. From 1000
    // on, the thousands choose weapons (1) or keepsakes (2) and the rest chooses the hero, counted
    // from 0: 1001 leads to weapon_2002 and 2003 to cherish_4102. The screen gets three steps to
    // follow before it is handed back.
    Object& OpenAt(int shortcut = 0) {
        Object& screen = Open("01_Contents/UI/Inventory/RES/Bundle/InventoryPopup");
        screen.Call("Shortcut", std::to_string(shortcut));
        Steps(3);
        return screen;
    }
    // Changes the player on the server behind the client's back, so that the server refuses what the client asks.
    void Secretly(const std::function<void(Caller&)>& change) {
        server.With([&](Realm& realm) {
            Caller caller(realm, *realm.FindAccount("mina"));
            change(caller);
        });
    }
    // Returns a copy of what the client holds, so it has to be called again after a step to see
    // new numbers.
    EquipmentInfo Gear(int tid) { return *HeldOrNew<EquipmentInfo>(User(), tid); }
    static LevelPrice PriceOf(int tid) { return TableMgr::Get<tc_equipment>(tid)->Price(); }
    // The cell has to be on the screen and contain the mark, since both lookups are dereferenced
    // unchecked. Shown gives null for what is not visible.
    bool Shows(const std::string& cell, const std::string& mark) { return Shown(cell)->Find(mark)->IsActive(); }
};

}  // namespace

// ---- Weapons and keepsakes ----

TEST_F(Inventory, AHerosDotLightsAlsoWhenItWasDarkAtFirst) {
    OpenAt();
    ASSERT_TRUE(Hand::Shown("tab_dorvik/badges").empty());
    // The piece arrives after the screen was built without dots, so the dot can only come from the
    // screen reacting to the change. Weapon 2002 belongs to the second hero, whose tab is
    // tab_dorvik.
    Merge(std::make_shared<EquipmentInfo>(EquipmentInfo{.tid = 2002}));
    UserState::MarkChanged();
    Steps(3);
    EXPECT_EQ(Hand::Shown("tab_dorvik/badges").size(), 1u);
}

TEST_F(Inventory, ATappedCurrencyShowsItsAmountOnItsIcon) {
    Set(stone, 4321);
    OpenAt();
    Press("ResourceSlot");
    EXPECT_EQ(Hand::Shown("RewardInfoPopup/rewardSlot/txt_count").at(0)->Get<Text>()->text, "4,321");
}

TEST_F(Inventory, APieceIsEquippedEnchantedAndCombined) {
    for (auto [shortcut, cell, tid] : {std::tuple(1001, "weapon_2002", 2002), {2003, "cherish_4102", 4102}}) {
        SCOPED_TRACE(cell);
        // Eleven copies make two sets of five and leave one over. The stones pay for exactly one
        // level, so the stock must be 0 after enchanting.
        Give(gear, tid, 11);
        Set(stone, PriceOf(tid).Cost(0));
        OpenAt(shortcut);
        EXPECT_EQ(TextOf(cell), "11/5");
        Press(cell);
        Press("btn_equip");
        EXPECT_TRUE(Shows(cell, "obj_worn"));
        Press("btn_equip");
        EXPECT_THAT(TextOf(), HasSubstr("이미 장착중인"));

        Press("btn_enchant");
        EXPECT_EQ(TextOf("text_enchant"), "Lv.1");
        EXPECT_EQ(Have(stone), 0);

        // "+1 1/5" joins the level just bought with the one copy left of eleven. Neither that copy
        // nor the two new pieces reach five, so combining all finds nothing and must not call the
        // server.
        Press("btn_combine");
        EXPECT_EQ(TextOf(cell), "+1 1/5");
        EXPECT_EQ(Gear(tid + 1).count, 2);
        Press("btn_combine_all");
        EXPECT_THAT(TextOf(), HasSubstr("합성 가능한"));
        Press("btn_back");
    }
    // Two pieces were equipped with two presses each. The second press, on a piece already worn,
    // ends in a message, so two calls remain instead of four.
    EXPECT_EQ(server.Count("api/v1/Item/EquipEquipment"), 2);
    EXPECT_EQ(server.Count("api/v1/Item/CombineEquipmentAll"), 0);
}

TEST_F(Inventory, WhatIsNotOwnedOrTooDearIsNotAskedFor) {
    Give(gear, 1002);
    // One stone less than the first level costs. Weapon 1005 is refused for not being owned and
    // 1002 for the price, and the call count of 0 at the end shows that the client refuses both by
    // itself.
    Set(stone, PriceOf(1002).Cost(0) - 1);
    OpenAt();
    Press("weapon_1005");
    Hold("btn_enchant", 0.3f);
    EXPECT_THAT(TextOf(), HasSubstr("보유하지 않은 무기입니다."));
    Press("btn_equip");
    Press("weapon_1002");
    Press("btn_enchant");
    EXPECT_THAT(TextOf(), HasSubstr("부족"));
    EXPECT_EQ(server.Count(enchantCall) + server.Count("api/v1/Item/EquipEquipment"), 0);
}

TEST_F(Inventory, AHoldPreviewsAndBuysAtOnceWhatCanBePaid) {
    Give(gear, 1001);
    // One stone short of thirteen levels, so the hold has to stop at twelve.
    Set(stone, PriceOf(1001).Cost(0, 13) - 1);
    OpenAt();
    Scope finger;
    // The hold runs as a task beside the test, so that the screen can be examined while the finger
    // is still down. The lambda must capture nothing: its closure is gone before the coroutine
    // resumes.
    finger.Run([]() -> Task<> { co_await Hand::Hold("btn_enchant", 2); }());
    Wait(0.5);
    // Half a second into the hold the label already counts up, yet nothing has been sent. The
    // twelve levels go out as one call after the release.
    EXPECT_NE(TextOf("text_enchant"), "Lv.0");
    EXPECT_EQ(server.Count(enchantCall), 0);
    Photograph("Inventory-held");
    Wait(2);
    Settle();
    EXPECT_EQ(Gear(1001).enchant, 12);
    EXPECT_EQ(server.Count(enchantCall), 1);

    // With plenty of stones the price's top level ends the hold, and this second hold adds just
    // one more call.
    Set(stone, 1'000'000'000);
    Hold("btn_enchant", 5);
    EXPECT_EQ(Gear(1001).enchant, PriceOf(1001).Top());
    EXPECT_EQ(TextOf("text_enchant"), "Lv.Max");
    EXPECT_EQ(server.Count(enchantCall), 2);
}

TEST_F(Inventory, PiecesEnchantedOneRightAfterTheOtherAllRise) {
    Set(stone, 1'000'000);
    for (int tid : {1001, 1002, 1003}) Give(gear, tid);
    OpenAt();
    // The button is driven by direct calls, without a wait between them, so three purchases start
    // before the test settles. A purchase must keep the piece chosen when it began, though the
    // choice moves on at once.
    Object& button = *Shown("btn_enchant");
    for (int tid : {1001, 1002, 1003}) {
        button.CallAbove("Choose", std::to_string(tid));
        button.Call("BuyOnce");
    }
    Settle();
    for (int tid : {1001, 1002, 1003}) EXPECT_EQ(Gear(tid).enchant, 1) << tid;
}

TEST_F(Inventory, ARefusedHoldLeavesNoPreviewBehind) {
    Give(gear, 1001);
    Set(stone, 900);
    OpenAt();
    // The client still believes in 900 stones and sends its call, which the server then has to
    // refuse. Afterwards the level and the amount must read as they did before the hold.
    Secretly([](Caller& caller) { caller.SetResource(stone, 0); });
    Hold("btn_enchant", 0.5);
    EXPECT_EQ(server.Count(enchantCall), 1);
    EXPECT_EQ(TextOf("text_enchant"), "Lv.0");
    EXPECT_EQ(TextOf("txt_value"), "900");
}

TEST_F(Inventory, BatchesAreBoughtWholeButForTheLast) {
    // The level, the means and how long the button is held; the levels that are asked for.
    for (auto [level, means, seconds, bought] : {std::tuple(0, 29, 1.f, 20), {97, 5, 0.05f, 3}, {75, 99, 1.f, 25}}) {
        Own(stone, means);
        auto& button = *Show(R"(<LevelUpButton width="200"/>)").Get<LevelUpButton>();
        int asked = 0;
        // Adds up the levels asked for instead of calling the server. It refers to a local of this
        // round, so the button is destroyed before the round ends.
        auto buy = [&](int count) { return asked += count, Network::SentCall(); };
        button.Offer({.price = {stone, {{100, 1, 0}}}, .level = level, .batch = 10, .buy = buy});
        Hold("Screen", seconds);
        EXPECT_EQ(asked, bought);
        button.Host().Destroy();
    }
}

TEST_F(Inventory, ANewMarkGoesWhenItsListClosesAndOnlyIfItWasSeen) {
    for (int tid : {1003, 2003}) Merge(std::make_shared<EquipmentInfo>(EquipmentInfo{.tid = tid, .count = 1}));
    auto* screen = AppManager::I().OpenUI<TabbedScreen>("01_Contents/UI/Inventory/RES/Bundle/InventoryPopup");
    // The jump to the second hero follows the opening without any wait, so the first hero's list,
    // where 1003 stands, gets no time to count as seen.
    screen->Shortcut(1001);
    Wait(0.4);
    Press("weapon_2001");
    // The mark stays while its list is open, even after another piece was tapped, and goes on
    // closing. Weapon 1003 stays new because its list was not visited.
    EXPECT_TRUE(Shows("weapon_2003", "obj_new"));
    Press("btn_back");
    EXPECT_FALSE(NewMarks::IsNew(gear, 2003));
    EXPECT_TRUE(NewMarks::IsNew(gear, 1003));

    OpenAt();
    // Switching to another hero's tab closes the first hero's list just as leaving the screen
    // does.
    Press("tab_dorvik");
    EXPECT_FALSE(NewMarks::IsNew(gear, 1003));
}

TEST_F(Inventory, ShortcutsThatLeadNowhereLeaveTheFirstTabOpen) {
    // 1004 and 2004 name a known list but a fifth hero, while 7 and 3000 match no place at all.
    // Moving to tab_cherish before closing keeps the next round from passing merely because the
    // weapons were open last.
    for (int shortcut : {7, 1004, 2004, 3000}) {
        OpenAt(shortcut);
        EXPECT_TRUE(CanTouch("weapon_1001")) << shortcut;
        Press("tab_cherish");
        Press("btn_back");
    }
}

TEST_F(Inventory, WeaponsFit) {
    LookAt("Weapons-empty", [&]() -> Object& { return OpenAt(); });
    OwnEverything();
    Change([](Caller& caller) {
        // Hero and keepsake have to fit the view below: 2002 opens the keepsakes of the third
        // hero, whose pieces are numbered from 3000.
        HeldOrNew<PlayerEquipmentInfo>(caller.user, ePlayerType::pelmora)->cherish = 3114;
        HeldOrNew<EquipmentInfo>(caller.user, 3114)->enchant = 37;
    });
    LookAt("Keepsakes-rich", [&]() -> Object& { return OpenAt(2002); });
}

// ---- Ornaments ----

TEST_F(Inventory, ALockedTabSaysSoAndOpensWithItsContent) {
    ReachMainQuest(20);
    OpenAt(2);
    Press("tab_zirev");
    EXPECT_TRUE(Shows("tab_zirev", "obj_lock"));
    EXPECT_FALSE(CanTouch("zirev_1"));
    // The quest advances while the screen stays open, so the lock has to be judged anew at the
    // second press.
    ReachMainQuest(100);
    Press("tab_zirev");
    EXPECT_FALSE(Shows("tab_zirev", "obj_lock"));
    EXPECT_TRUE(CanTouch("zirev_1"));
}

TEST_F(Inventory, AHeldOrnamentIsTriedOneByOneUntilItsCopiesAreGone) {
    Give(eRewardMainType::zirev, 12, 3);
    OpenAt(2);
    Press("zirev_1");
    // Stepping back from the first ornament wraps round to the last, number 12, the one that was
    // given.
    Press("btn_previous");
    // Unlike weapons, ornaments send one call per copy while held: three copies, three calls, then
    // the message that nothing is left.
    Hold("btn_enchant", 0.9f);
    EXPECT_EQ(server.Count("api/v1/Item/EnchantZirev"), 3);
    EXPECT_EQ(FindHeld<ZirevInfo>(User(), 12)->count, 0);
    EXPECT_THAT(TextOf(), HasSubstr("강화 가능한 구루트 장식이 없습니다."));

    Hand::Back();
    Wait(0.4);
    EXPECT_TRUE(CanTouch("zirev_1"));
}

TEST_F(Inventory, AnOrnamentAtItsTopIsExchanged) {
    Give(eRewardMainType::zirev, 1, 1000);
    OpenAt(2);
    Press("zirev_1");
    EXPECT_EQ(TextOf("btn_enchant_all"), "1000회 강화");
    EXPECT_FALSE(CanTouch("btn_exchange"));
    Press("btn_enchant_all");
    EXPECT_EQ(TextOf("txt_lv"), "Lv.Max");
    // How many copies remain after the climb is not asserted, so the count is set to a known 7. At
    // five diamonds a copy that offers 35, and starting from 0 diamonds makes the balance equal
    // the gain.
    Change([](Caller& caller) { FindHeld<ZirevInfo>(caller.user, 1)->count = 7; });
    Set(eSubTypeResource::diamond, 0);
    EXPECT_EQ(TextOf("txt_exchange"), "+35");
    Press("btn_exchange");
    EXPECT_EQ(Have(eSubTypeResource::diamond), 35);
    EXPECT_EQ(Shown("btn_exchange"), nullptr);
}

TEST_F(Inventory, AHeroWithoutAKeepsakeIsOfferedTheBestThatThePlayerOwns) {
    // The better piece is given first, so taking the latest one would fail here. No cell is tapped
    // before equipping; the screen's own proposal is what gets worn.
    for (int tid : {1103, 1102}) Give(gear, tid);
    OpenAt(2000);
    Press("btn_equip");
    EXPECT_TRUE(Shows("cherish_1103", "obj_worn"));
}

// ---- Accessories ----

TEST_F(Inventory, TheButlerWearsOneAccessoryOfATypeInEachPreset) {
    // 1001 and 2001 are of the same type, 1002 is of another. With 1001 in the first slot, 2001 is
    // refused for the second and 1002 is accepted.
    for (int tid : {1001, 2001, 1002}) Give(eRewardMainType::ruzaz_equipment, tid);
    OpenAt(4);
    Press("btn_slot_0");
    Press("btn_equip");
    Press("btn_slot_1");
    Press("accessory_2001");
    Press("btn_equip");
    EXPECT_THAT(TextOf(), HasSubstr("같은 타입의"));
    Press("accessory_1002");
    Press("btn_equip");
    EXPECT_THAT(TextOf("pages"), testing::AllOf(HasSubstr("낡은 리본"), HasSubstr("낡은 안경")));

    Press("preset_1");
    EXPECT_THAT(TextOf("pages"), Not(HasSubstr("낡은")));
    // The second press hits the preset that is already active and must send nothing, which leaves
    // two calls: one to preset 1 and one back.
    Press("preset_0");
    Press("preset_0");
    EXPECT_EQ(server.Count("api/v1/Item/SetRuzazEquipmentPreset"), 2);
    // Opening a filled slot selects what it holds, so the button offers to take 1002 off. Slots
    // are numbered from 0 in the names but from 1 in the texts.
    Press("btn_slot_1");
    EXPECT_EQ(TextOf("btn_equip"), "해제");
    EXPECT_THAT(TextOf("accessory_1001"), HasSubstr("슬롯 1"));
    EXPECT_THAT(TextOf("accessory_1002"), HasSubstr("슬롯 2"));
    Photograph("Accessories-worn");
    Press("btn_equip");
    EXPECT_FALSE(Shows("accessory_1002", "obj_worn"));
}

TEST_F(Inventory, TheListOpensWhereTheWornAccessoryStands) {
    Give(eRewardMainType::ruzaz_equipment, 7003);
    // Worn through a direct call before the screen opens, so no tap has scrolled the list. The
    // filled slot must bring 7003 into reach, and the empty slot the start of the list.
    Network::SendEquipRuzazEquipment(7003, 1);
    OpenAt(4);
    Press("btn_slot_1");
    EXPECT_TRUE(CanTouch("accessory_7003"));
    Press("slot_0");
    EXPECT_TRUE(CanTouch("accessory_1001"));
}

TEST_F(Inventory, ARefusedPresetLeavesTheActiveOneLit) {
    OpenAt(4);
    Secretly([](Caller& caller) { RemoveHeld<RuzazEquipmentPreset>(caller.user, 3); });
    Press("preset_3");
    // The refusal leaves a message open, which has to be cleared before other buttons can be
    // examined and pressed.
    AppManager::I().ClearGlobalMsgs();
    Wait(0.4);
    EXPECT_TRUE(Shown("preset_0")->Get<Button>()->selected);
    EXPECT_FALSE(Shown("preset_3")->Get<Button>()->selected);
    Press("preset_2");
    EXPECT_TRUE(Shown("preset_2")->Get<Button>()->selected);
}

TEST_F(Inventory, AnEnchantedAccessoryAddsToItsTier) {
    auto row = TableMgr::Get<tc_ruzaz_equipment>(1001);
    // Copies for exactly one level, so the second press on enchant has to fail.
    Give(eRewardMainType::ruzaz_equipment, 1001, *row->EnchantCopies(0));
    Give(eRewardMainType::ruzaz_equipment, 1003);
    OpenAt(4);
    Press("btn_slot_0");
    Press("btn_enchant");
    Press("btn_enchant");
    EXPECT_THAT(TextOf(), HasSubstr("장신구가 부족합니다."));
    Press("btn_back");
    Press("btn_stats");
    // 1001 counts with its base and one added level, 1003 with its base alone. Using one row for
    // both relies on the two having the same base value. Nothing else is owned, so the tier's sum
    // and the total agree.
    auto sum = fmt::format("+{:g}%", 2 * row->HAVE_BASE_VALUE + row->HAVE_ADD_VALUE);
    EXPECT_THAT(TextOf("tiers"), testing::ContainsRegex("#F0EED7>2개<.*#9A9A91>0개<"));
    EXPECT_THAT(TextOf("tiers"), HasSubstr(sum));
    EXPECT_THAT(TextOf("total"), HasSubstr(sum));
}

// ---- Combining ----

const std::string butlerScreen = "01_Contents/UI/Player/RES/Bundle/RuzazCombinePopup";
const std::string accessoryScreen = "01_Contents/UI/Inventory/RES/Bundle/RuzazEquipmentCombinePopup";

TEST_F(Inventory, ASetIsLaidOutOfUnlockedCopiesOfOneTier) {
    for (auto [tid, copies] : {std::pair(1001, 3), {1002, 5}, {1003, 1}, {2001, 4}})
        Give(eRewardMainType::ruzaz_equipment, tid, copies);
    Open(accessoryScreen);
    Press("accessory_1003");
    // Locking a copy that is already laid out takes it back, hence 0/1 afterwards.
    Press("accessory_1003/btn_lock");
    Press("accessory_1003");
    EXPECT_THAT(TextOf(), HasSubstr("잠겨있어"));
    EXPECT_EQ(TextOf("accessory_1003"), "0/1");

    // Three copies are owned, so the fourth press adds nothing, and 2001 is of another tier and is
    // not taken. With one copy taken back, 1002 can fill two places of the set of four: its third
    // press finds no room.
    for (int i = 0; i < 4; ++i) Press("accessory_1001");
    Press("accessory_2001");
    Press("btn_combine");
    EXPECT_THAT(TextOf(), HasSubstr("합성 재료가 부족합니다."));
    Press("material_0");
    for (int i = 0; i < 3; ++i) Press("accessory_1002");
    EXPECT_EQ(TextOf("accessory_1001") + " " + TextOf("accessory_1002"), "2/3 2/5");

    Press("btn_combine");
    EXPECT_EQ(server.Count("api/v1/Item/CombineRuzazEquipment"), 1);
    Press("btn_ok");
    // The result may itself be a 1001, so the number owned is left open.
    EXPECT_THAT(TextOf("accessory_1001"), testing::StartsWith("0/"));
}

TEST_F(Inventory, ACombinationWhoseReplyWasLostLeavesNothingLaidOut) {
    Give(eRewardMainType::ruzaz_equipment, 1001, 4);
    Open(accessoryScreen);
    for (int i = 0; i < 4; ++i) Press("accessory_1001");
    EXPECT_EQ(TextOf("accessory_1001"), "4/4");
    server.Spoil(CombineRuzazEquipmentReq::path, [](auto& reply) { reply.hangUp = true; });
    Press("btn_combine");
    Wait(2);
    // The four copies are spent, though the result may be a 1001 again. Either way no more may be
    // laid out than is owned.
    EXPECT_THAT(TextOf("accessory_1001"), testing::AnyOf("0/0", "1/1"));
}

TEST_F(Inventory, TheChancesFollowTheMaterials) {
    // Fixed rows keep the figures independent of the game's own table. A PROB of 250 stands for
    // 2.5%, which leaves 97.5% for the other outcome.
    TableMgr::Put<tc_ruzaz_combine>({{{.TIER = 2, .PROB = 250}}, {{.TIER = 6, .PROB = 500}}});
    for (int tid : {3, 11}) Give(eRewardMainType::ruzaz, tid);
    Open(butlerScreen);
    Press("butler_3");
    EXPECT_THAT(TextOf("txt_rand1"), testing::EndsWith(">97.5%"));
    EXPECT_THAT(TextOf("txt_rand2"), testing::EndsWith(">2.5%"));
    Press("btn_reset");
    Press("butler_11");
    EXPECT_THAT(TextOf("txt_rand1"), testing::EndsWith(">100%"));
    EXPECT_EQ(Shown("txt_rand2"), nullptr);
}

TEST_F(Inventory, WholeTiersAreCombinedWhenTheirUnlockedCopiesMakeASet) {
    Give(eRewardMainType::ruzaz, 3, 3);
    Give(eRewardMainType::ruzaz, 4, 5);
    Open(butlerScreen);
    // With butler_4 locked, three unlocked copies remain in the tier, one short of a set.
    Press("butler_4/btn_lock");
    Press("btn_combine_all");
    Press("tier_2");
    Press("btn_confirm");
    EXPECT_THAT(TextOf(), HasSubstr("합성 가능한 집사가 없습니다."));
    Hand::Back();
    Wait(0.4);

    Press("butler_4/btn_lock");
    Press("butler_3");
    Press("btn_combine_once");
    // The tick from the earlier dialog is still there, so this press removes it and the
    // confirmation finds no tier. The next press sets it again.
    Press("tier_2");
    Press("btn_confirm");
    EXPECT_THAT(TextOf(), HasSubstr("합성할 등급을 선택해 주세요."));
    Press("tier_2");
    Press("btn_confirm");
    EXPECT_EQ(server.Count("api/v1/Item/CombineOnceRuzaz"), 1);
    EXPECT_EQ(server.Count("api/v1/Item/CombineAllRuzaz"), 0);
    EXPECT_THAT(TextOf("tallies"), HasSubstr("성공"));
    EXPECT_THAT(TextOf("butler_3"), testing::StartsWith("0/"));
}

// ---- Looks ----

TEST_F(Inventory, OrnamentsAndAccessoriesFit) {
    // The inventory's tab, and the way on from there.
    auto lookAt = [&](const std::string& name, int tab, std::vector<std::string> way) {
        LookAt(name, [&]() -> Object& {
            Object& inventory = OpenAt(tab);
            for (auto& step : way) Press(step);
            // Looks at the object two levels up, since the steps may have opened screens that are
            // not part of the inventory itself.
            return *inventory.Parent()->Parent();
        });
    };
    lookAt("Ornaments-empty", 2, {});
    lookAt("Ornament-empty", 2, {"zirev_9"});
    lookAt("Accessories-empty", 4, {});
    OwnEverything();
    lookAt("Ornaments-rich", 2, {});
    lookAt("Ornament-rich", 2, {"zirev_12"});
    Change([](Caller& caller) {
        *FindHeld<ZirevInfo>(caller.user, 12) = {12, TableMgr::Get<tc_zirev>(12)->MAX_LEVEL, 4321};
    });
    lookAt("Ornament-top", 2, {"zirev_12"});
    lookAt("Accessory-rich", 4, {"btn_slot_0", "accessory_3002", "btn_enchant"});
    // Acts on the accessory screen that the previous look left open, so that the next picture
    // shows something worn.
    Press("btn_equip");
    lookAt("Accessories-rich", 4, {});
    lookAt("AccessoryStats-rich", 4, {"btn_stats"});
    lookAt("Combine-rich", 4,
           {"btn_slot_0", "btn_combine", "accessory_1003/btn_lock", "accessory_2001", "accessory_2002"});
    lookAt("CombineTiers-rich", 4, {"btn_slot_0", "btn_combine", "btn_combine_all", "tier_1"});
}

TEST_F(Inventory, TheResultsOfCombiningFit) {
    LookAt("Combined-one", [&]() -> Object& {
        // Given anew at each opening, because combining uses the four copies up.
        Give(eRewardMainType::ruzaz, 5, 4);
        Object& screen = Open(butlerScreen);
        for (auto* step : {"butler_5", "butler_5", "butler_5", "butler_5", "btn_combine"}) Press(step);
        return *screen.Parent()->Parent();
    });
    // Ticks outlast the dialog. Pressing the tiers again at a repeated opening would clear them,
    // so they are pressed the first time only.
    bool ticks = true;
    LookAt("Combined-many", [&]() -> Object& {
        Give(eRewardMainType::ruzaz_equipment, 1001, 200'000);
        Object& screen = Open(accessoryScreen);
        Press("btn_combine_all");
        for (int tier = 1; ticks && tier <= 7; ++tier) Press(fmt::format("tier_{}", tier));
        ticks = false;
        Press("btn_confirm");
        EXPECT_TRUE(CanTouch("btn_ok"));
        return *screen.Parent()->Parent();
    });
}
