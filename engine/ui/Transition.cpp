/*
 * Computes how far an element has faded in or out from the clock, instead of stepping it each
 * frame. A turn stores the time and the progress reached, and Progress, TimeLeft and Dress derive
 * the rest from these. The shared list `moving` holds those that turned lately, so that a layout
 * can find hidden objects that still show and a Hold can release what it held back.
 */
#include "engine/ui/Transition.h"

#include "engine/animate/Easing.h"
#include "engine/time/Clock.h"
#include "engine/ui/UiSound.h"

// Those that were shown or hidden lately.
static std::vector<Ref<Transition>> moving;

// Since when transitions are held.
static std::optional<double> heldSince;

Transition::Hold::Hold() {
    heldSince = Clock::I().RealNow();
}

Transition::Hold::~Hold() {
    double now = Clock::I().RealNow();
    for (auto& transition : moving) {
        // Held ones begin now, unless their quarter of a second is already over: then they keep
        // their start and don't jump back. Start reads heldSince, so the reset has to come last.
        if (transition && transition->openDelay == 0) transition->mTurned = std::min(transition->Start(), now);
    }
    heldSince.reset();
}

double Transition::Start() const {
    constexpr double longestHold = 0.25;
    // Only opening waits for the delay; closing begins at once.
    if (openDelay > 0) return mTurned + (mOpens ? openDelay : 0);
    // With a hold since 10.0, an element shown at 10.1 starts at 10.25. One that turned before the
    // hold goes on undisturbed.
    return heldSince && mTurned >= *heldSince ? std::max(mTurned, *heldSince + longestHold) : mTurned;
}

float Transition::Progress() const {
    float passed = float(Clock::I().RealNow() - Start()), time = mOpens ? openTime : closeTime;
    if (passed < 0) return mProgress;
    float change = time > 0 ? passed / time : 1;
    // Counts on from where it turned. Hidden at a progress of 0.5, a closeTime of 0.12 takes 0.06
    // seconds more.
    return std::clamp(mProgress + (mOpens ? change : -change), 0.f, 1.f);
}

float Transition::TimeLeft() const {
    float wait = std::max(0.f, float(Start() - Clock::I().RealNow()));
    return wait + (mOpens ? (1 - Progress()) * openTime : Progress() * closeTime);
}

void Transition::Turn(bool opens) {
    // Has to be read before the time and the direction change, because Progress depends on both.
    mProgress = Progress();
    mTurned = Clock::I().RealNow();
    mOpens = opens;
    // What has turned in this frame may still be held.
    auto isOver = [this](auto& other) {
        return !other || other == this || (other->mTurned < mTurned && other->TimeLeft() == 0);
    };
    std::erase_if(moving, isOver);
    moving.push_back(this);
}

float Transition::TimeToRest() {
    float longest = 0;
    for (auto& transition : moving) longest = std::max(longest, transition ? transition->TimeLeft() : 0);
    return longest;
}

void Transition::OnShow() {
    Turn(true);
    // One that is shown again while it still fades out makes no second sound.
    if (mProgress == 0 && !openSound.empty()) shown.Run(Sound(this));
}

// A screen that is only made ahead of use is hidden again by then.
Task<> Transition::Sound(Transition* self) {
    co_await NextFrame();
    UiSound::Play(self->openSound);
}

void Transition::OnHide() {
    Turn(false);
}

Transition* Transition::Leaving(const Object& object) {
    for (auto& transition : moving) {
        // An object that was hidden before its openDelay had passed still has a progress of 0, so
        // it leaves no picture.
        if (transition && &transition->Host() == &object && transition->Progress() > 0) return transition.Get();
    }
    return nullptr;
}

void Transition::DestroyWhenGone(Object& object) {
    auto* transition = object.Get<Transition>();
    if (!transition || transition->Progress() == 0) return object.Destroy();
    transition->life.Run(DestroyLater(transition));
}

Task<> Transition::DestroyLater(Transition* self) {
    co_await RealDelay(self->closeTime * 1000);
    self->Host().Destroy();
}

Look Transition::Dress() {
    if (!IsEnabled()) return {};
    float progress = Progress();
    float missing = 1 - Ease(mOpens ? Easing::OutCubic : Easing::Linear, progress);
    Look look;
    look.tint.a = 1 + (hiddenAlpha - 1) * missing;
    look.shift = hiddenShift * missing;
    // On its way in it swings a little beyond its size.
    if (progress < 1) look.scale = 1 + (hiddenScale - 1) * (mOpens ? 1 - Ease(Easing::OutBack, progress) : missing);
    return look;
}

void Transition::Picture::Paint(Painter& painter) {
    // The owner is the root of this layout, and Collect doesn't ask whether a root is active. That
    // is how a hidden object can still be painted.
    if (owner.Progress() > 0) layout.Paint(owner.Host(), painter);
}
