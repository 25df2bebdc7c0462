/*
 * Changes the player's own profile, fetches another player's, and requests the deletion of the
 * account. New values are taken from the replies, not from the arguments, so the user record holds
 * what the server accepted.
 */
#include "game/net/ProfileCalls.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/ui/UILinks.h"
#include "game/net/NetLinks.h"
#include "game/net/ServerCall.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/UserDataManager.h"

namespace Network {

Sent<ChangeNickRes> SendChangeNick(const std::string& change_nick) {
    Call<ChangeNickReq, ChangeNickRes> call({.change_nick = change_nick});
    call.isWhole = [](auto& res) { return !res.change_nick.empty(); };
    call.success = [](auto& res) {
        auto& user = User();
        // This must read the old count before the reply overwrites it: the event is sent at a
        // count of 0, so only for the first change of name.
        if (user.nick_change_count == 0) AppManager::I().SendAppsFlyerAdsEvent("af_nickname", {{"nickname", "1"}});
        Merge(res.resourceInfos, res.questUpdateInfo);
        user.nick = res.change_nick;
        user.nick_change_count = res.nick_change_count;
        // The event carries no name, so it comes after the user record has the new one.
        GlobalEvent::RefreshConnectChatEvent();
    };
    return call.Send();
}

Sent<ChangeIntroduceRes> SendChangeIntroduce(const std::string& change_introduce) {
    Call<ChangeIntroduceReq, ChangeIntroduceRes> call({.change_introduce = change_introduce});
    call.success = [](auto& res) { User().introduce = res.change_introduce; };
    return call.Send();
}

Sent<ProfileReply> SendTargetUserInfo(int64_t target_uid, Shared<ClanMemberInfo> info, bool clan) {
    Call<SelectTargetUserInfoReq, ProfileReply> call({.target_user_uid = target_uid}, {.unguarded = true});
    call.isWhole = [](auto& res) { return bool(res.user); };
    // `here` is taken when the request is sent. If that life has ended before the reply comes, the
    // profile doesn't open.
    call.success = [=, here = AppManager::I().here.GetLife()](auto& res) {
        if (here.Goes()) NetLinks::ShowProfile(res.user, info, clan);
    };
    return call.Send();
}

Sent<RegistDeleteAccountRes> SendRegistDeleteAccount() {
    Call<RegistDeleteAccountReq, RegistDeleteAccountRes> call;
    call.success = [](auto&) { GlobalFunces::I().LogOut(); };
    return call.Send();
}

// The variable exists only for its initializer, which registers the answer at static
// initialization, so screens can ask for a profile through UILinks without including this code.
[[maybe_unused]] static const bool joined =
    UILinks::SendTargetUserInfo.Answer([](int64_t uid) { SendTargetUserInfo(uid); });

}  // namespace Network
