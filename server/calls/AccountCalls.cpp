// Creating an account, logging in, and deleting the account.
#include "game/records/calls/AccountCalls.h"

#include "server/Calls.h"
#include "server/chat/ChatTicket.h"

static CreateIDRes CreateID(Realm& realm, const CreateIDReq& request) {
    if (request.id.empty() || request.id.size() > 200) throw Refusal{eResult::invalid_id};
    if (realm.FindAccount(request.id)) throw Refusal{eResult::exist_id};
    return {.id = realm.CreateAccount(request.id).id};
}

using Login = LoginRes<UserInfo>;

// A reply whose result says why this account can't log in; `success` if it can.
static Login Refuse(Realm& realm, const Account& account) {
    Login reply;
    reply.unix_server_time = realm.Now();
    if (account.ban && realm.Today() < account.ban->endDate) {
        reply.result = eResult::banned_user;
        reply.banned_user_msg = account.ban->message;
        reply.banEndDate = account.ban->endDate;
    } else if (account.deletion) {
        reply.result = eResult::regist_delete_account_user;
        reply.deleteAccountStartDate = account.deletion->registDate;
        reply.banEndDate = account.deletion->endDate;
    }
    return reply;
}

static Login LogIn(Realm& realm, const LoginReq& request) {
    if (realm.operation.maintenance) throw Refusal{eResult::server_maintenance};
    realm.CheckVersion(request.clientVer);
    realm.CheckResources(request.clientVer);
    auto* account = realm.FindAccount(request.id);
    if (!account) throw Refusal{eResult::invalid_id};
    auto reply = Refuse(realm, *account);
    if (reply.result != eResult::success) return reply;

    realm.BeginDay(*account);
    auto& user = *account->user;
    DateTime last{std::chrono::seconds(user.last_login_date)};
    reply.firstLogin = user.last_login_date == 0;
    // A new player sees the opening story, which the day's notices would cover.
    reply.today_login = !reply.firstLogin && last.Date() != realm.Today().Date();
    reply.user = account->user;
    reply.chatBlockList = account->chatBlockList;
    reply.idleRewardResult = std::make_shared<RewardResult>();

    // These handlers need the date of the previous login, so it is only updated after them.
    Caller caller(realm, *account);
    Hook<Replying<Login>>::Raise(caller, {reply});
    caller.Settle();
    user.last_login_date = realm.Now();
    realm.StartSession(*account);
    reply.chat_server_url = realm.address + "/chat?ticket=" + ChatTicketOf(*account);
    return reply;
}

// ---- The end of an account ----

static RegistDeleteAccountRes RegistDeleteAccount(Caller& caller, const RegistDeleteAccountReq&) {
    DateTime today = caller.realm.Today();
    auto wait = std::chrono::days(caller.realm.operation.deletionDays);
    caller.account.deletion = std::make_shared<DeleteAccountInfo>(today, today + wait);
    caller.user.session_id.clear();
    RegistDeleteAccountRes reply;
    Hook<Replying<RegistDeleteAccountRes>>::Raise(caller, {reply});
    return reply;
}

static CancelDeleteAccountRes CancelDeleteAccount(Realm& realm, const CancelDeleteAccountReq& request) {
    auto* account = realm.FindAccount(request.id);
    if (!account) throw Refusal{eResult::invalid_id};
    account->deletion = nullptr;
    return {};
}

static const Calls calls{CreateID, LogIn, RegistDeleteAccount, CancelDeleteAccount};
