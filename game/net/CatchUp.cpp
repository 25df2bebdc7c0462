#include "game/net/CatchUp.h"

#include "engine/time/Clock.h"
#include "game/core/app/AppManager.h"
#include "game/net/Login.h"
#include "game/net/Reconnect.h"
#include "game/net/ServerCall.h"
#include "game/net/Session.h"
#include "game/records/calls/AccountCalls.h"
#include "game/records/calls/QuestCalls.h"
#include "game/userdata/client/UserDataManager.h"

using Network::Outcome;

// The player is told that the connection is lost after this many seconds without a reply.
static constexpr double patience = 30;

// Sends a request that shows nothing to the player, whatever its result.
template <class Res, class Req>
static Network::Sent<Res> SendSilently(Req request) {
    Network::Call<Req, Res> call(std::move(request), {.unguarded = true, .background = true});
    call.any = [](auto&) {};
    return call.Send();
}

void CatchUp::Begin() {
    auto& data = UserDataManager::I();
    if (IsBehind() || Session::I().isDisconnect || !data.userInfo || data.user_id.empty()) return;
    mStep = Step::WaitingForServer;
    mSilentSince = Clock::I().RealNow();
    Session::I().calls.Run(Run());
}

void CatchUp::Reset() {
    if (mAwayMessage) mAwayMessage->Close();
    *this = CatchUp();
}

Task<> CatchUp::Run() {
    co_await NextFrame();
    co_await WaitForServer();
    mStep = Step::SigningIn;
    co_await Until([this] { return callsUnderWay == 0; });
    if (!co_await SignIn()) Network::ForceDisconnectPopup("", false);
}

Task<> CatchUp::WaitForServer() {
    // Any reply will do, even a refusal. If the session has expired, the login starts a new one.
    for (int attempt = 0;; ++attempt) {
        auto probe = co_await SendSilently<GetQuestInfoRes>(GetQuestInfoReq{});
        if (probe.GetOutcome() != Outcome::NoReply) break;
        co_await Pause(attempt);
    }
    mSilentSince = Clock::I().RealNow();
    if (auto message = std::exchange(mAwayMessage, std::nullopt)) message->Close();
}

Task<bool> CatchUp::SignIn() {
    for (int attempt = 0;; ++attempt) {
        auto login = co_await SendSilently<LoginReply>(LoginReq{.id = UserDataManager::I().user_id});
        if (login.GetOutcome() == Outcome::Refused && login.Result() != eResult::tran_error_retry) co_return false;
        if (!login || !Network::IsWholeLogin(*login)) {
            co_await Pause(attempt);
            continue;
        }
        // If the old account was deleted, its id may belong to a new one.
        if (login->user->uid != User().uid) co_return false;
        if (auto message = std::exchange(mAwayMessage, std::nullopt)) message->Close();
        mStep = Step::None;
        Network::TakeLoginInPlace(*login);
        co_return true;
    }
}

Task<> CatchUp::Pause(int attempt) {
    if (!mAwayMessage && Clock::I().RealNow() - mSilentSince >= patience) {
        mAwayMessage = AppManager::I().OpenGlobalUI_BtnMsg1("서버와의 연결이 끊어졌습니다.<br>재접속 부탁드립니다",
                                                            "확인", {}, true, false);
    }
    co_await RealDelay(500 << std::min(attempt, 3));
}
