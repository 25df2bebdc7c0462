// The real game, with the built content and a server of its own.
#pragma once

#include "benchmarks/Crowd.h"
#include "benchmarks/RichPlayer.h"
#include "engine/Engine.h"
#include "engine/asset/SpriteAtlas.h"
#include "engine/device/Settings.h"
#include "engine/draw/Renderer.h"
#include "engine/math/Random.h"
#include "engine/net/Http.h"
#include "engine/net/HttpServer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Hand.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/AppVersion.h"
#include "game/core/app/GlobalEvent.h"
#include "game/net/NetworkMgr.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "server/Caller.h"
#include "server/LocalServer.h"
#include "server/Tables.h"
#include "server/social/Neighbours.h"

// The story would cover the fight.
inline const Hook<Created> withoutStory{[](Caller& caller, const Created&) {
    caller.user.synopsis = true;
    caller.user.scenario = INT_MAX;
}};

struct GameSetup {
    // In place of a new player: one who owns everything and sees every button of the lobby, among a crowd of others.
    bool isGrown = false;
    bool hasWindow = false;
    int width = 1280, height = 720;
};

// A player who has signed in and casts his skills automatically.
class Game {
public:
    explicit Game(GameSetup setup = {}) : mSetup(setup) {
        NetworkMgr::isScripted = setup.isGrown;
        if (setup.isGrown) JoinCrowd();
        AppVersion::server = fmt::format("http://127.0.0.1:{}", mHttp.Port());
        NetworkMgr::firstConnectMasterServerURL.clear();
        NetworkMgr::Instance().SetMasterURL("");
        engine.settings->SetInt("agreement", 1);
        engine.settings->SetInt("OptIsAutoSleep", 0);
        engine.world.LoadScene("Splash", LoadMode::Single);
        scope.Run(SignIn());
        for (GameSceneManager* scene = nullptr; !scene || !scene->CurStageCtrl() || scene->IsChangeContent();) {
            if (engine.world.clock.RealNow() > 120) throw std::runtime_error("the player doesn't get in");
            Play(1 / 60.);
            scene = GameSceneManager::Find();
        }
        Random::Seed(1);
        GlobalEvent::GetAutoSkill.Add(scope, [] { return true; });
        if (setup.isGrown) OwnEverything();
    }
    ~Game() { NetworkMgr::isScripted = false; }

    // Game time waits for answers that are under way.
    void Play(double seconds, double frame = 1 / 60.) {
        for (double end = engine.world.clock.RealNow() + seconds; engine.world.clock.RealNow() < end;) {
            bool waits = engine.http->Pending() > 0;
            engine.Step(waits ? 0 : frame);
            if (waits) engine.http->Poll(std::chrono::milliseconds(5));
        }
    }

    // No monsters come until the main quest's first steps are behind him.
    void SkipFirstQuests() {
        auto skip = [](auto& user) { FindHeld<QuestInfo>(user, Const::MAIN_QUEST_GROUP_ID)->step = 3; };
        auto& user = *UserDataManager::I().userInfo;
        skip(user);
        mServer.With([&](Realm& realm) { skip(*realm.accounts.Get(user.uid).user); });
    }

    // The world and the screens on it.
    void Draw() {
        Renderer& renderer = *engine.renderer;
        Canvas::ArrangeAll(renderer.Size());
        renderer.Begin({0, 0, 0, 1});
        Camera::Main()->Draw(renderer);
        Canvas::PaintAll(renderer);
        renderer.End();
        SpriteAtlas::ForgetIdlePages(1200, 4 * size_t(mSetup.width * mSetup.height) * sizeof(uint32_t));
    }

    static GameSceneManager& Scene() { return *GameSceneManager::Find(); }
    LocalServer& Server() { return mServer; }

private:
    // On a day on which every event and ranking is held.
    void JoinCrowd() {
        using namespace std::chrono;
        constexpr sys_seconds date = sys_days(2025y / 3 / 4) + 9h;
        engine.world.clock.SetDate(date);
        LoadTables("build/content");
        mServer.Seed(1);
        mServer.With([&](Realm& realm) {
            realm.operation.playedTime = date.time_since_epoch().count();
            GrowCrowd(realm);
        });
        TableMgr::Clear();  // the client loads them itself
        engine.settings->SetString("vg_GuestUid", NeighbourId(1));
    }

    void OwnEverything() {
        MakeRich(*UserDataManager::I().userInfo);
        UserState::MarkChanged();
        // Rewards and offers announce themselves one after another.
        do {
            AppManager::I().CloseAllUI();
            Play(3);
        } while (AppManager::I().GetActiveUICount() > 0 && engine.world.clock.RealNow() < 180);
    }

    static std::filesystem::path EmptyFolder() {
        auto folder = std::filesystem::temp_directory_path() / "fight-benchmark";
        std::filesystem::remove_all(folder);
        TableMgr::Clear();
        return folder;
    }

    static Task<> SignIn() {
        while (!GameSceneManager::Find()) {
            for (const char* way : {"mBtn1", "btn_connect", "btnGuest"}) {
                if (Hand::Find(way) && co_await Hand::Tap(way)) break;
            }
            co_await NextFrame();
        }
    }

    const GameSetup mSetup;
    const std::filesystem::path mFolder = EmptyFolder();
    LocalServer mServer{mFolder / "server", "build/content"};
    HttpServer mHttp{[this](const HttpServer::Request& request) { return mServer.Answer(request); }, {}};

public:
    Engine engine{{.title = "Benchmark",
                   .content = "build/content",
                   .data = mFolder / "player",
                   .window = mSetup.hasWindow,
                   .width = mSetup.width,
                   .height = mSetup.height}};
    Scope scope;
};
