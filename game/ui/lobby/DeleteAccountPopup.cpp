#include "engine/ui/Text.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/ProfileCalls.h"
#include "game/ui/widgets/LoadingCover.h"

// Requests the deletion of the account and signs the player out. During the grace period, signing in again offers to
// cancel the deletion.
class DeleteAccountPopup : public UIBase {
    COMPONENT(DeleteAccountPopup, txt_desc)
    ACTIONS(DeleteAccountPopup, SendDeleteAccount)

public:
    void SendDeleteAccount() { shown.Run(Send()); }

private:
    static Task<> Send() {
        LoadingCover cover(LoadingUIChecker::ActiveLoadingGlobalUIEvent);
        // Signing out takes a moment and needs the cover until then.
        if (co_await Network::SendRegistDeleteAccount()) cover.Keep();
    }

    void OnShow() override {
        constexpr int graceDays = 7;
        UIBase::OnShow();
        txt_desc->text = LocalizeHelper::Format(
            "회원탈퇴를 신청합니다. 회원탈퇴는 <color=#FA4646>{0}일</color> 뒤에 완료되며,<br>처리 기간 내 접속하여 "
            "탈퇴를 취소할 수 있습니다.<br><br>회원탈퇴가 완료되면 모든 게임 정보가 삭제되며,<br><color=#FA4646>복구가 "
            "불가능합니다.</color>",
            graceDays);
    }

    Ref<Text> txt_desc;
};
