#include "game/ui/social/chat/AlarmChatManager.h"

#include "engine/time/Clock.h"
#include "engine/ui/Text.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/UIBase.h"
#include "game/userdata/client/UserDataManager.h"

// The banner. It stays off the stack of open screens, so the back key goes to the screen below it.
class AlarmPopup : public UIBase {
    COMPONENT(AlarmPopup, txt_msg)

public:
    static constexpr const char* path = "01_Contents/UI/MainUI/RES/Bundle/Prefab/AlarmPopup";

    void SetInfo(const std::string& msg) { txt_msg->text = msg; }
    void CloseUI() override { SetActive(false); }

private:
    void OnShow() override {}
    void OnHide() override {}

    Ref<Text> txt_msg;
};

static constexpr size_t maxWaiting = 10;
static constexpr double shownSeconds = 4.5;

void AlarmChatManager::AddAlram(int64_t sender_uid, std::string text) {
    if (mWaiting.size() >= maxWaiting || UserDataManager::I().IsChatBlockUser(sender_uid)) return;
    mWaiting.push_back({sender_uid, std::move(text)});
}

void AlarmChatManager::Process() {
    double now = Clock::I().RealNow();
    if (mShownSince) {
        if (now - *mShownSince <= shownSeconds) return;
        mShownSince.reset();
        return AppManager::I().CloseUI(AlarmPopup::path);
    }
    if (mWaiting.empty()) return;
    AlarmInfo alarm = std::move(mWaiting.front());
    mWaiting.pop_front();
    // The sender may have been blocked while the announcement waited.
    if (UserDataManager::I().IsChatBlockUser(alarm.sender_uid)) return;
    if (auto* popup = AppManager::I().OpenUI<AlarmPopup>(AlarmPopup::path)) popup->SetInfo(alarm.msg);
    mShownSince = now;
}
