// The screens of all five kinds of preset in the whole game: what the player changes goes into the preset that is lit,
// also in a content mode, behind slow replies and after lost ones.
#include "engine/ui/Button.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/Session.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/CollectionCalls.h"
#include "game/records/calls/HeroCalls.h"
#include "game/records/calls/QuestCalls.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/util/Const.h"
#include "server/Caller.h"
#include "tests/support/ModeFixture.h"
#include "tests/support/SignedInFixture.h"

namespace {

using enum ePresetType;

constexpr auto modeFought = eContentType::RazizBankStage;
const std::string inventory = "01_Contents/UI/Inventory/RES/Bundle/InventoryPopup";

template <class Preset>
std::string ContentOf(const UserInfo& user, int preset) {
    // Text makes presets of five different types comparable in the same way. The preset must
    // exist, as the result of the search is dereferenced.
    return ToJson(*FindHeld<Preset>(user, preset));
}

struct Kind {
    ePresetType type;
    std::string screen;
    // Handed to the screen's Shortcut.
    int tab;
    // Makes another preset the active one.
    std::string choice;
    // Tapped one after another, these change the lit preset.
    std::vector<std::string> steps;
    // Reads a preset from the user given to it, which lets one test body serve all kinds.
    std::string (*content)(const UserInfo& user, int preset);
};

// The first step of a row has a second use: its element being visible is the sign that the screen
// accepts changes. It must therefore be in view as soon as the screen is open, which is why the
// hero's row ends by going back.
const Kind kinds[] = {
    {title,
     "01_Contents/UI/Growth/RES/Bundle/GrowthPopup",
     3,
     SetTitlePresetReq::path,
     {"btn_roll"},
     ContentOf<TitlePreset>},
    {ruzaz_equipment,
     inventory,
     4,
     SetRuzazEquipmentPresetReq::path,
     {"btn_slot_0", "accessory_1001", "btn_equip"},
     ContentOf<RuzazEquipmentPreset>},
    {artifact,
     inventory,
     3,
     SetArtifactPresetReq::path,
     {"artifact_101", "btn_equip"},
     ContentOf<EquipArtifactPresetInfo>},
    {puzzle,
     inventory,
     5,
     SetPuzzlePresetReq::path,
     {"puzzle_2", "slot_0", "btn_equip"},
     ContentOf<EquipPuzzlePiecePresetInfo>},
    {player,
     "01_Contents/UI/Player/RES/Bundle/PlayerPopup",
     0,
     SetPlayerEquipPresetReq::path,
     {"hero_1001", "btn_equip", "btn_back"},
     ContentOf<PlayerEquipPreset>},
};

class PresetScreensTest : public ModeFixture {
protected:
    // The player owns something to put into every preset. All presets with the number 0 are active, and content modes
    // fight with those with the number 1.
    void SetUp() override {
        // The server has to exist before its user can be changed, and the changes come before the
        // client signs in, so that it starts out with them.
        ModeFixture::SetUp();
        OnServer([](Caller& caller) {
            HeldOrNew<QuestInfo>(caller.user, Const::MAIN_QUEST_GROUP_ID)->step = 241;
            caller.SetResource(eSubTypeResource::title_stone, 1'000'000);
            caller.Grant(RewardInfo{int(eRewardMainType::player), 1001, 1});
            caller.Grant(RewardInfo{int(eRewardMainType::ruzaz_equipment), 1001, 1});
            caller.Grant(RewardInfo{int(eRewardMainType::artifact), 101, 1});
            caller.Grant(RewardInfo{int(eRewardMainType::puzzle_piece), 201, 1});
            for (auto& stone : caller.user.artifactInfos) stone->open = true;
            for (int tid : {1, 2, 3}) HeldOrNew<TitleInfo>(caller.user, tid);
            for (auto& info : FindHeld<MainPreset>(caller.user, 0)->infos) info->index = 1;
        });
        Start();
        GetIn();
        OpenField();
    }

