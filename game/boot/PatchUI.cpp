#include "game/boot/PatchUI.h"

void PatchUI::RefleshUI(int curCnt, int maxCnt, const std::string& msg) {
    mMsgTween.End();
    SetBar(curCnt, maxCnt);
    mMsgLabel->text = msg;
}

void PatchUI::RefleshUIWithTween(int curCnt, int maxCnt, const std::string& msg) {
    SetBar(curCnt, maxCnt);
    mMsgTween.End();
    mMsgTween.Run(MsgTween(this, msg));
}

void PatchUI::SetBar(int curCnt, int maxCnt) {
    mProgress->amount = maxCnt ? float(curCnt) / float(maxCnt) : 0;
}

Task<> PatchUI::MsgTween(PatchUI* self, std::string msg) {
    // All three dots are always in the text, some of them transparent, so that its width doesn't change.
    constexpr const char* dots[] = {".<color=#00000000>..</color>", "..<color=#00000000>.</color>", "..."};
    for (size_t index = 0;; index = (index + 1) % std::size(dots)) {
        self->mMsgLabel->text = msg + dots[index];
        co_await Delay(self->mDotInterval);
    }
}
