// The camera that follows the heroes, and small components that only templates use.
#include "game/battle/scene/TrackingCamera.h"

#include <numbers>

#include "engine/Engine.h"
#include "engine/animate/Animator.h"
#include "engine/device/Settings.h"
#include "engine/reflect/Text.h"
#include "engine/time/Clock.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/CameraResolution.h"
#include "game/core/app/GlobalEvent.h"

void TrackingCamera::Init(Camera& worldMainCam, Object& target, const MapInfo& info, bool isTracking) {
    mTkZoom.End();
    // Ending the task keeps Zoom from reaching its own last line, so the flag must be cleared
    // here. Left set, it would block OnLateUpdate for good.
    mIsZooming = false;
    mWorldMainCam = &worldMainCam;
    worldMainCam.Host().SetPosition(Vec2(info.camPos));
    worldMainCam.size = mWantedSize = mFinalCamSize = info.height;
    mMap = info;
    mVisionRate = 1;
    mTrackingTarget = &target;
    mCurTrackingType = CamTrackingType::Normal;
    IsTracking = isTracking;
    mIsCutDue = true;
    Host().SetWorldPosition(info.center);
}

void TrackingCamera::OnShow() {
    GlobalEvent::ChangeCameraVision.Add(shown, [this](float rate) { OnChangeVision(rate); });
    GlobalEvent::ChangeTrackingType.Add(shown, [this](CamTrackingType type) {
        // Max is no real type; receiving it leaves the current one in force.
        if (type != CamTrackingType::Max) mCurTrackingType = type;
    });
    GlobalEvent::CamShake.Add(shown, [this](auto& param) { OnCamShake(param); });
    GlobalEvent::MainCamZoom.Add(shown, [this](auto& param) { OnBeginZoom(param); });
    GlobalEvent::MainCamZoomSE.Add(shown, [this](auto& param) { OnZoomSE(param); });
    GlobalEvent::ChangeWorldCamZoom.Add(shown, [this](int step) { OnChangeWorldCamZoom(step); });
    GlobalEvent::ChangeTrackingTarget.Add(shown, [this](Object* target) { OnChangeTarget(target); });
    GlobalEvent::ChangeTrackingZoomInOut.Add(shown, [this](float step) { OnChangeZoomInOut(step); });
    // Changes only the wanted size, not that of the zoom step, so the next change of vision
    // returns to the step's size.
    GlobalEvent::CameraSize.Add(shown, [this](float size) { mWantedSize = size; });
}

void TrackingCamera::OnHide() {
    mTkShake.End();
    mTkZoom.End();
    mIsZooming = false;
}

// ---- Following ----

void TrackingCamera::OnLateUpdate() {
    if (!mWorldMainCam || mIsZooming) return;
    // Taken after the early return, so a jump that is due waits for the end of a zoom instead of
    // being lost.
    bool cuts = std::exchange(mIsCutDue, false);
    float& size = mWorldMainCam->size;
    // Uses real time, so that the player can zoom while the game is paused.
    float wanted = WantedSize();
    // The easing only approaches its goal, so the last small gap is closed in one go.
    bool arrives = cuts || std::abs(wanted - size) < 0.005f;
    size = arrives ? wanted : std::lerp(size, wanted, std::min(Clock::I().RealDelta() * mZoomSpeed, 1.f));

    if (!IsTracking || !mTrackingTarget) return;
    bool lags = !cuts && mCurTrackingType == CamTrackingType::Normal;
    // Uses game time, unlike the size. At speed 3, a frame of 0.02 seconds covers 6% of the way;
    // the cap of 1 prevents overshooting after a long frame.
    Follow(lags ? std::min(Clock::I().Delta() * mCameraMoveSpeed, 1.f) : 1);
}

// Moves by this part of the remaining distance; 1 jumps. OnLateUpdate sets the size first, because
// the limits here depend on how much the camera sees.
void TrackingCamera::Follow(float part) {
    Vec2 pos = Host().WorldPosition();
    pos += (mTrackingTarget->WorldPosition() + Vec2(mMap.camPos) - pos) * part;
    Rect sight = mWorldMainCam->Sight();
    Vec2 reach = mMap.size * mVisionRate, off = pos - mMap.center;
    // The reach counts from the centre to each side. With a reach of 10 and a sight 12 wide, the
    // camera may move 4 either way, so its edge stops at 10. If the sight is wider than the map,
    // the play is 0 and the camera stays centred; a negative play would give clamp reversed
    // bounds.
    Vec2 play{std::max(reach.x - sight.w / 2, 0.f), std::max(reach.y - sight.h / 2, 0.f)};
    Host().SetWorldPosition(mMap.center + Vec2{std::clamp(off.x, -play.x, play.x), std::clamp(off.y, -play.y, play.y)});
}

// Without tracking or without a target, the camera first jumps to the scene's centre. A given
// target is then remembered even if tracking is off; with tracking on, Follow brings the camera to
// it.
void TrackingCamera::OnChangeTarget(Object* target) {
    auto* scene = GameSceneManager::Find();
    if (scene && (!IsTracking || !target)) {
        mTrackingTarget = &scene->Center();
        Host().SetWorldPosition(mTrackingTarget->WorldPosition());
    }
    if (target) mTrackingTarget = target;
}

// ---- Sizes ----

void TrackingCamera::OnChangeVision(float rate) {
    mVisionRate = rate;
    mWantedSize = mFinalCamSize;
}

