// Shown to a player whose account is about to be deleted: the time that is left, and the choice to cancel the deletion
// or to sign out. The server doesn't let such a player log in, so the popup counts down with a clock of its own.
#pragma once

#include "engine/ui/Text.h"
#include "game/core/ui/UIBase.h"
#include "game/util/DateTime.h"

class CancelDeleteAccountPopup : public UIBase {
    COMPONENT(CancelDeleteAccountPopup, txt_start_date, txt_end_date)
    ACTIONS(CancelDeleteAccountPopup, OnClickCancel, OnClickCloseAndLogout)

public:
    // `serverTime` is the server's clock in seconds since 1970; `callback` is called once the deletion is cancelled.
    void SetCancelDeleteAccountPopup(DateTime startDate, DateTime endDate, int64_t serverTime, Callback<> callback);

    // Cancels the deletion.
    void OnClickCancel();
    void OnClickCloseAndLogout();

private:
    void OnUpdate() override { SetTimer(); }
    void SetTimer();

    Ref<Text> txt_start_date, txt_end_date;
    DateTime endDate, current_server_time;
    // The device's time when the countdown was last updated; no value until the popup has its dates.
    std::optional<std::chrono::system_clock::time_point> current_local_time;
    Callback<> successCallback;
};
