// Shows how far the download is: a bar, and a line that says what is being done.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/core/assets/ResourceMgr.h"

class PatchUI : public PatchProgress {
    COMPONENT(PatchUI, mDotInterval, mProgress, mMsgLabel)

public:
    void RefleshUI(int curCnt, int maxCnt, const std::string& msg) override;
    // The same for work of unknown length: animated dots after the message show that it is still running.
    void RefleshUIWithTween(int curCnt, int maxCnt, const std::string& msg);

private:
    void OnHide() override { mMsgTween.End(); }
    void SetBar(int curCnt, int maxCnt);
    static Task<> MsgTween(PatchUI* self, std::string msg);

    int mDotInterval = 500;  // milliseconds
    Ref<Image> mProgress;
    Ref<Text> mMsgLabel;
    Scope mMsgTween;
};
