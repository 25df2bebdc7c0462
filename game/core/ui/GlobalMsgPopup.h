// The one message box of the game, which works in every scene. A new message takes the place of the one that is shown,
// unless that one is a question: whoever asked it waits for the answer, so the new message waits too. A question whose
// asker has gone meanwhile is no longer put.
#pragma once

#include <deque>

#include "engine/ui/Button.h"
#include "game/core/ui/UIBase.h"

struct GlobalMsg {
    struct Btn {
        std::string label;
        // Closes the message itself if it should close. Without an action, or when its owner is gone, the button does.
        Callback<> action;
    };

    std::string desc;
    std::vector<Btn> btns = {};  // up to two
    // Something is under way: a sign turns in place of the buttons.
    bool isPending = false;
    // In front of what else the global canvas shows.
    bool isTop = true;
    // Whether the back key and a touch beside the box close it.
    bool isPossibleBackBtnEvent = true;

    // Whether somebody waits for an answer.
    bool IsQuestion() const {
        return std::ranges::any_of(btns, [](const Btn& btn) { return bool(btn.action); });
    }
};

class GlobalMsgPopup : public UIBase {
    COMPONENT(GlobalMsgPopup, mMsg, mBtn1, mBtn2, btn_bg_close, mPendingObj, mBtnRootObj)
    ACTIONS(GlobalMsgPopup, OnClickBtn)

public:
    // Shows a message, or lets it wait for the answer to the one that is shown.
    void Open(GlobalMsg msg);
    // Changes the text of the message that was opened last.
    void SetDesc(const std::string& desc);
    // Closes the message that was opened last.
    void Close();

    void OnClickBtn(int index);

protected:
    void OnHide() override;

private:
    bool IsAsking() const;
    void ShowNext();
    static Task<> ShowWaiting(GlobalMsgPopup* self);

    Ref<Text> mMsg;
    Ref<Button> mBtn1, mBtn2, btn_bg_close;
    Ref<Object> mPendingObj, mBtnRootObj;

    GlobalMsg mShown;
    bool mIsAnswered = false;
    struct Waiting {
        GlobalMsg msg;
        bool wasQuestion;
    };
    std::deque<Waiting> mWaiting;
};
