// An impatient finger: two taps on a button of the lobby, the menu or a screen's tabs must do what one does.
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Input.h"
#include "engine/ui/Toggle.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/UIManager.h"
#include "game/ui/hud/LobbyManager.h"
#include "game/ui/hud/SleepMod.h"
#include "game/ui/widgets/LobbyButton.h"
#include "game/userdata/Held.h"
#include "game/util/Const.h"
#include "server/Caller.h"
#include "tests/support/ModeFixture.h"

namespace {

struct DoubleTapTest : ModeFixture {
    // Left empty because one test needs several fresh starts, which GetReady makes.
    void SetUp() override {}
    // Begins anew with a player to whom everything is open and who can pay for it.
    void GetReady() {
        // The previous run has to end before its data is deleted, and the data has to go before
        // the setup, or purchases of one run would alter the outcomes of the next.
        End();
        std::filesystem::remove_all(mRoot / "data");
        ModeFixture::SetUp();
        // A fatal failure leaves just the function it occurs in, so it is asked for here and again
        // in TouchAll.
        if (HasFatalFailure()) return;
        OnServer([](Caller& caller) {
            FindHeld<QuestInfo>(caller.user, Const::MAIN_QUEST_GROUP_ID)->step = 1000;
            caller.user.pvpInfo.open_step = 2;
            for (int type = 1; type < 60; ++type) caller.SetResource(eSubTypeResource(type), 1'000'000'000);
        });
        Start();
        GetIn();
        OpenField();
        Close();
    }
    // Goes back to the lobby, and reads what opens by itself there.
    void Close() {
        // Closing one thing can bring up another, such as an offer, so this repeats until a pass
        // ends with nothing open.
        do {
            AppManager::I().LeaveAllUI();
            AppManager::I().CloseUI(SleepMod::path);
            AppManager::I().ClearGlobalMsgs();
            for (auto* offer : Hand::Shown("TimePackageViewPopup")) offer->Call("CloseUI");
            // The same call opens and closes the menu, so it is made only while the menu is open.
            if (IsMenuOpen()) World::I().Find<LobbyManager>()->Host().Call("OnClickMenu");
            Wait(0.7);
        } while (AppManager::I().GetActiveUICount() > 0);
    }

    static bool IsMenuOpen() { return !Hand::Shown("btn_setting").empty(); }

    // Without values this is a single tap; the gap is the time in seconds from one release to the
    // next press.
    struct Finger {
        int taps = 1;
        double gap = 0;
    };
    // All taps hit the same point, so a second one lands on whatever the first has put there. The
    // frame between press and release lets the press be noticed.
    void Tap(Vec2 at, Finger finger) {
        for (int tap = 0; tap < finger.taps; ++tap) {
            if (tap > 0) Wait(finger.gap);
            Input::I().Press(0, at);
            Frame();
            Input::I().Release(0, at);
        }
        Wait(1);
    }
    // Taken from the server, so that a doubled purchase shows even if the client's display hides
    // it.
    std::map<eSubTypeResource, BigInteger> Owned() {
        std::map<eSubTypeResource, BigInteger> owned;
        OnServer([&](Caller& caller) {
            for (auto& entry : caller.user.resourceInfos) owned[entry->sub_type] = entry->GetValue();
        });
        return owned;
    }
    // What is open, with the chosen tabs.
    static std::string Shown() {
        std::string state = IsMenuOpen() ? "the menu " : "";
        for (auto* canvas : Canvas::Shown()) {
            for (auto* screen : canvas->Host().GetAllBelow<UIBase>()) state += screen->Host().name + " ";
            for (auto* toggle : canvas->Host().GetAllBelow<Toggle>()) {
                if (toggle->on) state += "[" + toggle->Host().name + " " + toggle->argument + "] ";
            }
        }
        return state;
    }
    // Sums up a touch as text: what is open, which tabs are on, and what was gained or paid. A
    // price of 100 in resource 3 adds "-100 of 3".
    std::string Touch(Object& element, Finger finger) {
        auto at = element.GetAbove<Canvas>()->TouchablePoint(element);
        if (!at) return "out of reach";
        auto before = Owned();
        Tap(*at, finger);
        std::string outcome = Shown();
        for (auto& [type, amount] : Owned()) {
            if (amount != before[type])
                outcome += fmt::format("{} of {} ", (amount - before[type]).ToString(), int(type));
        }
        return outcome;
    }
    // Touches all buttons of the lobby and the menu, and the tabs of the screens behind them.
    std::map<std::string, std::string> TouchAll(Finger finger) {
        std::map<std::string, std::string> outcomes;
        GetReady();
        if (HasFatalFailure()) return {};
        Object& lobby = World::I().Find<LobbyManager>()->Host();
        // The order counts: the first touch finds the menu closed, the second finds it open.
        for (auto* what : {"opening the menu", "closing the menu"})
            outcomes[what] = Touch(*Hand::Shown("btn_menu").front(), finger);
        for (auto* button : lobby.GetAllBelow<Button>(true)) {
            Close();
            std::string name = button->Host().name;
            // A button in a hidden grid belongs to the closed menu, which has to be opened before
            // it can be reached.
            if (button->Host().GetAbove<Grid>() && !button->Host().GetAbove<Grid>()->IsActive())
                lobby.Call("OnClickMenu");
            Frame();
            outcomes[name] = Touch(button->Host(), finger);
            // Brings the lobby back, as the buttons still to come would otherwise stay hidden.
            if (name == "btn_hide_ui") lobby.Call("OnClickHideUI");
            UIBase* screen = AppManager::I().mUIManager()->GetLastOpenedUI();
            if (!screen) continue;
            auto toggles = screen->Host().GetAllBelow<Toggle>();
            // Touching a tab can destroy other toggles, so the list is copied into references that
            // can be tested before use.
            for (auto& toggle : std::vector<Ref<Toggle>>(toggles.begin(), toggles.end())) {
                if (!toggle || !toggle->IsActive()) continue;
                std::string tab = fmt::format("{}/{} {}", name, toggle->Host().name, toggle->argument);
                // Leaves out lone switches, which a second tap would rightly turn back.
                if (toggle->Host().GetAbove<ToggleGroup>() || toggle->Host().name.starts_with("tab_"))
                    outcomes[tab] = Touch(toggle->Host(), finger);
            }
        }
        return outcomes;
    }
};

TEST_F(DoubleTapTest, DoesWhatOneTapDoes) {
    auto expected = TouchAll({});
    // Keeps a run that failed early, and so returned few outcomes or none, from passing with
    // nothing compared.
    ASSERT_GT(expected.size(), 100u);
    for (double gap : {0.05, 0.15, 0.3}) {
        auto outcomes = TouchAll({2, gap});
        for (auto& [name, outcome] : expected) EXPECT_EQ(outcomes[name], outcome) << name << ", " << gap;
    }
}

}  // namespace
