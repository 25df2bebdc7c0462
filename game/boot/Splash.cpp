#include "game/boot/Splash.h"

#include <numeric>

#include "engine/Engine.h"
#include "engine/draw/Renderer.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/AppVersion.h"
#include "game/core/assets/SoundManager.h"
#include "game/net/MasterCalls.h"
#include "game/net/NetworkMgr.h"

// Milliseconds between two attempts, and until the player is told about the problem.
static constexpr double retryDelay = 1000, patience = 6000;

void Splash::OnStart() {
    txt_wait->SetActive(false);
    life.Run(GetServerInfo(this));
    life.Run(TellOfWait(this));
    life.Run(SplashProcess(this));
    SoundManager::I().PlayBGM(SOUND::BGM_Login);
}

Vec2 Splash::ResolutionFor(int width, int height) {
    // The resolution for each aspect ratio, which is given as a reduced fraction.
    static const std::map<std::pair<int, int>, Vec2> mResolutionDic = {
        {{16, 9}, {1280, 720}}, {{18, 9}, {1440, 720}},    {{37, 18}, {1440, 720}},
        {{21, 9}, {1680, 720}}, {{7, 3}, {1680, 720}},     {{1163, 420}, {1680, 720}},
        {{4, 3}, {1280, 960}},  {{269, 192}, {1280, 960}}, {{276, 221}, {1280, 960}},
    };
    int common = std::max(std::gcd(width, height), 1);
    auto found = mResolutionDic.find({width / common, height / common});
    return found == mResolutionDic.end() ? Vec2{1280, 720} : found->second;
}

// ---- The servers ----

Task<> Splash::GetServerInfo(Splash* self) {
    while (!co_await AskServer(&Network::GetMasterServerURL) || !co_await AskServer(&Network::GetServerConfig)) {
        // The master server may have named a wrong address, so go back to the first one.
        NetworkMgr::firstConnectMasterServerURL.clear();
        NetworkMgr::Instance().SetMasterURL("");
        co_await RealDelay(retryDelay);
    }
    self->mIsGetConfigSucc = true;
}

Task<bool> Splash::AskServer(ServerQuestion question) {
    Answer<bool> answer;
    question(
        AppVersion::RunOS(), [answer] { answer.Set(true); }, [answer] { answer.Set(false); });
    co_return co_await answer.Get();
}

Task<> Splash::TellOfWait(Splash* self) {
    co_await RealDelay(patience);
    self->txt_wait->SetActive(!self->mIsGetConfigSucc);
    co_await Until([self] { return self->mIsGetConfigSucc; });
    self->txt_wait->SetActive(false);
}

// ---- The picture ----

Task<> Splash::SplashProcess(Splash* self) {
    Vec2 usual = self->mCanvasScaler->referenceSize, screen = Engine::I().renderer->Size();
    self->mCanvasScaler->referenceSize = ResolutionFor(int(screen.x), int(screen.y));
    self->mSplashImg->color.a = 0;
    for (int frame = 0; frame < self->START_DELAY; ++frame) co_await NextFrame();
    co_await Fade(self->mSplashImg, 1, self->FADE_TIME);
    co_await Delay(self->STOP_TIME * 1000);
    co_await Fade(self->mSplashImg, 0, self->FADE_TIME);
    self->mCanvasScaler->referenceSize = usual;

    co_await Until([self] { return self->mIsGetConfigSucc; });
    co_await AppManager::I().StartProcess();
    self->SetActive(false);
}

// Each frame covers a part of the remaining difference, so the change is fast at first and slow at the end.
Task<> Splash::Fade(Ref<Image> image, float alpha, float seconds) {
    for (float elapsed = 0; elapsed < seconds;) {
        elapsed += Clock::I().Delta();
        float& shown = image->color.a;
        shown += (alpha - shown) * std::min(elapsed / seconds, 1.f);
        co_await NextFrame();
    }
}
