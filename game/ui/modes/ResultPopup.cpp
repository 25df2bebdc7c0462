/*
 * Runs the countdown of a result popup and its closing. StartTimer launches TimerLoop, which
 * updates the text and the close button on each frame and calls CloseContent at zero. A player's
 * request to close ends in the same method, where mIsClosable turns away whatever comes too early
 * or a second time.
 */
#include "game/ui/modes/ResultPopup.h"

#include "engine/ui/UiLayout.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/LocalizeHelper.h"

void ResultPopup::ReturnToBasicStage() {
    if (auto* scene = GameSceneManager::Find()) scene->ReturnToBasicStage();
}

void ResultPopup::OnShow() {
    UIBase::OnShow();
    GlobalEvent::ChangeContent.Add(shown, [this](auto&&...) { SetActive(false); });
}

void ResultPopup::OnHide() {
    mTimer.End();
    UIBase::OnHide();
}

void ResultPopup::StartTimer(float seconds, float held) {
    mTimer.End();
    mTimer.Run(TimerLoop(seconds, held));
}

Task<> ResultPopup::TimerLoop(float seconds, float held) {
    // Limited to 0, so the comparison below is exact and the last pass still shows zero before the
    // loop ends.
    for (float left = seconds;; left = std::max(left - Clock::I().Delta(), 0.f)) {
        SetClosable(seconds - left >= held);
        std::string number = TextPattern::Format("{0:0.#}", left);
        txt_timer->text = mIsClosable ? LocalizeHelper::Format("{0}초 후 자동으로 닫힙니다.", number) : "";
        if (left == 0) break;
        co_await NextFrame();
    }
    CloseContent();
}

void ResultPopup::SetClosable(bool isClosable) {
    mIsClosable = isClosable;
    auto* button = btn_close->Get<CanvasGroup>();
    button->alpha = isClosable ? 1 : 0;
    button->hittable = isClosable;
}

void ResultPopup::CloseContent() {
    if (!mIsClosable) return;
    mTimer.End();
    // The button isn't hidden at once: it fades with the rest of the popup.
    mIsClosable = false;
    LeadOn();
}
