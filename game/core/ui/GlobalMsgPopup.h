// The one message box of the game, which works in every scene. A new message takes the place of the one that is shown,
// unless that one is a question: whoever asked it waits for the answer, so the new message waits too. Equal questions
// are shown only once, and a question whose owner has been destroyed is dropped.
#pragma once

#include <deque>

#include "engine/ui/Button.h"
#include "game/core/ui/GlobalMsg.h"
#include "game/core/ui/UIBase.h"

class GlobalMsgPopup : public UIBase {
    COMPONENT(GlobalMsgPopup, mMsg, mBtn1, mBtn2, btn_bg_close, mPendingObj, mBtnRootObj)
    ACTIONS(GlobalMsgPopup, OnClickBtn)

public:
    // Shows a message, or queues it behind an open question. Returns an empty handle if the same question is already
    // open or queued and its answer isn't shared.
    MsgHandle Open(GlobalMsg msg);
    // The message that was opened last, for callers that kept no handle.
    MsgHandle Last() const;
    // Closes the box and forgets all that wait.
    void Clear();

    void OnClickBtn(int index);

protected:
    void OnHide() override;

private:
    struct Entry {
        int64_t id = 0;
        GlobalMsg msg;
        bool wasQuestion = false;
    };

    // ---- What handles do ----

    friend class MsgHandle;
    // Null once the message is neither shown nor waiting.
    Entry* Find(int64_t id);
    void Close(int64_t id);
    void SetDesc(int64_t id, const std::string& desc);
    void Replace(int64_t id, GlobalMsg msg);

    bool IsAsking() const;
    bool IsAskedAlready(const GlobalMsg& question) const;
    // Removes the queued messages that share the shown message's answer, and returns their actions for this button.
    std::vector<Callback<>> TakeSharers(size_t btn);
    void ShowNext();
    void Show();
    void ShowText(const std::string& desc);
    static Task<> ShowWaiting(GlobalMsgPopup* self);

    Ref<Text> mMsg;
    Ref<Button> mBtn1, mBtn2, btn_bg_close;
    Ref<Object> mPendingObj, mBtnRootObj;

    Entry mShown;
    bool mIsAnswered = false;
    std::deque<Entry> mWaiting;
    int64_t mLastId = 0;
};
