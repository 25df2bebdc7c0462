// What the menu's screens do to the running game: settings that reach the battle and outlive a restart, the end of an
// account, and the popups of a new day.
#include "engine/audio/AudioDevice.h"
#include "engine/device/Device.h"
#include "game/battle/units/Monster.h"
#include "game/battle/units/effects/HpBar.h"
#include "game/boot/auth/AuthCtrl.h"
#include "game/core/assets/SoundManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/Caller.h"
#include "tests/support/BattleFixture.h"

namespace {

class MenuInGame : public BattleFixture {
protected:
    // A failed tap ends only this helper, not the test that called it. The pause after each tap
    // lets the screen settle before the next name is looked for.
    void TapAll(std::initializer_list<const char*> names) {
        for (const char* name : names) {
            ASSERT_TRUE(Tap(name)) << name;
            Wait(0.4);
        }
    }
    void OpenSettings() { TapAll({"btn_menu", "btn_setting"}); }
    void Restart() {
        listener.End();
        Start();
        GetIn();
    }
    float Level(const char* group) { return mEngine->audio->Level(group); }
    // What counts is the first child of the bar, not the bar's own object, so that child must stay
    // the first.
    static bool ShowsBar(Component& unit) {
        return unit.Host().GetBelow<HpBar>(true)->Host().Children().front()->IsActive();
    }
};

}  // namespace

TEST_F(MenuInGame, SettingsTakeEffectAtOnceAndOutliveSleepAndARestart) {
    OpenField();
    OpenSettings();
    ASSERT_TRUE(Play(Hand::Drag("BGMVolume", {-300, 0})) && Play(Hand::Drag("SFXVolume", {300, 0})) &&
                Play(Hand::Drag("VoiceVolume", {300, 0})));
    // Each of the two push switches answers with a message, which mBtn1 closes before the next
    // name is tapped.
    TapAll({"tog_frame_45", "tog_enemy_damage", "tog_hit_effect", "tog_shake_cam", "tog_sleepmode", "tog_push_main",
            "mBtn1", "tog_push_night", "mBtn1", "btn_copy_uid"});
    EXPECT_EQ(mEngine->device->Clipboard(), std::to_string(UserDataManager::I().userInfo->uid));
    // Asks for the scene and its options anew on each call, since it runs again after the restart.
    auto expectChoices = [&] {
        // Dragged fully to the left, a slider means -80, and fully to the right 0.
        EXPECT_EQ(Level("BGMVolume"), -80);
        EXPECT_EQ(Level("SFXVolume"), 0);
        EXPECT_EQ(Level("VOICEVolume"), 0);
        EXPECT_EQ(mEngine->targetFrameRate, 45);
        auto& options = Scene().effects.Options();
        EXPECT_FALSE(options.IsShowEnemyDamage || options.IsShowHitEffect || options.IsShakeCam || options.IsAutoSleep);
        EXPECT_TRUE(options.IsShowTeamDamage);
        EXPECT_TRUE(AuthCtrl::I().PushEnable());
        EXPECT_EQ(mEngine->settings->GetInt("scNightPushAgree"), 1);
    };
    expectChoices();

    Hand::Back();
    Wait(1.5);
    if (!Sees("btn_sleep")) TapAll({"btn_menu"});
    TapAll({"btn_sleep"});
    ASSERT_TRUE(Play(Hand::Drag("mUnlock", {400, 0})));
    Wait(0.5);
    ASSERT_FALSE(Scene().effects.IsSleeping);
    expectChoices();

    Restart();
    expectChoices();
    // The music was turned down to nothing, so it must not even play after the restart; the tap on
    // the slider below raises it and brings the music back.
    EXPECT_FALSE(SoundManager::I().BGM().IsPlaying());
    OpenSettings();
    TapAll({"BGMVolume", "tog_push_main", "mBtn1"});
    EXPECT_TRUE(SoundManager::I().BGM().IsPlaying());
    // Refusing push messages also takes back the consent for the night, and that with a single
    // message to close.
    EXPECT_EQ(mEngine->settings->GetInt("scNightPushAgree"), 0);
    EXPECT_FALSE(Sees("mBtn1")) << "one message for both refusals";
}

TEST_F(MenuInGame, EachSwitchHidesTheHealthBarsOfItsSide) {
    OpenField();
    Player& hero = Alone(ePlayerType::dorvik);
    // Its health is so high that the hits in bars, one point each, can't kill it.
    Monster& monster = Spawn({.pos = hero.Pos() + Vec2{3, 0}, .hp = BigInteger(1'000'000'000)});
    auto bars = [&] {
        monster.TakeDamage(1);
        Frame();
        return std::pair(ShowsBar(hero), ShowsBar(monster));
    };
    OpenSettings();
    EXPECT_EQ(bars(), std::pair(true, true));
    TapAll({"tog_team_hpbar"});
    EXPECT_EQ(bars(), std::pair(false, true));
    // The first tap brings the team's bars back, so only the enemy's are hidden at the end.
    TapAll({"tog_team_hpbar", "tog_enemy_hpbar"});
    EXPECT_EQ(bars(), std::pair(true, false));
}

TEST_F(MenuInGame, ANewLanguageLeadsThroughAReconnectBackIntoTheGame) {
    OpenSettings();
    TapAll({"btn_language", "tog_ChineseTraditional", "btn_apply"});
    EXPECT_EQ(LocalizeHelper::Locale(), eLocale::ChineseTraditional);
    Hand::Back();
    Wait(0.4);
    // The reference turns empty when the scene is destroyed, which proves below that the game was
    // built anew and not just resumed.
    Ref<GameSceneManager> before = &Scene();
    TapAll({"btn_reconnect"});
    ASSERT_TRUE(Until("Player", 60));
    EXPECT_FALSE(before);
    Restart();
    EXPECT_EQ(LocalizeHelper::Locale(), eLocale::ChineseTraditional);
}

TEST_F(MenuInGame, AnAccountIsDeletedAndTakenBack) {
    int64_t uid = UserDataManager::I().userInfo->uid;
    OpenSettings();
    TapAll({"btn_delete_account", "btn_delete", "btnGuest", "mBtn1", "btn_connect", "btn_cancel_delete"});
    ASSERT_TRUE(Until("Player"));
    // A new guest account would have another uid, so the same one shows that the old account came
    // back.
    EXPECT_EQ(UserDataManager::I().userInfo->uid, uid);
}

TEST_F(MenuInGame, TheSecondDayBeginsWithNoticesAndANewDayOfAttendance) {
    Wait(1);
    EXPECT_FALSE(Sees("tab_events")) << "not on the day that the account is made";
    // The first day must be claimed now, or the second would not be the next to claim tomorrow.
    TapAll({"btn_menu", "btn_attendance", "day_1/btn_claim", "obj_close"});
    server.With([](Realm& realm) { realm.operation.clockAhead += 24 * 3600; });
    Restart();
    ASSERT_TRUE(Until("notice_1"));
    // The rewards of the hours away lie below the notices.
    for (int tries = 0; tries < 3 && !Sees("btn_menu"); ++tries) {
        Hand::Back();
        Wait(0.5);
    }
    TapAll({"btn_menu", "btn_attendance"});
    EXPECT_TRUE(Until("day_2/btn_claim"));
}
