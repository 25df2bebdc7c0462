/*
 * Keeps a lock over a content in step with the player's progress. UILinks supplies both the locked
 * state and the message; the state is checked at each showing and again whenever
 * UserState::Changed fires.
 */
#include "game/ui/widgets/ContentsLock.h"

#include "game/core/app/AppManager.h"
#include "game/core/ui/UILinks.h"
#include "game/userdata/client/UserState.h"

void ContentsLock::SetType(eLimitContentsType value) {
    type = int(value);
}

void ContentsLock::OnCreate() {
    // Written once at creation, from the type that is set by then.
    if (txt_message) (*txt_message)->text = UILinks::ShowContentsLockMsg(eLimitContentsType(type));
}

void ContentsLock::OnShow() {
    UserState::Changed.Add(shown, [this] { CheckLock(); });
    CheckLock();
}

void ContentsLock::CheckLock() {
    bool isLocked = UILinks::IsContentsLocked(eLimitContentsType(type));
    for (auto& object : obj_disable_on_acive) {
        if (object) object->SetActive(!isLocked);
    }
    // The lock and the listed objects are opposites: while one is active, the others are not.
    SetActive(isLocked);
}

void ContentsLock::ShowContentsLockMsg() {
    std::string message = UILinks::ShowContentsLockMsg(eLimitContentsType(type));
    if (!message.empty()) AppManager::I().OpenMsgFlow(message);
}
