// Shows pictures one after the other, as a film of a few frames. For anything more there is the Animator. No template
// has one yet.
#pragma once

#include "engine/ui/Image.h"

class SpriteAnimation : public Component {
    COMPONENT(SpriteAnimation, _image, _frames, _secondsToWait, _playTime, _stopEndFrame, _activeAlways, _autoPlay,
              _loop)
    ACTIONS(SpriteAnimation, Play, Stop)

public:
    Ref<Image> _image;
    std::vector<SpritePtr> _frames;
    float _secondsToWait = 0.2f;  // seconds per frame
    float _playTime = 1;          // total seconds, unless it loops
    bool _stopEndFrame = false;   // ends with the last frame instead of beginning anew
    bool _activeAlways = true;    // otherwise the image shows only while it plays
    bool _autoPlay = false;
    bool _loop = false;

    // Begins with the first frame.
    void Play();
    void Stop() { mPlay = false; }

private:
    void OnShow() override;
    void OnUpdate() override;

    bool mPlay = false;
    float mDeltaTime = 0, mTimeLeft = 0;
    size_t mFrame = 0;
};
