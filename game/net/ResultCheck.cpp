/*
 * Turns a result code into a verdict and a message. IsSuccess is the one function here that acts
 * on the player's screen: it picks a popup, a toast, a reconnect or silence by the code. LeadsOn,
 * EndsSession and IsAlreadyDone only classify codes and show nothing, so callers can ask them
 * after IsSuccess has returned false.
 */
#include "game/net/ResultCheck.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/net/Reconnect.h"
#include "game/records/Result.h"
#include "game/tables/TableMgr.h"
#include "game/tables/TextTables.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

static Shared<const tc_error> ErrorRow(eResult result) {
    return TableMgr::Get<tc_error>(int(result));
}

std::string Network::ErrorText(eResult result) {
    // A code without a row in the table still gets a text, which names its number.
    if (auto row = ErrorRow(result)) return LocalizeHelper::GetText(row->MESSAGE);
    return LocalizeHelper::Format("알 수 없는 에러입니다.<br>(error code : {0})", int(result));
}

static void ErrPopup(eResult result) {
    AppManager::I().OpenMsgBox(Network::ErrorText(result));
}

static void ErrFlow(eResult result) {
    // The toast is only for codes without a row; an error with its own text opens the message box
    // here as well.
    if (ErrorRow(result)) return ErrPopup(result);
    AppManager::I().OpenMsgFlow(Network::ErrorText(result));
}

static void MissMatchVersion() {
    AppManager::I().OpenGlobalUI_BtnMsg2("클라이언트 버전이 맞지 않습니다.<br> 스토어로 이동하시겠습니까?", "예",
                                         &GlobalFunces::GoStore, "아니오", &GlobalFunces::AppQuit, true, false);
}

static void MissMatchResourceVersion() {
    auto goPatch = [] {
        AppManager::I().GamePause();
        GlobalFunces::I().GoPatchScene();
    };
    AppManager::I().OpenGlobalUI_BtnMsg1("추가리소스 다운로드가 있습니다<br> 초기화면으로 이동합니다", "확인", goPatch,
                                         true, false);
}

bool Network::IsSuccess(eResult result, bool skip_error_popup) {
    switch (result) {
        case eResult::success:
        case eResult::create_id:
            // `create_id` passes as a success, so a caller who must tell it from `success` has to
            // compare the result himself.
            return true;
        // For these results the caller repeats the call or informs the player.
        case eResult::tran_error_retry:
        case eResult::invalid_request_not_show_popup:
        case eResult::regist_delete_account_user:
        case eResult::season_rank_already_result:
            break;
        case eResult::missmatch_client_version:
            MissMatchVersion();
            break;
        case eResult::missmatch_resource_version:
            MissMatchResourceVersion();
            break;
        case eResult::expired_session_id:
            // Several calls may fail with an ended session at once. ForceDisconnectPopup ignores
            // repeats, so the player gets one message.
            ForceDisconnectPopup(LocalizeHelper::GetText("장시간 부재중으로 인해 재연결을 시도합니다."), true);
            break;
        case eResult::invalid_session_id:
        case eResult::already_manual_session:
            ForceDisconnectPopup(ErrorText(result), true);
            break;
        case eResult::max_subscription_day:
            // This error opens the message box even with `skip_error_popup`.
            ErrPopup(result);
            break;
        case eResult::not_enough_player:
            ResourceInfoExtension::IsNotEnoughResource(eSubTypeResource::player_card, 1);
            break;
        case eResult::invalid_data:
        case eResult::not_enough_equipment:
        case eResult::not_enough_resource:
        case eResult::not_enough_item:
        case eResult::not_enough_diamond:
        case eResult::not_enough_stat_point:
        case eResult::not_enough_skill:
            // These go through ErrFlow whatever `skip_error_popup` says.
            ErrFlow(result);
            break;
        default:
            // The flag matters only for codes without a row: an unlisted 999 becomes a toast with
            // it and a message box without it.
            skip_error_popup ? ErrFlow(result) : ErrPopup(result);
    }
    return false;
}

bool Network::LeadsOn(eResult result) {
    // These must stay the codes whose messages in IsSuccess change the scene or leave for the
    // store. After a failed login, Reconnect.cpp relies on this to open no second message over
    // them.
    return result == eResult::missmatch_client_version || result == eResult::missmatch_resource_version;
}

bool Network::EndsSession(eResult result) {
    using enum eResult;
    // The same three codes make IsSuccess call ForceDisconnectPopup. A new one has to be added in
    // both places.
    return result == expired_session_id || result == invalid_session_id || result == already_manual_session;
}

bool Network::IsAlreadyDone(eResult result) {
    using enum eResult;
    static constexpr eResult results[] = {
        not_have_reward,        mail_already_opened,          mail_not_have_reward,        mail_invalid_uniqueid,
        quest_already_rewarded, quest_condition_not_complete, not_have_season_pass_reward, invalid_expedition,
        not_enough_equipment};
    // A code that isn't listed counts as a real failure. `not_enough_equipment` is listed, though
    // IsSuccess also shows a message for it.
    return std::ranges::count(results, result) > 0;
}
