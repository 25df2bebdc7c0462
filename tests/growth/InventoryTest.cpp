#include "engine/ui/Button.h"
#include "engine/ui/Hand.h"
#include "game/core/app/AppManager.h"
#include "game/core/tables/TableMgr.h"
#include "game/tables/GearTables.h"
#include "game/ui/growth/LevelUpButton.h"
#include "game/ui/growth/TabbedScreen.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/NewMarks.h"
#include "tests/support/GrowthScreenFixture.h"

using testing::HasSubstr;
using testing::Not;

namespace {

constexpr auto stone = eSubTypeResource::equipment_stone;
constexpr auto gear = eRewardMainType::equipment;
const std::string enchantCall = "api/v1/Item/EnchantEquipment";

class Inventory : public GrowthScreenFixture {
protected:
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
    EquipmentInfo Gear(int tid) { return *HeldOrNew<EquipmentInfo>(User(), tid); }
    static LevelPrice PriceOf(int tid) { return TableMgr::Get<tc_equipment>(tid)->Price(); }
    bool Shows(const std::string& cell, const std::string& mark) { return Shown(cell)->Find(mark)->IsActive(); }
};

}  // namespace

// ---- Weapons and keepsakes ----

TEST_F(Inventory, APieceIsEquippedEnchantedAndCombined) {
    for (auto [shortcut, cell, tid] : {std::tuple(1001, "weapon_2002", 2002), {2003, "cherish_4102", 4102}}) {
        SCOPED_TRACE(cell);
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

        Press("btn_combine");
        EXPECT_EQ(TextOf(cell), "+1 1/5");
        EXPECT_EQ(Gear(tid + 1).count, 2);
        Press("btn_combine_all");
        EXPECT_THAT(TextOf(), HasSubstr("합성 가능한"));
        Press("btn_back");
    }
    EXPECT_EQ(server.Count("api/v1/Item/EquipEquipment"), 2);
    EXPECT_EQ(server.Count("api/v1/Item/CombineEquipmentAll"), 0);
}

TEST_F(Inventory, WhatIsNotOwnedOrTooDearIsNotAskedFor) {
    Give(gear, 1002);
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
    Set(stone, PriceOf(1001).Cost(0, 13) - 1);
    OpenAt();
    Scope finger;
    finger.Run([]() -> Task<> { co_await Hand::Hold("btn_enchant", 2); }());
    Wait(0.5);
    EXPECT_NE(TextOf("text_enchant"), "Lv.0");
    EXPECT_EQ(server.Count(enchantCall), 0);
    Photograph("Inventory-held");
    Wait(2);
    Settle();
    EXPECT_EQ(Gear(1001).enchant, 12);
    EXPECT_EQ(server.Count(enchantCall), 1);

    Set(stone, 1'000'000'000);
    Hold("btn_enchant", 5);
    EXPECT_EQ(Gear(1001).enchant, PriceOf(1001).Top());
    EXPECT_EQ(TextOf("text_enchant"), "Lv.Max");
    EXPECT_EQ(server.Count(enchantCall), 2);
}

TEST_F(Inventory, ARefusedHoldLeavesNoPreviewBehind) {
    Give(gear, 1001);
    Set(stone, 900);
    OpenAt();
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
    screen->Shortcut(1001);
    Wait(0.4);
    Press("weapon_2001");
    EXPECT_TRUE(Shows("weapon_2003", "obj_new"));
    Press("btn_back");
    EXPECT_FALSE(NewMarks::IsNew(gear, 2003));
    EXPECT_TRUE(NewMarks::IsNew(gear, 1003));

    OpenAt();
    Press("tab_dorvik");
    EXPECT_FALSE(NewMarks::IsNew(gear, 1003));
}

TEST_F(Inventory, ShortcutsThatLeadNowhereLeaveTheFirstTabOpen) {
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
        HeldOrNew<PlayerEquipmentInfo>(caller.user, ePlayerType::pelmora)->cherish = 3114;
        HeldOrNew<EquipmentInfo>(caller.user, 3114)->enchant = 37;
    });
    LookAt("Keepsakes-rich", [&]() -> Object& { return OpenAt(2002); });
}
