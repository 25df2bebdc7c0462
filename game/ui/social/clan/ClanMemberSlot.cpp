/*
 * Fills one list row in either of two forms. SetInfo stores the record and draws the member form;
 * ShowAsRequest then swaps obj_info for the buttons in obj_btn, so it has to run after SetInfo.
 * SetInfo also sets each part that ShowAsRequest toggles, which lets a row go back from applicant
 * to member.
 */
#include "game/ui/social/clan/ClanMemberSlot.h"

#include "game/core/app/TimeManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/net/ProfileCalls.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/ClanExtension.h"

static std::string GetLastLoginDateStr(int64_t date) {
    constexpr int64_t hour = 60, day = 24 * hour, onlineMinutes = 5;
    if (date <= 0) return "";
    // Both times are in seconds and divisions round down: 7300 seconds are 121 minutes, which
    // reads as 2 hours.
    int64_t minutes = (TimeManager::I().GetUnixServerTime() - date) / 60;
    if (minutes >= 365 * day) return "";
    // A date slightly ahead of the server's clock gives a negative number, which also counts as
    // online.
    if (minutes < onlineMinutes) return "<color=#64FA64>" + LocalizeHelper::GetText("접속중") + "</color>";
    std::string ago = minutes < hour  ? LocalizeHelper::Format("{0}분 전", minutes)
                      : minutes < day ? LocalizeHelper::Format("{0}시간 전", minutes / hour)
                                      : LocalizeHelper::Format("{0}일 전", minutes / day);
    return "<color=#787878>" + ago + "</color>";
}

void ClanMemberSlot::SetInfo(const Shared<ClanMemberInfo>& info) {
    clanMemberInfo = info;
    Host().name = fmt::format("member_{}", info->user_uid);
    playerIcon->SetPlayerIcon(info->user_uid, info->viewInfo ? *info->viewInfo : UserViewInfo{});
    txt_nick->text = info->nick;
    txt_last_login->text = GetLastLoginDateStr(info->last_login_date);
    txt_grade->text = ClanExtension::GetClanGrade(info->member_grade);
    obj_grade->SetActive(info->member_grade == eClanMemberGrade::master);
    obj_contribution->SetActive(info->clan_uid == UserDataManager::I().MyClanUid);
    txt_contribution->text = UICommonMethod::GetResourceUnit(info->contribute);
    obj_info->SetActive(true);
    obj_btn->SetActive(false);
}

void ClanMemberSlot::ShowAsRequest(Callback<bool> answer) {
    mAnswer = std::move(answer);
    obj_grade->SetActive(false);
    obj_info->SetActive(false);
    obj_btn->SetActive(true);
}

void ClanMemberSlot::OnClickMemberInfo() {
    // Entries without a positive uid have no profile to ask for.
    if (clanMemberInfo->user_uid > 0) Network::SendTargetUserInfo(clanMemberInfo->user_uid, clanMemberInfo, true);
}
