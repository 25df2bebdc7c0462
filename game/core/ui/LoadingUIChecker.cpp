#include "game/core/ui/LoadingUIChecker.h"

#include "engine/ui/Input.h"

void LoadingUIChecker::OnCreate() {
    ActiveLoadingGlobalUIEvent.Add(this, [this](bool isActive) { Cover(*objLoadingGlobalUI, isActive); });
    ActiveLoadingBlurUIEvent.Add(this, [this](bool isActive) { Cover(*objLoadingBlurUI, isActive); });
    IsCovered.Add(this, [this] {
        return objLoadingGlobalUI->IsActive() || objLoadingBlurUI->IsActive() || objLoadingCreateWorldUI->IsActive();
    });
    ActiveLoadingCreateWorldUIEvent.Add(this, &LoadingUIChecker::ActiveLoadingCreateWorldUI);
}

// A cover takes touches at once, but appears only if the wait is long enough to notice. Until then the screen stays as it
// was. It also takes the keyboard from the field that is being edited. The field gets it back afterwards.
void LoadingUIChecker::Cover(Object& cover, bool isActive) {
    if (isActive && Input::I().Focus()) mEdited = Input::I().Focus();
    cover.SetActive(isActive);
    if (isActive && !mHold) mHold.emplace();
    if (IsCovered()) return;
    mHold.reset();
    if (Component* field = std::exchange(mEdited, {}).Get(); field && field->IsActive()) Input::I().SetFocus(field);
}

void LoadingUIChecker::ActiveLoadingCreateWorldUI(int step) {
    static constexpr const char* texts[] = {"포탈 진입 중", "이세계 월드 구성 중", "쿠뮬라 뽑기 중", "이세계 진입 완료",
                                            "쿠뮬라 전투준비 완료"};
    constexpr int steps = std::size(texts);
    objLoadingCreateWorldUI->SetActive(step > 0);
    img_progress->amount = float(step) / steps;
    if (step >= 1 && step <= steps) text_msg->text = texts[step - 1];
}
