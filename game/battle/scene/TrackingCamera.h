// Makes the world camera follow a hero within the map's bounds, and zooms and shakes it. The scene binds it to a map;
// everything else controls it through GlobalEvent. It jumps only after being bound; otherwise it moves and zooms
// smoothly.
#pragma once

#include <random>

#include "engine/draw/Camera.h"
#include "game/battle/map/MapInfo.h"

// Whether the camera lags behind its target.
enum class CamTrackingType : int32_t { Normal, Immediately, Max };

class TrackingCamera : public Component {
    COMPONENT(TrackingCamera, mCameraMoveSpeed, mZoomSpeed, mZoomRange, mShakeTF)

public:
    // Shows this map from now on, at its full height. Without tracking it stays where it is put.
    void Init(Camera& worldMainCam, Object& target, const MapInfo& info, bool isTracking);

private:
    void OnShow() override;
    void OnHide() override;
    void OnLateUpdate() override;
    void Follow(float part);

    void OnChangeTarget(Object* target);
    void OnChangeVision(float rate);
    void OnChangeWorldCamZoom(int step);
    void OnChangeZoomInOut(float step);
    float WantedSize() const;

    void OnCamShake(const std::vector<float>& param);
    Task<> Shake(Vec2 amplitude, float seconds);
    // "start size;delay in milliseconds;seconds", back to the size of the zoom step.
    void OnBeginZoom(const std::string& param);
    // "start size;end size;delay in milliseconds;seconds"
    void OnZoomSE(const std::string& param);
    Task<> Zoom(float from, float to, float delay, float seconds);

    // How fast the camera approaches its target position and size, as a fraction of the distance per second.
    float mCameraMoveSpeed = 3, mZoomSpeed = 8;
    // The smallest and the largest size that the zoom buttons reach.
    Vec2 mZoomRange{3, 16};
    Ref<Object> mShakeTF;

    Ref<Camera> mWorldMainCam;
    MapInfo mMap;
    float mVisionRate = 1;  // widens the part of the world that it may show
    Ref<Object> mTrackingTarget;
    CamTrackingType mCurTrackingType = CamTrackingType::Max;
    bool IsTracking = false;
    // Set by Init, so that the camera jumps to its target on the next update, once the team is in position.
    bool mIsCutDue = false;

    float mFinalCamSize = 0;  // the size that the current zoom step aims at
    float mWantedSize = 0;
    Scope mTkShake, mTkZoom;
    bool mIsZooming = false;
    // A separate generator for shaking, so that turning shakes off doesn't change the fight's random numbers.
    std::minstd_rand mDice;
};