// Steps outside 0 to 2 count as the nearest one. A map of height 10 gives sizes of 5.5, 8 and 10.
void TrackingCamera::OnChangeWorldCamZoom(int step) {
    constexpr float parts[] = {0.55f, 0.8f, 1};
    mWantedSize = mFinalCamSize = mMap.height * parts[std::clamp(step, 0, 2)];
}

// If the size is already above the range, it becomes the upper limit itself: at 20 with a maximum
// of 16, a step of +1 changes nothing and -1 gives 19, without a jump down to 16.
void TrackingCamera::OnChangeZoomInOut(float step) {
    mWantedSize = std::clamp(mWantedSize + step, mZoomRange.x, std::max(mZoomRange.y, mWantedSize));
}

// Positions in a fight are made for the standard aspect ratio. On a narrower screen the camera zooms out, so that the
// outer heroes stay visible.
float TrackingCamera::WantedSize() const {
    Rect sight = mWorldMainCam->Sight();
    // The standard aspect ratio divided by the actual one. If these were 1.8 and 1.5, the factor
    // would be 1.2 and a size of 10 would become 12. Wider screens fall below 1 and are left at 1.
    float narrower = CameraResolution::TargetWidth / CameraResolution::TargetHeight * sight.h / sight.w;
    return mWantedSize * std::clamp(narrower, 1.f, 1.4f);
}

// ---- Shaking and zooming by animation events ----

void TrackingCamera::OnCamShake(const std::vector<float>& param) {
    if (param.size() < 3 || Engine::I().settings->GetInt("IsShakeCam", 1) == 0) return;
    // Two shakes at once would both write the position of mShakeTF.
    mTkShake.End();
    mTkShake.Run(Shake({param[0], param[1]}, param[2]));
}

// Runs on real time, so a shake also plays out while the game is paused.
Task<> TrackingCamera::Shake(Vec2 amplitude, float seconds) {
    std::uniform_real_distribution<float> part;
    for (float passed = 0; passed < seconds; passed += Clock::I().RealDelta()) {
        // The square root spreads the points evenly over the disc; a plain random radius would
        // crowd them at its centre. The amplitude then stretches the disc into an ellipse.
        float angle = part(mDice) * 2 * std::numbers::pi_v<float>, radius = std::sqrt(part(mDice));
        mShakeTF->SetPosition(amplitude * Vec2{std::cos(angle), std::sin(angle)} * radius);
        co_await NextFrame();
    }
    mShakeTF->SetPosition(Vec2());
}

void TrackingCamera::OnBeginZoom(const std::string& param) {
    std::vector<float> n;
    if (!ReadText(param, n) || n.size() < 3) return;
    mTkZoom.End();
    // The end size is read now, so a zoom step chosen during the zoom doesn't change where it
    // ends.
    mTkZoom.Run(Zoom(n[0], mFinalCamSize, n[1], n[2]));
}

void TrackingCamera::OnZoomSE(const std::string& param) {
    std::vector<float> n;
    if (!ReadText(param, n) || n.size() < 4) return;
    mTkZoom.End();
    mTkZoom.Run(Zoom(n[0], n[1], n[2], n[3]));
}

// While mIsZooming is set, OnLateUpdate stands aside, so this task alone controls the size and the
// camera doesn't follow its target.
Task<> TrackingCamera::Zoom(float from, float to, float delay, float seconds) {
    mWorldMainCam->size = from;
    mIsZooming = true;
    if (mTrackingTarget) Host().SetWorldPosition(mTrackingTarget->WorldPosition());
    co_await Delay(delay);
    // With a duration of 0 the loop is skipped, so nothing is divided by zero and the end size
    // applies right after the delay. From 4 to 8 in 0.5 seconds, the size is 6 after 0.25.
    for (float passed = 0; passed < seconds; passed += Clock::I().Delta()) {
        mWorldMainCam->size = std::lerp(from, to, passed / seconds);
        co_await NextFrame();
    }
    // The wanted size must change too, or OnLateUpdate would ease back to the size from before the
    // zoom.
    mWorldMainCam->size = mWantedSize = to;
    mIsZooming = false;
}

// ---- Small components ----

// Moves the camera while a big boss appears. The animation state is PLAY_<id of the boss>, or PLAY if there is none.
class CameraAnimation : public Component {
    COMPONENT(CameraAnimation, mAnimator)

private:
    void OnCreate() override {
        // Passes the step on to TrackingCamera, which handles ChangeWorldCamZoom.
        GlobalEvent::ChangeCamZoom.Add(this, [](int step) { GlobalEvent::ChangeWorldCamZoom(step); });
        GlobalEvent::PlayIntroCam.Add(this, &CameraAnimation::PlayIntro);
    }

    void PlayIntro(int tid) {
        int32_t own = StateHash(fmt::format("PLAY_{}", tid));
        // Looks the boss's own state up first, so a boss without one still gets the common
        // animation.
        mAnimator->Play(mAnimator->animations->Find(own) ? own : StateHash("PLAY"));
    }

    Ref<Animator> mAnimator;
};

// Keeps an effect slightly above its target.
class AfterImageTracking : public Component {
    COMPONENT(AfterImageTracking, TargetTF)

private:
    // Without a target, the effect stays where it is.
    void OnLateUpdate() override {
        if (TargetTF) Host().SetWorldPosition(TargetTF->WorldPosition() + Vec2{0, 0.5f});
    }

    Ref<Object> TargetTF;
};
