/*
 * Sends the two calls about the account of the current user id, which is read when the call is
 * made, and reports the result through callbacks.
 */
#include "game/net/AccountCalls.h"

#include "game/core/app/AppManager.h"
#include "game/net/ServerCall.h"
#include "game/net/Session.h"
#include "game/records/calls/AccountCalls.h"
#include "game/userdata/client/UserDataManager.h"

namespace Network {

void SendCreateID(Callback<> successCallback, Callback<> failedCallback) {
    Call<CreateIDReq, CreateIDRes> call;
    call.request.id = UserDataManager::I().user_id;
    call.mustSucceed = true;
    // An earlier attempt may have created the account although its reply was lost.
    call.accepts = eResult::exist_id;
    call.failed = failedCallback;
    // The id is copied, since user_id may have changed by the time the reply comes. createdId is
    // set before successCallback runs, so that the callback can already rely on it.
    call.success = [=, id = call.request.id](auto&) {
        Session::I().createdId = id;
        successCallback();
        AppManager::I().SendAppsFlyerMarketEvent();
    };
    call.Send();
}

void SendCancelDeleteAccount(Callback<> callback) {
    Call<CancelDeleteAccountReq, CancelDeleteAccountRes> call;
    call.request.id = UserDataManager::I().user_id;
    call.mustSucceed = true;
    call.success = [=](auto&) { callback(); };
    call.Send();
}

}  // namespace Network
