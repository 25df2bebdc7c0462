#include "game/battle/scene/TrackingCamera.h"

#include "engine/time/Clock.h"

void TrackingCamera::Init(Camera& worldMainCam, Object& target, const MapInfo& info, bool isTracking) {
    mWorldMainCam = &worldMainCam;
    mTrackingTarget = &target;
    mMap = info;
    IsTracking = isTracking;
    worldMainCam.size = info.height;
    Host().SetWorldPosition(info.center);
}

void TrackingCamera::OnLateUpdate() {
    if (!IsTracking || !mTrackingTarget) return;
    Vec2 pos = Host().WorldPosition();
    pos += (mTrackingTarget->WorldPosition() + Vec2(mMap.camPos) - pos) *
           std::min(Clock::I().Delta() * mCameraMoveSpeed, 1.f);
    Rect sight = mWorldMainCam->Sight();
    Vec2 play{std::max(mMap.size.x - sight.w / 2, 0.f), std::max(mMap.size.y - sight.h / 2, 0.f)};
    Vec2 off = pos - mMap.center;
    Host().SetWorldPosition(mMap.center + Vec2{std::clamp(off.x, -play.x, play.x), std::clamp(off.y, -play.y, play.y)});
}
