/*
 * Plays the opening story: OnStep shows one page with its voice and holds back the arrow until the
 * page's delay is over, and OnClickNext ignores taps until then. After the last page the screen is
 * hidden first, then the callback runs, then the server is told.
 */
#include "game/ui/progress/SynopsisStepManager.h"

#include "game/net/HeroCalls.h"

Task<> SynopsisStepManager::OnStep(size_t idx) {
    targetIdx = idx;
    for (size_t i = 0; i < Step.size(); ++i) Step[i]->SetActive(i == idx);
    img_arrow->SetActive(false);
    // The sounds must be numbered in page order: the page at index 2 plays synopsis_1 + 2.
    SoundManager::I().PlayVOICEOneShot(int(SOUND::synopsis_1) + int(idx));
    co_await Delay(Step[idx]->completeWaitDelaySecond * 1000);
    img_arrow->SetActive(true);
}

void SynopsisStepManager::OnClickNext() {
    if (!img_arrow->IsActive()) return;
    if (targetIdx + 1 < Step.size()) return shown.Run(OnStep(targetIdx + 1));
    SetActive(false);
    std::exchange(_completeCallback, nullptr)();
    Network::SendSysnopsis();
}
