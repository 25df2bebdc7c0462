/*
 * Shows when the deletion of the account was requested and how long is left until it is final,
 * with the choice to cancel it or to log out. The setup stores a server time and a local time, and
 * SetTimer moves the first on by what passed on the second.
 */
#include "game/ui/lobby/CancelDeleteAccountPopup.h"

#include "game/core/app/GlobalFunces.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/AccountCalls.h"

using namespace std::chrono;

static std::string Fill(const std::string& text, const std::string& value) {
    return fmt::format(fmt::runtime(LocalizeHelper::GetText(text)), value);
}

void CancelDeleteAccountPopup::SetCancelDeleteAccountPopup(DateTime startDate, DateTime endDate, int64_t serverTime,
                                                           Callback<> callback) {
    this->endDate = endDate;
    successCallback = std::move(callback);
    auto day = startDate.YearMonthDay();
    txt_start_date->text = Fill("회원 탈퇴 신청 일자 : {0}", fmt::format("{:04}.{:02}.{:02}", int(day.year()),
                                                                         unsigned(day.month()), unsigned(day.day())));
    // Both clocks start a second early, so the SetTimer below passes its one-second check and
    // draws at once, with the server time back at serverTime.
    current_server_time = DateTime(seconds(serverTime - 1));
    current_local_time = Clock::I().Date() - seconds(1);
    SetTimer();
}

void CancelDeleteAccountPopup::SetTimer() {
    if (!current_local_time) return;
    auto now = Clock::I().Date();
    auto elapsed = now - *current_local_time;
    if (elapsed < seconds(1)) return;
    current_server_time = current_server_time + duration_cast<DateTime::Span>(elapsed);
    current_local_time = now;
    // Never below zero. With 50 hours and 30 minutes left, the text reads D-2 days 02 hour 30 min.
    hh_mm_ss left(std::max(endDate - current_server_time, DateTime::Span(0)));
    txt_end_date->text = Fill("탈퇴 처리 완료 일자 : <color=red>{0}</color>",
                              fmt::format("D-{} days {:02} hour {:02} min", left.hours().count() / 24,
                                          left.hours().count() % 24, left.minutes().count()));
}

void CancelDeleteAccountPopup::OnClickCancel() {
    SetActive(false);
    // A failure is told of with a way on.
    Network::SendCancelDeleteAccount(successCallback);
}

void CancelDeleteAccountPopup::OnClickCloseAndLogout() {
    SetActive(false);
    GlobalFunces::I().LogOut();
}
