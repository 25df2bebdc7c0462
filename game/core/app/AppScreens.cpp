// The part of AppManager that opens screens and messages.
#include "game/core/app/AppManager.h"

#include "engine/device/Log.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/app/GlobalFunces.h"
#include "game/core/assets/MonoPoolMgr.h"
#include "game/core/ui/CompleteMainQuestPopup.h"
#include "game/core/ui/GlobalFlowPopup.h"
#include "game/core/ui/GlobalMsgPopup.h"
#include "game/core/ui/PowerInfoPopup.h"
#include "game/core/ui/RollingMsgPopup.h"
#include "game/core/ui/UIManager.h"

UIManager* AppManager::mUIManager() const {
    return GetSceneMgr<UIManager>();
}

// ---- Screens ----

UIBase* AppManager::OpenScreen(const std::string& path, bool isBuiltin, UIRootLayer rootType, bool openTop,
                               bool closeOther) {
    // Every call looks the manager up again, because it belongs to a scene and may be gone by the
    // next call.
    UIManager* manager = mUIManager();
    if (!manager) return nullptr;
    // The others must close before the new screen opens, or it would be closed along with them.
    if (closeOther) manager->CloseAllUI();
    return manager->OpenUI(path, isBuiltin, rootType, openTop);
}

UIBase* AppManager::FindScreen(const std::string& path) const {
    UIManager* manager = mUIManager();
    return manager ? manager->GetOpenUI(path) : nullptr;
}

void AppManager::OpenLater(const std::string& path, UIRootLayer layer) {
    // The lambda keeps copies of the path and the layer, because it may run frames later, when the
    // caller's string is gone.
    OpenLater(path, [=, this] { OpenUI(path, false, layer); });
}

void AppManager::OpenUIBot(const std::string& path) {
    OpenUI(path, false, UIRootLayer::Bottom);
}

void AppManager::OpenUITop(const std::string& path) {
    OpenUI(path, false, UIRootLayer::Top);
}

void AppManager::OpenUICloseOtherUI(const std::string& path, UIRootLayer layer) {
    // A screen can be kept while hidden, so finding it isn't enough: only one that is active
    // counts as open and is closed. A hidden one is opened again, and the others close first.
    UIBase* open = GetOpenUI(path);
    if (open && open->IsActive()) {
        CloseUI(path);
    } else {
        OpenUI(path, false, layer, true, true);
    }
}

void AppManager::CloseUI(const std::string& path) {
    // Without a UIManager there is no screen to close, so this and the similar calls below do
    // nothing in the first scenes.
    if (UIManager* manager = mUIManager()) manager->CloseUI(path);
}

void AppManager::CloseAllUI() {
    if (UIManager* manager = mUIManager()) manager->CloseAllUI();
}

void AppManager::LeaveAllUI() {
    if (UIManager* manager = mUIManager()) manager->LeaveAllUI();
}

void AppManager::InterruptAllUI() {
    // The line is told before the screens close. The scope ends last, and even where LeaveAllUI
    // finds no manager, so that replies bound to `here` can't open a screen over the fight.
    line.Interrupt();
    LeaveAllUI();
    here.End();
}

void AppManager::CloseUILast(bool mayClose) {
    // With a manager the whole decision is left to it, a false `mayClose` included; what follows
    // runs only without one.
    if (UIManager* manager = mUIManager()) return manager->CloseUILast(mayClose);
    // The first scenes have no UIManager, but may show a message.
    auto* popup = MsgPopup();
    // Nothing is refused aloud here: if one of these conditions fails, the message simply stays.
    if (mayClose && popup && popup->IsActive() && popup->isPossibleBackBtnEvent) popup->CloseUI();
}

void AppManager::PushOpenStack(UIBase& ui) {
    // A screen shown in a scene without a UIManager isn't recorded in any stack.
    if (UIManager* manager = mUIManager()) manager->PushOpenStack(ui);
}

void AppManager::PopOpenStack(UIBase& ui) {
    if (UIManager* manager = mUIManager()) manager->PopOpenStack(ui);
}

int AppManager::GetActiveUICount() const {
    UIManager* manager = mUIManager();
    // A message box in the first scenes isn't counted: without a manager the result is 0.
    return manager ? manager->GetActiveUICount() : 0;
}

void AppManager::ResetUICanvas() {
    if (UIManager* manager = mUIManager()) manager->ResetUICanvas();
}

// ---- The message box ----

GlobalMsgPopup* AppManager::MsgPopup() const {
    return mGlobalMsgPopup ? mGlobalMsgPopup->Get<GlobalMsgPopup>() : nullptr;
}

MsgHandle AppManager::OpenGlobalMsg(GlobalMsg msg) {
    // The message is moved only on the path that returns, so its text is still there for the
    // warning below. The empty handle tells callers such as Confirm that nothing is open.
    if (auto* popup = MsgPopup()) return popup->Open(std::move(msg));
    Log::Warning("not shown: {}", msg.desc);
    return {};
}

MsgHandle AppManager::OpenGlobalUI_BtnMsg1(const std::string& desc, const std::string& btnLabel, Callback<> btnAction,
                                           bool isTop, bool isPossibleBackBtnEvent) {
    return OpenGlobalMsg({.desc = desc,
                          .btns = {{btnLabel, std::move(btnAction)}},
                          .isTop = isTop,
                          .isPossibleBackBtnEvent = isPossibleBackBtnEvent});
}

