/*
 * Counts down to the deletion of an account and carries out the player's choice to cancel it or
 * log out. SetCancelDeleteAccountPopup sets both clocks; SetTimer, also run by OnUpdate, adds the
 * time passed on the device to the server's time, so a device clock that is set wrong doesn't
 * shift the result.
 */
#include "game/boot/CancelDeleteAccountPopup.h"

#include "game/core/app/GlobalFunces.h"
#include "game/core/app/TimeManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/AccountCalls.h"

using namespace std::chrono;

void CancelDeleteAccountPopup::SetCancelDeleteAccountPopup(DateTime startDate, DateTime endDate, int64_t serverTime,
                                                           Callback<> callback) {
    this->endDate = endDate;
    successCallback = std::move(callback);
    txt_start_date->text =
        LocalizeHelper::Format("회원 탈퇴 신청 일자 : {0}", TextPattern::Format("{0:yyyy.MM.dd}", startDate));
    // Both clocks start one second back, so that SetTimer below finds time passed and writes the
    // text at once. A serverTime of 1000 is stored as 999 and comes back to 1000.
    current_server_time = DateTime(seconds(serverTime - 1));
    current_local_time = Clock::I().Date() - seconds(1);
    SetTimer();
}

void CancelDeleteAccountPopup::SetTimer() {
    if (!current_local_time) return;
    auto passed = TimeManager::TakePassed(*current_local_time);
    if (passed <= seconds(0)) return;
    current_server_time = current_server_time + passed;
    std::string left = TextPattern::Format("D-{0:d} days {0:hh} hour {0:mm} min", endDate - current_server_time);
    txt_end_date->text = LocalizeHelper::Format("탈퇴 처리 완료 일자 : <color=red>{0}</color>", left);
}

void CancelDeleteAccountPopup::OnClickCancel() {
    SetActive(false);
    // If the call fails, it shows a message that leads on.
    Network::SendCancelDeleteAccount(successCallback);
}

void CancelDeleteAccountPopup::OnClickCloseAndLogout() {
    SetActive(false);
    GlobalFunces::I().LogOut();
}
