#include "game/net/ServerCall.h"

#include "engine/Engine.h"
#include "engine/device/Log.h"
#include "engine/device/Settings.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/AppVersion.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/net/NetworkMgr.h"
#include "game/net/ResultCheck.h"
#include "game/net/Session.h"
#include "game/userdata/client/UserDataManager.h"

namespace Network {

std::string SessionId() {
    auto& user = UserDataManager::I().userInfo;
    return user ? user->session_id : "";
}

ClientVersionInfo ClientVersion() {
    return {AppVersion::RunOS(), AppVersion::version, Engine::I().settings->GetString("vt_resource_version", "0")};
}

void ServerCall::Post() {
    if (blurs) ShowLoading(true);
    std::string json;
    try {
        json = WriteRequest();
    } catch (const std::exception& error) {
        return TakeNoReply(error.what());
    }
    Callback<const HttpResult&> reply(Session::I().calls,
                                      [call = shared_from_this()](const HttpResult& http) { call->TakeReply(http); });
    NetworkMgr::Instance().SendPost(mApi, std::move(json), reply, isSendMaster);
}

void ServerCall::TakeReply(const HttpResult& http) {
    if (http.outcome != HttpOutcome::Finished) return TakeNoReply(http.error);
    // A server that fails as such names no result, and that is no success.
    constexpr eResult none{INT32_MIN};
    eResult result;
    try {
        result = Read(http.body, http.Ok() ? eResult::success : none);
    } catch (const JsonError& error) {
        return TakeNoReply(error.what());
    }
    if (result == none) return TakeNoReply(fmt::format("status {} without a result", http.status));
    if (!Tell(Outcome::Any)) Judge(result);
}

void ServerCall::Judge(eResult result) {
    if (result == accepts || IsSuccess(result, skip_error_popup)) {
        if (!IsWhole()) return TakeNoReply("what the reply is for is missing");
        if (blurs || retry.count()) ShowLoading(false);
        Tell(Outcome::Success);
        return;
    }
    if (result == eResult::tran_error_retry && retry.count()) {
        return Session::I().calls.Run(ReSend(shared_from_this()));
    }
    ShowLoading(false);
    if (Tell(Outcome::Refused)) return;
    if (failed) return failed();
    // The same would be refused again, but perhaps not what a new start leads to.
    if (mustSucceed && !LeadsOn(result)) OfferWayOn(ErrorText(result), [] { GlobalFunces::I().GoPatchScene(); });
}

void ServerCall::TakeNoReply(const std::string& reason) {
    Log::Warning("{} got no usable reply: {}", mApi, reason);
    ShowLoading(false);
    if (broken) return broken();
    if (failed) return failed();
    if (mustSucceed) {
        OfferWayOn("서버가 혼잡합니다. 잠시 후 다시 시도해주세요.", [call = shared_from_this()] { call->Post(); });
    } else if (!quiet) {
        AppManager::I().OpenGlobalUI_BtnMsg1("서버와의 연결이 끊어졌습니다.<br>재접속 부탁드립니다", "확인", {}, true,
                                             false);
    }
}

void ServerCall::OfferWayOn(const std::string& text, Callback<> way) const {
    AppManager::I().OfferWayOn(text, "재연결", {Session::I().calls, std::move(way)});
}

Task<> ServerCall::ReSend(std::shared_ptr<ServerCall> call) {
    call->ShowLoading(true);
    co_await Delay(double(call->retry.count()));
    call->Post();
}

// A failure also takes away what the sender showed before it asked.
void ServerCall::ShowLoading(bool isShown) const {
    if (blurs) LoadingUIChecker::ActiveLoadingBlurUIEvent(isShown);
    if (!blurs || !isShown) LoadingUIChecker::ActiveLoadingGlobalUIEvent(isShown);
}

}  // namespace Network