MsgHandle AppManager::OpenGlobalUI_BtnMsg2(const std::string& desc, const std::string& btnLabel1, Callback<> btnAction1,
                                           const std::string& btnLabel2, Callback<> btnAction2, bool isTop,
                                           bool isPossibleBackBtnEvent) {
    return OpenGlobalMsg({.desc = desc,
                          .btns = {{btnLabel1, std::move(btnAction1)}, {btnLabel2, std::move(btnAction2)}},
                          .isTop = isTop,
                          .isPossibleBackBtnEvent = isPossibleBackBtnEvent});
}

MsgHandle AppManager::OpenMsgBox(const std::string& desc) {
    // No action is given, so the button has only the closing to do.
    return OpenGlobalUI_BtnMsg1(desc, "확인");
}

MsgHandle AppManager::OpenGlobalUI_Pending(const std::string& desc, bool isTop, bool isPossibleBackBtnEvent) {
    return OpenGlobalMsg(
        {.desc = desc, .isPending = true, .isTop = isTop, .isPossibleBackBtnEvent = isPossibleBackBtnEvent});
}

MsgHandle AppManager::OfferWayOn(const std::string& desc, const std::string& btnLabel, Callback<> way) {
    // The back key is shut out because it would take the message away without calling `way`, and
    // the player would be stuck behind the error.
    return OpenGlobalMsg({.desc = desc,
                          .btns = {{.label = btnLabel, .action = std::move(way), .closes = true}},
                          .isPossibleBackBtnEvent = false,
                          .isAnswerShared = true});
}

Task<bool> AppManager::Confirm(std::string desc, std::string yes, std::string no) {
    // This scope ends with the task, which closes the question if nobody waits for the answer any more.
    Scope asker;
    // The buttons and this task share one answer: each button's action holds a copy of it, and
    // setting that copy wakes the co_await at the end.
    Answer<bool> answer;
    // This lambda may capture by reference because it is used only before the task first waits.
    // The inner action outlives that moment inside the message, so it copies what it needs. With
    // the default labels, a tap on "확인" sets true and one on "취소" sets false.
    auto btn = [&](const std::string& label, bool choice) {
        return GlobalMsg::Btn{
            .label = label, .action = {asker, [answer, choice] { answer.Set(choice); }}, .closes = true};
    };
    // Only the two buttons set the answer, so the back key may not close the question: the task
    // would go on waiting.
    MsgHandle question =
        OpenGlobalMsg({.desc = desc, .btns = {btn(yes, true), btn(no, false)}, .isPossibleBackBtnEvent = false});
    // If the question wasn't opened, no button can ever answer, and waiting would never end. This
    // happens when there is no message box or the same question is already open.
    if (!question.IsOpen()) co_return false;
    co_return co_await answer.Get();
}

void AppManager::OpenGlobalUI_BtnMsg0(const std::string& desc, bool isPossibleBackBtnEvent) {
    auto* popup = MsgPopup();
    // A message without buttons is opened only over one that is showing; if the box is closed, it
    // stays closed.
    if (popup && popup->IsActive()) popup->Open({.desc = desc, .isPossibleBackBtnEvent = isPossibleBackBtnEvent});
}

void AppManager::GlobalUIBtnMsg_RefleshDesc(const std::string& desc) {
    if (auto* popup = MsgPopup()) popup->Last().SetDesc(desc);
}

void AppManager::CloseGlobalMsg() {
    if (auto* popup = MsgPopup()) popup->Last().Close();
}

void AppManager::ClearGlobalMsgs() {
    if (auto* popup = MsgPopup()) popup->Clear();
}

// ---- Notes that close by themselves ----

// Shows a note in front of the others. If all copies are in use, the oldest shows the new contents for the rest of its
// time. Returns false if the note can't be loaded.
template <class Note, class... Contents>
static bool ShowNote(const Contents&... contents) {
    Note* note = MonoPoolMgr::I().Rent<Note>(Note::path, eMonoPoolGenType::useOldest);
    if (!note) return false;
    // A note without contents, such as CompleteMainQuestPopup, needs no Show method: the call
    // isn't even compiled for it.
    if constexpr (sizeof...(contents) > 0) note->Show(contents...);
    note->Host().SetAsLastSibling();
    // Activated last, so that the note appears with its new contents and not with those of its
    // previous use.
    note->SetActive(true);
    return true;
}

void AppManager::OpenGlobalFlowUI(const std::string& desc, float delay) {
    // If the note can't be loaded, the text goes to the message box instead, where it stays until
    // the player closes it. The other notes below are just left out in that case.
    if (!ShowNote<GlobalFlowPopup>(desc, delay)) OpenMsgBox(desc);
}

void AppManager::OpenMsgFlow(const std::string& desc) {
    OpenGlobalFlowUI(desc, 0.5f);
}

void AppManager::OpenRollingMsgUI(const std::string& desc) {
    ShowNote<RollingMsgPopup>(desc);
}

void AppManager::OpenPowerInfoFlowUI(const std::string& power, const std::string& diff, bool up) {
    ShowNote<PowerInfoPopup>(power, diff, up);
}

void AppManager::CompleteMainQuest() {
    ShowNote<CompleteMainQuestPopup>();
}

void AppManager::OnCloseStageUI() {
    GlobalEvent::OpenStageFailedUI(false);
}

void AppManager::OnClickLink(const std::string& url) {
    GlobalFunces::OpenUrl(url);
}
