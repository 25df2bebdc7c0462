// The red dots of the shop, the passes, the roulette and the events: a player without money can put out every one.
#include "game/core/app/AppManager.h"
#include "game/ui/progress/PipmarkManager.h"
#include "tests/shop/ShopFixture.h"

using namespace std::chrono_literals;
using enum eSubTypeResource;

namespace {

// Compares two sources of dots: Lit asks the manager for its states, and ShowsOwnDot looks for a
// dot on the open screen. A screen can be clear while the manager is not, so the test checks both.
class ShopDots : public ShopFixture {
protected:
    void Enter(const std::string& screen) {
        // Other screens are closed first, so that a dot found afterwards belongs to the new one.
        AppManager::I().CloseAllUI();
        Open("01_Contents/UI/" + screen);
        Wait(0.4);
    }
    // Presses, waits for the show, and closes the reward or the message that follows.
    void Take(const std::string& name, double seconds = 0) {
        Press(name);
        Wait(seconds);
        AppManager::I().ClearGlobalMsgs();
        // Closes the reward popup by its path instead of closing the topmost screen, so the screen
        // under test stays open even if no reward has appeared.
        AppManager::I().CloseUI("01_Contents/UI/Reward/RES/Bundle/RewardResultPopup");
        Wait(0.4);
    }
    // Returns names instead of a count, so that a failed check tells which dots are still lit.
    static std::vector<std::string> Lit() {
        using enum ePipmarkType;
        std::vector<std::string> lit;
        for (auto dot : {active_free_package, monthly_package, ad_shop, shop_stage_lock_package, season_pass, roulette,
                         fixed_time_event_marble, fixed_time_event_summon, fixed_time_event_zedada,
                         fixed_time_event_treasure, fixedtimeevent}) {
            if (PipmarkManager::I().GetPipmarkState(dot)) lit.emplace_back(NameOf(dot));
        }
        return lit;
    }
    // The dots that cards and buttons of the open screen switch by themselves.
    bool ShowsOwnDot() { return Shown("obj_pipmark") != nullptr; }
};

}  // namespace

TEST_F(ShopDots, EveryDotCanBePutOutByTaps) {
    // The content is allowed to change, but an empty handler receives the call, so the test stays
    // on its screens.
    GlobalEvent::IsPossibleChangeContent.Add(mScope, [] { return true; });
    GlobalEvent::ChangeContent.Add(mScope, [](auto&&...) {});
    ClearStage(12);
    // One unit of each coin is enough to light the dot that depends on it, and a single use spends
    // it again.
    Change([](Caller& caller) {
        for (auto coin : {ad_ticket, fixed_time_event_resource_travel_1, fixed_time_event_resource_summon_1,
                          fixed_time_event_zedada_coin})
            caller.SetResource(coin, 1);
    });
    Wave();
    // All eleven dots that Lit asks for must be lit at the start. Otherwise the empty list at the
    // end could pass for a dot that never came on, so the test stops here.
    ASSERT_THAT(Lit(), testing::SizeIs(11));

    Enter("Shop/RES/Bundle/ShopPopup");
    Press("tab_weekly");
    Press("goods_101/btn_buy");
    Take("btn_confirm");
    for (std::string gift : {"weekly_free", "monthly_free", "growth_1", "growth_2"}) Take(gift + "/btn_buy");
    EXPECT_FALSE(ShowsOwnDot());
    Press("tab_daily");
    // The advertisement gift can be taken three times, and its dot stays until the last.
    for (std::string gift : {"free_daily", "ad_daily", "ad_daily", "ad_daily"}) Take(gift + "/btn_buy");
    EXPECT_FALSE(ShowsOwnDot());
    Press("tab_stage");
    Take("stage_1/btn_buy");
    EXPECT_FALSE(ShowsOwnDot());

    Enter("Shop/RES/Bundle/AdBuffPopup");
    for (std::string buff : {"buff_1", "buff_2", "buff_3"}) Take(buff + "/btn_ad");
    EXPECT_FALSE(ShowsOwnDot());

    Enter("SeasonPass/RES/Bundle/SeasonPassPopup");
    Take("btn_rewardall");
    EXPECT_FALSE(ShowsOwnDot());

    Enter("Roulette/RES/Bundle/RoulettePopup");
    // The prize appears only after the marker has stopped and the wheel cannot be closed before
    // that, hence the long wait.
    Take("btn_spin", 7);
    EXPECT_FALSE(ShowsOwnDot());

    Enter("FixedTimeEvent/RES/Bundle/FixedTimeEventPopup");
    Take("mBtnRollDice", 8);
    Press("tab_summon");
    Press("btn_draw");
    Take("btn_confirm", 3);
    Press("tab_treasure");
    Press("tab_quests");
    Take("btn_rewardall");
    Press("tab_card");
    Press("btn_start");

    // The manager's states are read after one more refresh, when every screen has been visited.
    Wave();
    EXPECT_THAT(Lit(), testing::IsEmpty());
}
