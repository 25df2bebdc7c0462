/*
 * Tells whether a message asks something and whether two read alike, and passes what handles do on
 * to the one message box, by id. The box looks the id up among its shown and waiting messages.
 */
#include "game/core/ui/GlobalMsg.h"

#include "game/core/app/AppManager.h"
#include "game/core/ui/GlobalMsgPopup.h"

bool GlobalMsg::IsQuestion() const {
    return std::ranges::any_of(btns, [](const Btn& btn) { return bool(btn.action); });
}

bool GlobalMsg::SaysSameAs(const GlobalMsg& other) const {
    return desc == other.desc && std::ranges::equal(btns, other.btns, {}, &Btn::label, &Btn::label);
}

static GlobalMsgPopup* Box() {
    // Null while there is no AppManager, so a handle does nothing then instead of failing.
    return AppManager::Exists() ? AppManager::I().MsgPopup() : nullptr;
}

bool MsgHandle::IsOpen() const {
    return Box() && Box()->Find(mId);
}

void MsgHandle::Close() const {
    if (Box()) Box()->Close(mId);
}

void MsgHandle::SetDesc(const std::string& desc) const {
    if (Box()) Box()->SetDesc(mId, desc);
}

void MsgHandle::Replace(GlobalMsg msg) const {
    if (Box()) Box()->Replace(mId, std::move(msg));
}
