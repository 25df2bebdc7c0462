#include "game/core/ui/GlobalMsgPopup.h"

#include "game/core/app/AppManager.h"

bool GlobalMsgPopup::IsAsking() const {
    return IsActive() && !mIsAnswered && mShown.IsQuestion();
}

void GlobalMsgPopup::Open(GlobalMsg msg) {
    bool isQuestion = msg.IsQuestion();
    mWaiting.push_back({std::move(msg), isQuestion});
    if (!IsAsking()) ShowNext();
}

void GlobalMsgPopup::ShowNext() {
    std::erase_if(mWaiting, [](auto& waiting) { return waiting.wasQuestion && !waiting.msg.IsQuestion(); });
    if (mWaiting.empty()) return;
    mShown = std::move(mWaiting.front().msg);
    mWaiting.pop_front();
    mIsAnswered = false;

    mMsg->text = mShown.desc;
    isPossibleBackBtnEvent = mShown.isPossibleBackBtnEvent;
    btn_bg_close->SetInteractable(isPossibleBackBtnEvent);
    mPendingObj->SetActive(mShown.isPending);
    mBtnRootObj->SetActive(!mShown.btns.empty());
    Ref<Button> buttons[] = {mBtn1, mBtn2};
    for (size_t i = 0; i < std::size(buttons); ++i) {
        bool isUsed = i < mShown.btns.size();
        buttons[i]->SetActive(isUsed);
        if (isUsed) buttons[i]->SetText(mShown.btns[i].label);
    }

    if (mShown.isTop) SetAsLastSibling();
    SetActive(true);
    // It may have been shown before, below screens that were opened since.
    AppManager::I().PushOpenStack(*this);
}

void GlobalMsgPopup::SetDesc(const std::string& desc) {
    if (IsAsking() && !mWaiting.empty()) {
        mWaiting.back().msg.desc = desc;
    } else {
        mMsg->text = desc;
    }
}

void GlobalMsgPopup::Close() {
    if (IsAsking() && !mWaiting.empty()) {
        mWaiting.pop_back();
    } else {
        SetActive(false);
    }
}

void GlobalMsgPopup::OnClickBtn(int index) {
    mIsAnswered = true;
    // The action may open the next message.
    auto action = mShown.btns.at(size_t(index)).action;
    if (action) {
        action();
    } else {
        SetActive(false);
    }
}

void GlobalMsgPopup::OnHide() {
    UIBase::OnHide();
    if (!mWaiting.empty()) life.Run(ShowWaiting(this));
}

// In the next frame, so that whoever closed the message can open another one first.
Task<> GlobalMsgPopup::ShowWaiting(GlobalMsgPopup* self) {
    co_await NextFrame();
    if (!self->IsActive()) self->ShowNext();
}
