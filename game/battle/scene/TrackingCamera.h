// Carries the world's camera after a hero, as far as the map reaches.
#pragma once

#include "engine/draw/Camera.h"
#include "game/battle/scene/MapInfo.h"

class TrackingCamera : public Component {
    COMPONENT(TrackingCamera, mCameraMoveSpeed)

public:
    // Shows this map from now on. Without tracking it stays where it is put.
    void Init(Camera& worldMainCam, Object& target, const MapInfo& info, bool isTracking);

private:
    void OnLateUpdate() override;

    float mCameraMoveSpeed = 3;  // the part of the way that it makes in a second
    Ref<Camera> mWorldMainCam;
    Ref<Object> mTrackingTarget;
    MapInfo mMap;
    bool IsTracking = false;
};
