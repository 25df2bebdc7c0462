#include "game/core/ui/LoadingUIChecker.h"

void LoadingUIChecker::OnCreate() {
    ActiveLoadingGlobalUIEvent.Add(this, [this](bool isActive) { objLoadingGlobalUI->SetActive(isActive); });
    ActiveLoadingBlurUIEvent.Add(this, [this](bool isActive) { objLoadingBlurUI->SetActive(isActive); });
    ActiveLoadingCreateWorldUIEvent.Add(this, &LoadingUIChecker::ActiveLoadingCreateWorldUI);
}

void LoadingUIChecker::ActiveLoadingCreateWorldUI(int step) {
    static constexpr const char* texts[] = {"포탈 진입 중", "이세계 월드 구성 중", "쿠뮬라 뽑기 중", "이세계 진입 완료",
                                            "쿠뮬라 전투준비 완료"};
    constexpr int steps = std::size(texts);
    objLoadingCreateWorldUI->SetActive(step > 0);
    img_progress->amount = float(step) / steps;
    if (step >= 1 && step <= steps) text_msg->text = texts[step - 1];
}
