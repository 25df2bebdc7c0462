// Shown to a player whose account is about to be deleted: how long it still is there, and two ways out. The server lets
// nobody in who stands here, so the popup counts on with a clock of its own.
#pragma once

#include "engine/ui/Text.h"
#include "game/core/ui/UIBase.h"
#include "game/core/util/DateTime.h"

class CancelDeleteAccountPopup : public UIBase {
    COMPONENT(CancelDeleteAccountPopup, txt_start_date, txt_end_date)
    ACTIONS(CancelDeleteAccountPopup, OnClickCancel, OnClickCloseAndLogout)

public:
    // `serverTime` is the server's clock in seconds since 1970; `callback` follows once the deletion is taken back.
    void SetCancelDeleteAccountPopup(DateTime startDate, DateTime endDate, int64_t serverTime, Callback<> callback);

    // Takes the deletion back.
    void OnClickCancel();
    void OnClickCloseAndLogout();

private:
    void OnUpdate() override { SetTimer(); }
    void SetTimer();

    Ref<Text> txt_start_date, txt_end_date;
    DateTime endDate, current_server_time;
    // The device's clock when the text was last written; nothing before there is one to write.
    std::optional<std::chrono::system_clock::time_point> current_local_time;
    Callback<> successCallback;
};
