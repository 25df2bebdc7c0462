// The real game, with the built content and a server of its own.
#pragma once

#include "engine/Engine.h"
#include "engine/device/Settings.h"
#include "engine/draw/Renderer.h"
#include "engine/math/Random.h"
#include "engine/net/Http.h"
#include "engine/net/HttpServer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Hand.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/AppVersion.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/tables/TableMgr.h"
#include "game/net/NetworkMgr.h"
#include "game/userdata/client/UserDataManager.h"
#include "server/Caller.h"
#include "server/LocalServer.h"

// The story would cover the fight.
inline const Hook<Created> withoutStory{[](Caller& caller, const Created&) {
    caller.user.synopsis = true;
    caller.user.scenario = INT_MAX;
}};

// A new player who has signed in and casts his skills automatically.
class Game {
public:
    Game() {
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
    }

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
    }

    static GameSceneManager& Scene() { return *GameSceneManager::Find(); }

private:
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

    const std::filesystem::path mFolder = EmptyFolder();
    LocalServer mServer{mFolder / "server", "build/content"};
    HttpServer mHttp{[this](const HttpServer::Request& request) { return mServer.Answer(request); }, {}};

public:
    Engine engine{{.title = "Benchmark", .content = "build/content", .data = mFolder / "player", .window = false}};
    Scope scope;
};
