#include "engine/animate/Animator.h"

#include <set>

#include "engine/device/Log.h"
#include "engine/object/World.h"

namespace {

// Those that are shown; null where one left.
std::vector<Animator*> shownAnimators;

// A name that leads nowhere would otherwise fill the log with every round of the state.
void WarnOnce(const std::string& text) {
    static std::set<std::string> said;
    if (said.insert(text).second) Log::Warning("{}", text);
}

Property::Value Combine(Property::Kind kind, const Property::Value& atRest, Property::Value value) {
    for (size_t i = 0; i < value.numbers.size(); ++i) {
        if (kind == Property::Kind::Position || kind == Property::Kind::Angle) value.numbers[i] += atRest.numbers[i];
        if (kind == Property::Kind::Scale || kind == Property::Kind::Alpha) value.numbers[i] *= atRest.numbers[i];
    }
    return value;
}

}  // namespace

void Animator::OnShow() {
    shownAnimators.push_back(this);
    // Another component's hook may have chosen a state before this one's turn.
    if (!mState && animations) Play(animations->States().front().hash);
}

void Animator::OnHide() {
    std::replace(shownAnimators.begin(), shownAnimators.end(), this, static_cast<Animator*>(nullptr));
    Release();
    mState = nullptr;
    ++mChanges;
}

void Animator::Play(int32_t state, float startTime) {
    if (!IsActive()) return;
    const AnimationState* next = animations ? animations->Find(state) : nullptr;
    if (!next) return WarnOnce(fmt::format("{}: there is no state {} to play", Path(), state));
    Release();
    mPlaying = animations;
    mState = next;
    mTime = std::clamp(startTime, 0.f, 1.f) * next->length;
    mRounds = 0;
    mPassedEvents = 0;
    while (mPassedEvents < next->events.size() && next->events[mPassedEvents].time < float(mTime)) ++mPassedEvents;
    mStartFrame = World::I().clock.Frame();
    ++mChanges;
    Bind();
    Pose();
}

float Animator::Progress() const {
    return mState ? float(mRounds + mTime / mState->length) : 0;
}

// ---- Time ----

void Animator::StepAll() {
    const Clock& clock = World::I().clock;
    std::erase(shownAnimators, nullptr);
    // Those that are shown meanwhile begin with the next frame.
    size_t count = shownAnimators.size();
    for (size_t i = 0; i < count; ++i) {
        Animator* animator = shownAnimators[i];
        if (!animator || !animator->mState) continue;
        float rate = animator->speed;
        auto parameter = animator->mParameters.find(animator->mState->speedParameter);
        if (parameter != animator->mParameters.end()) rate *= parameter->second;
        if (clock.Delta() <= 0 || !(rate > 0) || !std::isfinite(rate)) continue;
        // What began in this frame has not lasted yet.
        animator->Step(animator->mStartFrame == clock.Frame() ? 0 : clock.Delta() * rate);
    }
}

void Animator::Step(float seconds) {
    // A handler may play another state, hide the object or doom it.
    const uint32_t changes = mChanges;
    const AnimationPtr held = mPlaying;
    const AnimationState& state = *mState;
    double target = mTime + seconds;
    while (true) {
        while (mPassedEvents < state.events.size() && state.events[mPassedEvents].time <= target) {
            const AnimationEvent& event = state.events[mPassedEvents++];
            mTime = event.time;
            Pose();
            if (!Host().Call(event.action, event.argument)) {
                WarnOnce(fmt::format("{}: nothing beside the animator has the action {}", held->path, event.action));
            }
            if (mChanges != changes) return;
        }
        if (!state.loops || target < state.length) break;
        target -= state.length;
        mPassedEvents = 0;
        ++mRounds;
    }
    mTime = std::min(target, double(state.length));
    Pose();
}

// ---- Pose ----

void Animator::Bind() {
    for (auto& track : mState->tracks) {
        // Bodies that share a file needn't have the same parts.
        Object* object = track.object.empty() ? &Host() : Host().Find(track.object);
        if (!object) continue;
        Property property(*object, track.property);
        if (!property) {
            WarnOnce(fmt::format("{}: '{}' has no {}", mPlaying->path, track.object, track.property));
            continue;
        }
        Property::Value now = property.Get();
        mTargets.push_back({&track, std::move(property), now, now});
    }
}

// Gives back what nobody else has changed meanwhile.
void Animator::Release() {
    for (auto& target : mTargets) {
        if (target.property.Get() == target.shown) target.property.Set(target.atRest);
    }
    mTargets.clear();
}

void Animator::Pose() {
    for (auto& target : mTargets) {
        // What the game sets while the state plays is where the object rests from now on.
        Property::Value now = target.property.Get();
        if (!(now == target.shown)) target.atRest = std::move(now);
        target.shown = Combine(target.property.GetKind(), target.atRest, target.track->At(float(mTime)));
        target.property.Set(target.shown);
    }
}
