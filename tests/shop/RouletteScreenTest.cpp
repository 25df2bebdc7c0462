/*
 * Checks the roulette popup from the request to the prize: the marker's run, the wait between
 * spins and the texts. Spin sends the request directly and settles the reply, without going
 * through the button. The server decides the field, and the screen only has to run there before
 * the prize is shown.
 */
#include "engine/ui/Hand.h"
#include "game/core/app/AppManager.h"
#include "game/net/RewardCalls.h"
#include "game/tables/ActivityTables.h"
#include "tests/shop/ShopFixture.h"

using testing::HasSubstr;
using namespace std::chrono_literals;

namespace {

class RouletteScreen : public ShopFixture {
protected:
    Object& OpenWheel() { return Open("01_Contents/UI/Roulette/RES/Bundle/RoulettePopup"); }
    // What a watched advertisement sends.
    void Spin() {
        Network::SendRoulette(false);
        Settle();
    }
};

}  // namespace

TEST_F(RouletteScreen, TheMarkerRunsWholeTurnsToTheServersFieldBeforeThePrizeShows) {
    std::vector<tc_roulette> fields;
    // Only field 2 has a fifth value other than zero, so the draw is certain. Values of 100 + i
    // make the field under the marker readable from its text.
    for (int i = 0; i < 10; ++i) fields.push_back({i, 1, int(eSubTypeResource::diamond), 100 + i, i == 2, "상"});
    TableMgr::Put<tc_roulette>(fields);
    Change([](Caller& caller) { caller.user.roulette_index = 7; });
    Object& screen = OpenWheel();
    std::string under = TextOf("txt_desc");
    EXPECT_EQ(under, "상 107");

    Spin();
    int moves = 0;
    for (int frame = 0; frame < 600 && !Shown("RewardResultPopup"); ++frame) {
        // Every 20 frames a refresh, the back key and a close call try to disturb the run. None
        // may close the screen or change where the marker stops.
        if (frame % 20 == 0) {
            UserState::MarkChanged();
            Hand::Back();
            screen.Call("CloseUI");
        }
        Steps(1);
        // Counts the frames in which the text under the marker changes, while exchange stores the
        // new text for the next round.
        moves += std::exchange(under, TextOf("txt_desc")) != TextOf("txt_desc");
    }
    // From field 7 to field 2 of ten is 5 moves forward, plus three or four whole turns: 35 or 45.
    EXPECT_THAT(moves, testing::AnyOf(35, 45));
    EXPECT_EQ(under, "상 102");
    EXPECT_TRUE(screen.IsActive());
    EXPECT_THAT(TextOf("RewardResultPopup"), HasSubstr("102"));
    AppManager::I().CloseAllUI();
    EXPECT_FALSE(screen.IsActive());
}

TEST_F(RouletteScreen, APrizeIsAlsoShownIfTheWheelHasBeenClosedBeforeTheReply) {
    OpenWheel();
    Network::SendRoulette(false);
    // The popup goes away while the request is still under way, so the prize cannot depend on the
    // wheel being there.
    AppManager::I().CloseAllUI();
    Settle();
    EXPECT_TRUE(Shown("RewardResultPopup"));
}

TEST_F(RouletteScreen, TheWaitGoesByTheServersClockAndRefusesASpin) {
    Change([](Caller& caller) { caller.user.roulette_time = caller.realm.Now() + 125; });
    OpenWheel();
    // 125 seconds are 02:05; the open last digit allows for the seconds spent opening the screen.
    EXPECT_THAT(TextOf("text_wait"), testing::StartsWith("02:0"));
    Press("btn_spin");
    EXPECT_THAT(TextOf(), HasSubstr("잠시 후에 다시 돌릴 수 있습니다."));
    EXPECT_FALSE(Shown("obj_pipmark"));
    Pass(125s);
    EXPECT_FALSE(Shown("obj_wait"));
    EXPECT_TRUE(Shown("obj_pipmark"));
}

TEST_F(RouletteScreen, ItsTextsFit) {
    LookAt("roulette", [&]() -> Object& { return OpenWheel(); });
    Spin();
    // One second in, the marker is still running, which is the state to be photographed.
    Wait(1);
    Photograph("roulette-spinning");
    LookAt("roulette-waiting", [&]() -> Object& { return OpenWheel(); });
    Change([](Caller& caller) { HeldOrNew<AdInfo>(caller.user, eAdRewardType::roulette)->count = 5; });
    LookAt("roulette-done", [&]() -> Object& { return OpenWheel(); });
    EXPECT_TRUE(Shown("obj_done"));
}
