#include "game/net/ServerCall.h"

#include "engine/Engine.h"
#include "engine/device/Log.h"
#include "engine/device/Settings.h"
#include "engine/time/Clock.h"
#include "game/core/app/AppManager.h"
#include "game/core/app/AppVersion.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/net/NetworkMgr.h"
#include "game/net/ResultCheck.h"
#include "game/net/Session.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/UserInfoExtension.h"

namespace Network {

static constexpr const char* busyText = "서버가 혼잡합니다. 잠시 후 다시 시도해주세요.";

void TellOfNoReply() {
    AppManager::I().OpenMsgFlow(busyText);
}

std::string SessionId() {
    auto& user = UserDataManager::I().userInfo;
    return user ? user->session_id : "";
}

ClientVersionInfo ClientVersion() {
    return {AppVersion::RunOS(), AppVersion::version, Engine::I().settings->GetString("vt_resource_version", "0")};
}

SentCall ServerCall::Send(Description description, std::shared_ptr<void> request) {
    auto call = std::make_shared<ServerCall>(std::move(description), std::move(request));
    call->mSent.mState->session = Session::I().calls.GetLife();
    call->mWasAskedBehind = Session::I().catchUp.IsBehind();
    call->mRules.unguarded ? call->Post() : call->PostInTurn();
    return call->mSent;
}

ServerCall::ServerCall(Description call, std::shared_ptr<void> request)
    : mCall(std::move(call)), mRequest(std::move(request)), mAskedAt(AppManager::I().line.Opened()) {}

// A call that is dropped with its session never reaches its callbacks. They often hold the call itself, and this cycle
// would keep it alive.
ServerCall::~ServerCall() {
    mSent.mState->onSuccess.clear();
    mSent.mState->onFailure.clear();
}

// Whether two calls act on the same things, as QuestReward and QuestRewardAll do.
static bool AreRelated(std::string_view path, std::string_view other) {
    return path.starts_with(other) || other.starts_with(path);
}

// A call that is equal to the latest one, which isn't over yet, is a double tap and dropped. What the game has sent by
// itself between the two taps doesn't count. Any other call waits until the related ones before it are over, so that the
// server handles them in the order of the taps.
void ServerCall::PostInTurn() {
    auto& asked = Session::I().asked;
    std::erase_if(asked, [](auto& call) { return call.sent.IsOver(); });
    std::string request;
    WriteJson(mCall.request, mRequest.get(), request);
    auto latest = std::ranges::find_if(asked.rbegin(), asked.rend(),
                                       [this](auto& call) { return mRules.background || !call.background; });
    if (latest != asked.rend() && latest->path == mCall.api && latest->request == request)
        return mSent.End(Outcome::Dropped);

    for (auto& call : asked) {
        if (mRules.followsAll || AreRelated(call.path, mCall.api)) mBefore.push_back(call.sent);
    }
    bool isForReward = !mRules.background && mCall.reply.classInfo().Find("rewardResult");
    asked.push_back({mCall.api, std::move(request), mRules.background, isForReward, mSent});
    mBefore.empty() ? Post() : Session::I().calls.Run(PostAfter(mBefore, shared_from_this()));
}

Task<> ServerCall::PostAfter(std::vector<SentCall> before, std::shared_ptr<ServerCall> call) {
    co_await Until([before] { return std::ranges::all_of(before, &SentCall::IsOver); });
    bool isHopeless = Session::I().catchUp.isServerSilent;
    isHopeless ? call->TakeNoReply("the server was silent to the call before it") : call->Post();
}

// Whether the player's state depends on this call.
bool ServerCall::ChangesPlayer() const {
    bool onlyReads = mRules.unguarded && !mRules.changesPlayer;
    return CarriesSession() && !onlyReads && !mCall.any;
}

void ServerCall::Post() {
    auto& catchUp = Session::I().catchUp;
    if (CarriesSession() && catchUp.HoldsCalls()) return Hold();
    std::string json;
    try {
        json = WriteRequest();
    } catch (const std::exception& error) {
        return TakeNoReply(error.what());
    }
    Callback<const HttpResult&, bool> take(Session::I().calls,
                                           [call = shared_from_this()](auto& http, bool isOvertaken) {
                                               call->TakeReply(http);
                                               // It may have undone what the replies before it have changed.
                                               if (isOvertaken && call->ChangesPlayer()) Session::I().catchUp.Begin();
                                           });
    mSentAt = Clock::I().Date();
    NetworkMgr::Instance().SendPost(mCall.api, std::move(json), Session::I().replies.Join(take), mRules.isSendMaster);
    ++catchUp.callsUnderWay;
    if (mRules.blurs) ShowLoading(true);
}

// Keeps the call until the client has a new session.
void ServerCall::Hold() {
    if (mRules.blurs) ShowLoading(true);
    Session::I().calls.Run(PostAfterCatchUp(shared_from_this()));
}

// The call waits for the new session no longer than it would for a reply.
Task<> ServerCall::PostAfterCatchUp(std::shared_ptr<ServerCall> call) {
    auto* catchUp = &Session::I().catchUp;
    double limit = Clock::I().RealNow() + NetworkMgr::timeout / 1s;
    co_await Until([=] { return !catchUp->IsBehind() || Clock::I().RealNow() >= limit; });
    catchUp->IsBehind() ? call->TakeNoReply("the client is still signing in") : call->Post();
}

template <class T>
static void Fill(const ClassInfo& description, void* request, std::string_view name, T (*value)()) {
    auto* field = description.Find(name);
    if (field && field->type == &typeOf<T>) *static_cast<T*>(field->In(request)) = value();
}

std::string ServerCall::WriteRequest() const {
    Fill(mCall.request.classInfo(), mRequest.get(), "session_id", SessionId);
    for (auto name : {"clientVer", "versionInfo"}) Fill(mCall.request.classInfo(), mRequest.get(), name, ClientVersion);
    Fill(mCall.request.classInfo(), mRequest.get(), "clientSideUpdateInfo", UserInfoExtension::GetClientSideUpdateInfo);
    if (mCall.prepare) mCall.prepare(mRequest.get());
    std::string json;
    WriteJson(mCall.request, mRequest.get(), json);
    return json;
}

// `unnamed` is the result if the text contains none.
eResult ServerCall::Read(std::string_view json, eResult unnamed) {
    auto reply = mCall.newReply();
    auto& result = *static_cast<eResult*>(mCall.reply.classInfo().Find("result")->In(reply.get()));
    result = unnamed;
    ReadJson(mCall.reply, reply.get(), json);
    mSent.mState->reply = reply;
    return result;
}

void ServerCall::TakeReply(const HttpResult& http) {
    auto& catchUp = Session::I().catchUp;
    --catchUp.callsUnderWay;
    catchUp.isServerSilent = http.outcome == HttpOutcome::TimedOut;
    if (http.outcome != HttpOutcome::Finished) return TakeNoReply(http.error);
    // After a sleep, the reply's state of the player and its server time may be yesterday's.
    if (Clock::I().Date() - mSentAt > 1min) return TakeNoReply("the device was asleep meanwhile");
    // When a server crashes or is overloaded, the reply has an error status and no result. That must not count as
    // success.
    constexpr eResult none{INT32_MIN};
    eResult result;
    try {
        result = Read(http.body, http.Ok() ? eResult::success : none);
    } catch (const JsonError& error) {
        return TakeNoReply(error.what());
    }
    if (result == none) return TakeNoReply(fmt::format("status {} without a result", http.status));
    mSent.mState->result = result;
    // The session ended while the server couldn't be reached. The call wasn't carried out, and is sent again in the
    // new session.
    if (EndsSession(result) && catchUp.IsBehind() && CarriesSession() && !mCall.any) return Hold();
    if (!mCall.any) return Judge(result);
    Tell(mCall.any);
    mSent.End(result == eResult::success ? Outcome::Success : Outcome::Refused);
}

// An exception in a handler is logged, and the call still ends normally.
void ServerCall::Tell(const Handler& handler) const {
    if (!handler) return;
    int& askedAt = AppManager::I().line.askedAt;
    int before = std::exchange(askedAt, mAskedAt);
    try {
        UserState::MarkChanged();
        handler(mSent.mState->reply.get());
    } catch (...) {
        LogFailure(mCall.api);
    }
    askedAt = before;
}

// Who claims one reward and then all may be told that there are none, although he has just got them.
bool ServerCall::WasDoneBefore(eResult result) const {
    return IsAlreadyDone(result) && std::ranges::any_of(mBefore, &SentCall::operator bool);
}

void ServerCall::Judge(eResult result) {
    bool isOutOfDate = mWasAskedBehind || Session::I().catchUp.IsBehind() || WasDoneBefore(result);
    bool isExpected = mRules.expects && mRules.expects(result);
    bool staysSilent = (mRules.toldBefore || isOutOfDate || isExpected) && !LeadsOn(result) && !EndsSession(result);
    bool succeeds = result == eResult::success || result == mRules.accepts;
    if (succeeds || (!staysSilent && IsSuccess(result, mRules.skip_error_popup))) return Succeed();
    // IsSuccess may have ended the session.
    if (mSent.IsOver()) return;
    if (result == eResult::tran_error_retry && mRules.retry.count()) return Repeat(mRules.retry);
    if (mRules.retryRefused.count() && !LeadsOn(result)) {
        mRules.toldBefore = true;
        return Repeat(mRules.retryRefused);
    }
    ShowLoading(false);
    if (mCall.refused) {
        Tell(mCall.refused);
    } else if (mRules.failed) {
        mRules.failed();
    } else if (mRules.mustSucceed && !LeadsOn(result)) {
        // Repeating the call would fail again, but starting anew may help.
        OfferWayOn(ErrorText(result), [] { GlobalFunces::I().GoPatchScene(); });
    }
    mSent.End(Outcome::Refused);
}

void ServerCall::Succeed() {
    if (mCall.isWhole && !mCall.isWhole(mSent.mState->reply.get())) {
        return TakeNoReply("what the reply is for is missing");
    }
    if (mRules.blurs || mRules.retry.count() || mIsRepeated) ShowLoading(false);
    Tell(mCall.success);
    mSent.End(Outcome::Success);
}

void ServerCall::TakeNoReply(const std::string& reason) {
    Log::Warning("{} got no usable reply: {}", mCall.api, reason);
    mSent.mState->reply = nullptr;
    mSent.mState->result = eResult::unknown_error;
    if (ChangesPlayer()) Session::I().catchUp.Begin();
    if (mRules.retryUnanswered.count()) return Repeat(mRules.retryUnanswered);
    ShowLoading(false);
    if (mRules.broken) {
        mRules.broken();
    } else if (mRules.failed) {
        mRules.failed();
    } else if (mRules.mustSucceed) {
        return OfferWayOn(busyText, [call = shared_from_this()] { call->Post(); });
    } else if (!mRules.quiet && !mRules.background) {
        TellOfNoReply();
    }
    mSent.End(Outcome::NoReply);
}

void ServerCall::OfferWayOn(const std::string& text, Callback<> way) const {
    AppManager::I().OfferWayOn(text, "재연결", {Session::I().calls, std::move(way)});
}

void ServerCall::Repeat(std::chrono::milliseconds delay) {
    mIsRepeated = true;
    ShowLoading(true);
    Session::I().calls.Run(ReSend(shared_from_this(), delay));
}

Task<> ServerCall::ReSend(std::shared_ptr<ServerCall> call, std::chrono::milliseconds delay) {
    co_await Delay(double(delay.count()));
    call->Post();
}

// Hiding removes both covers, because the caller may have shown one before the call.
void ServerCall::ShowLoading(bool isShown) const {
    if (mRules.background) return;
    if (mRules.blurs) LoadingUIChecker::ActiveLoadingBlurUIEvent(isShown);
    if (!mRules.blurs || !isShown) LoadingUIChecker::ActiveLoadingGlobalUIEvent(isShown);
}

}  // namespace Network
