#include "game/core/ui/GlobalFlowPopup.h"

#include "engine/draw/TextLayout.h"
#include "engine/time/Clock.h"

void GlobalFlowPopup::Show(const std::string& message, float delay) {
    txt_msg->text = message;
    mDelay = delay;
}

void GlobalFlowPopup::EndAni(int endType) {
    if (endType == 1) {
        shown.Run(Leave(this));
    } else {
        SetActive(false);
    }
}

double GlobalFlowPopup::TimeToRead() const {
    // In canvas units a second. A Chinese character is twice as wide as a Latin letter and says about twice as much.
    constexpr float speed = 200;
    float width = 0;
    for (auto& line : txt_msg->Layout().Lines()) width += line.width;
    return width / speed;
}

Task<> GlobalFlowPopup::Leave(GlobalFlowPopup* self) {
    double start = Clock::I().Now();
    co_await Delay(self->mDelay * 1000);
    co_await Until([=] { return !self->IsLatest() || Clock::I().Now() - start >= self->TimeToRead(); });
    self->mainAnimator->Play("TweenEnd");
}
