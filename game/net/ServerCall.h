// The road that every server call takes: its request is written and posted, the reply read and judged, the player told
// of errors, and the same sent again when the server asks for that. A call itself only says what is its own:
//
//     void Network::SendMailReward(bool use_ticket) {
//         Call<MailRewardReq, MailRewardRes> call;
//         call.request.use_ticket = use_ticket;
//         call.retry = 600ms;
//         call.success = [](auto& res) {
//             UserInfoExtension::UpsertAdInfo(res.adInfo);
//             GlobalEvent::RefreshMailListEvent();
//         };
//         call.Send();
//     }
//
// The request's session and client version are filled in here. `success` runs even if the screen that asked is gone; the
// screen's own callback, which it calls, knows its owner and drops out by itself.
#pragma once

#include <chrono>

#include "engine/observe/Callback.h"
#include "engine/reflect/Json.h"
#include "engine/time/Task.h"
#include "game/userdata/models/Servers.h"
#include "game/userdata/records/Call.h"

struct HttpResult;

namespace Network {

// The part that is the same whatever the records.
class ServerCall : public std::enable_shared_from_this<ServerCall> {
public:
    virtual ~ServerCall() = default;

    // Goes to the master server instead of the game server.
    bool isSendMaster = false;
    // Another result that is none to tell the player of, but a success.
    eResult accepts = eResult::success;
    // See IsSuccess.
    bool skip_error_popup = false;
    // After this much game time the same is sent again when the server says `tran_error_retry`. Without it that is an
    // error like others.
    std::chrono::milliseconds retry{0};
    // Covers the screen with the blur from the start; otherwise only a retry covers it.
    bool blurs = false;
    // Nobody waits for the reply, so nobody needs to know that none came.
    bool quiet = false;
    // The player gets no further without it: a failure that nobody takes offers to try again.
    bool mustSucceed = false;

    // No usable reply came: none at all, or one that can't be read. Whoever takes this tells the player of it.
    Callback<> broken;
    // Either that or an error, for those who do the same about both.
    Callback<> failed;

protected:
    enum class Outcome { Any, Success, Refused };

    void Post();

private:
    virtual std::string WriteRequest() = 0;
    // Reads the reply. Its result stays as given when the text names none.
    virtual eResult Read(std::string_view json, eResult unnamed) = 0;
    virtual bool IsWhole() const = 0;
    // Calls what the description has for this outcome; false if that is nothing.
    virtual bool Tell(Outcome outcome) = 0;

    void TakeReply(const HttpResult& http);
    void Judge(eResult result);
    void TakeNoReply(const std::string& reason);
    void OfferWayOn(const std::string& text, Callback<> way) const;
    void ShowLoading(bool isShown) const;
    static Task<> ReSend(std::shared_ptr<ServerCall> call);

    const char* mApi = "";
    template <class Req, class Res>
    friend class Call;
};

// The session of the player who is signed in, and what this client is.
std::string SessionId();
ClientVersionInfo ClientVersion();

template <class Req, class Res>
class Call final : public ServerCall {
public:
    Req request;

    // Whether a success has what it is for; otherwise it counts as no usable reply.
    std::function<bool(const Res&)> isWhole;
    Callback<Res&> success;
    // The result is an error, of which the player has been told.
    Callback<Res&> refused;
    // Takes every reply that can be read, whatever its result, in place of all judging.
    Callback<Res&> any;

    void Send() {
        mApi = Req::path;
        std::make_shared<Call>(std::move(*this))->Post();
    }

private:
    std::string WriteRequest() override {
        if constexpr (requires { request.session_id += ""; }) request.session_id = SessionId();
        if constexpr (requires { request.clientVer; }) request.clientVer = ClientVersion();
        if constexpr (requires { request.versionInfo; }) request.versionInfo = ClientVersion();
        return ToJson(request);
    }
    eResult Read(std::string_view json, eResult unnamed) override {
        mReply = Res();
        mReply.result = unnamed;
        ReadJson(typeOf<Res>, &mReply, json);
        return mReply.result;
    }
    bool IsWhole() const override { return !isWhole || isWhole(mReply); }
    bool Tell(Outcome outcome) override {
        auto& callback = outcome == Outcome::Any ? any : outcome == Outcome::Success ? success : refused;
        if (!callback) return false;
        callback(mReply);
        return true;
    }

    Res mReply;
};

}  // namespace Network