    void OpenScreen(const Kind& kind) {
        // Closing everything first makes the screen open anew, even if it was already showing. A
        // failed assertion below leaves this helper but not the test that called it.
        AppManager::I().CloseAllUI();
        auto* screen = AppManager::I().OpenUI(kind.screen);
        ASSERT_TRUE(screen);
        screen->Call("Shortcut", std::to_string(kind.tab));
    }
    // The number of the preset whose button is lit, or -1.
    static int Lit() {
        for (int preset = 0; preset < 5; ++preset) {
            auto buttons = Hand::Shown(fmt::format("preset_{}", preset));
            if (!buttons.empty() && buttons.front()->Get<Button>()->selected) return preset;
        }
        return -1;
    }
    // Reads the presets on the server, after running frames until no request is pending. It must
    // not be called while a reply is held back, since the loop would then have no end.
    std::vector<std::string> Contents(const Kind& kind) {
        while (mEngine->http->Pending()) Frame();
        std::vector<std::string> contents;
        OnServer([&](Caller& caller) {
            for (int preset = 0; preset < 5; ++preset) contents.push_back(kind.content(caller.user, preset));
        });
        return contents;
    }
    // Changes something in the open screen. Of all presets, only the one that is lit may then be another.
    void ExpectChangeOf(const Kind& kind, int lit) {
        EXPECT_EQ(Lit(), lit);
        auto before = Contents(kind);
        for (auto& step : kind.steps) ASSERT_TRUE(Tap(step)) << step;
        Wait(0.5);
        auto after = Contents(kind);
        // Checks both directions: with 2 lit, preset 2 must differ from before, and 0, 1, 3 and 4
        // must be the same.
        for (int preset = 0; preset < 5; ++preset)
            EXPECT_EQ(before[size_t(preset)] != after[size_t(preset)], preset == lit) << preset;
        // Client and server must also agree afterwards, apart from the running quest counters.
        EXPECT_EQ(DifferencesFrom(server, UserDataManager::I().user_id, {"userQuestInfo.questInfos.currentValue"}), "");
    }
    // Whether the screen lets the player change the preset. No reply is waited for.
    bool IsOpenToChanges(const Kind& kind) {
        // Ten steps of a sixtieth of a second give the screen time to redraw without waiting for
        // the network.
        for (int i = 0; i < 10; ++i) mEngine->Step(1 / 60.);
        return Sees(kind.steps.front());
    }
};

TEST_F(PresetScreensTest, InAModeTheyShowAndChangeThePresetsOfTheBasicStage) {
    ASSERT_TRUE(Enter(modeFought));
    Protect();
    // Kept to compare later: a restarted fight would have another controller.
    auto* run = Scene().CurStageCtrl();
    for (auto& kind : kinds) {
        SCOPED_TRACE(NameOf(kind.type));
        auto before = Contents(kind);
        OpenScreen(kind);
        Wait(0.5);
        AppManager::I().CloseAllUI();
        Wait(0.5);
        EXPECT_EQ(Contents(kind), before) << "only looking changes nothing";
        OpenScreen(kind);
        Wait(0.5);
        ExpectChangeOf(kind, 0);
    }
    OpenScreen(*std::ranges::find(kinds, puzzle, &Kind::type));
    ASSERT_TRUE(Tap("btn_stats"));
    ASSERT_TRUE(Shows("StickerStatPopup"));
    EXPECT_FALSE(IsShown("StickerStatPopup/obj_empty")) << "the list is that of the lit preset too";
    AppManager::I().CloseAllUI();
    EXPECT_EQ(Scene().CurStageCtrl(), run) << "the fight goes on";
    // The hero put into preset 0 must not join the running mode, which fights with preset 1 and
    // its 1000. Back in the basic stage, preset 0 fights and 1001 appears.
    EXPECT_EQ(MyTeam().Party().zoffle, 1000);
    Scene().ReturnToBasicStage();
    ASSERT_TRUE(ComesBack());
    EXPECT_EQ(MyTeam().Party().zoffle, 1001);
}

TEST_F(PresetScreensTest, NothingCanBeChangedUntilTheServerHasAnsweredAChoice) {
    std::atomic<bool> isHeld;
    Protect();
    for (auto& kind : kinds) {
        SCOPED_TRACE(NameOf(kind.type));
        ASSERT_TRUE(Enter(modeFought));
        auto* run = Scene().CurStageCtrl();
        OpenScreen(kind);
        ASSERT_TRUE(Until(kind.steps.front()));
        // Set before the click, so that the server is sure to hold the reply back.
        isHeld = true;
        server.Spoil(kind.choice, [&](auto&) { isHeld.wait(true); });
        Hand::Shown("preset_2").front()->Get<Button>()->Click();
        EXPECT_FALSE(IsOpenToChanges(kind));
        OpenScreen(kind);
        EXPECT_FALSE(IsOpenToChanges(kind)) << "nor in a screen that was opened since";
        // The value has to change before the wake-up, because a waiter that still finds true goes
        // on waiting.
        isHeld = false;
        isHeld.notify_all();
        ASSERT_TRUE(Until(kind.steps.front()));
        ExpectChangeOf(kind, 2);
        EXPECT_EQ(Scene().CurStageCtrl(), run) << "the fight goes on";
    }
}

TEST_F(PresetScreensTest, TheEditorsArrowLeadsToTheActivePartyWhateverWasChosenThereJustBefore) {
    auto& party = *std::ranges::find(kinds, player, &Kind::type);
    std::atomic<bool> isHeld = true;
    Protect();
    auto* run = Scene().CurStageCtrl();
    // Opening needs just the path and the tab, and the tab left out here is 0.
    OpenScreen({.screen = "01_Contents/UI/Preset/RES/Bundle/PresetPopup"});
    ASSERT_TRUE(Until("playerPresets/preset_2"));
    server.Spoil(ChangePresetReq::path, [&](auto&) { isHeld.wait(true); });
    // Both clicks happen without a frame between them, so the arrow is followed while the choice
    // of preset 2 is still unanswered.
    for (auto* button : {"playerPresets/preset_2", "btn_go_player"})
        Hand::Shown(button).front()->Get<Button>()->Click();
    // A pending choice in the editor does not block the party screen, and preset 0, still the
    // active one, is lit instead of 2.
    EXPECT_TRUE(IsOpenToChanges(party));
    EXPECT_EQ(Lit(), 0);
    isHeld = false;
    isHeld.notify_all();
    ASSERT_TRUE(Tap("btn_back"));
    Wait(0.5);
    EXPECT_EQ(Scene().CurStageCtrl(), run) << "only looking changes no fight";
    OpenScreen(party);
    ExpectChangeOf(party, 0);
}

TEST_F(PresetScreensTest, AChoiceWhoseReplyWasLostIsLitOnceTheClientHasCaughtUp) {
    auto isBehind = [] { return Session::I().catchUp.IsBehind(); };
    Protect();
    for (auto& kind : kinds) {
        SCOPED_TRACE(NameOf(kind.type));
        ASSERT_TRUE(Enter(modeFought));
        auto* run = Scene().CurStageCtrl();
        OpenScreen(kind);
        ASSERT_TRUE(Until(kind.steps.front()));
        auto before = Contents(kind);
        server.Spoil(kind.choice, [](auto& reply) { reply.hangUp = true; });
        // Three logins in a row are lost as the counter runs 3, 2, 1, and the fourth gets through.
        // This keeps the client behind long enough to see that the screen stays closed to changes.
        server.Spoil(LoginReq::path, [lost = 3](auto& reply) mutable { reply.hangUp = lost-- > 0; });
        ASSERT_TRUE(Tap("preset_2"));
        ASSERT_TRUE(PlayUntil(isBehind));
        EXPECT_FALSE(Sees(kind.steps.front()));
        ASSERT_TRUE(PlayUntil([&] { return !isBehind(); }));
        Wait(0.5);
        EXPECT_EQ(Lit(), 2);
        AppManager::I().CloseAllUI();
        Wait(0.5);
        // Choosing a preset moves the light but must leave the contents of all five as they were.
        EXPECT_EQ(Contents(kind), before);
        OpenScreen(kind);
        Wait(0.5);
        ExpectChangeOf(kind, 2);
        EXPECT_EQ(Scene().CurStageCtrl(), run) << "the fight goes on";
    }
    EXPECT_EQ(MyTeam().Party().zoffle, 1000);
    Scene().ReturnToBasicStage();
    // The return takes time, so the party is polled. Preset 2 received hero 1001 above and is now
    // the active one.
    EXPECT_TRUE(PlayUntil([] { return MyTeam().Party().zoffle == 1001; })) << "the chosen party fights";
}

}  // namespace
