/*
 * Play resets the timers and shows the first frame. OnUpdate then moves on by at most one frame
 * per update, until the time, the last frame or Stop ends it.
 */
#include "game/core/ui/SpriteAnimation.h"

#include "engine/time/Clock.h"

void SpriteAnimation::OnShow() {
    mPlay = false;
    if (_autoPlay) Play();
}

void SpriteAnimation::Play() {
    if (_frames.empty()) return;
    mPlay = true;
    mDeltaTime = 0;
    mTimeLeft = _playTime;
    mFrame = 0;
    _image->sprite = _frames.front();
    if (!_activeAlways) _image->SetActive(true);
}

void SpriteAnimation::OnUpdate() {
    if (!_activeAlways) _image->SetActive(mPlay);
    // The frames may have been replaced by fewer ones. The animation must then be started again.
    if (mFrame >= _frames.size()) Stop();
    if (!mPlay) return;
    float delta = Clock::I().Delta();
    mDeltaTime += delta;
    mTimeLeft -= delta;
    if (mDeltaTime >= _secondsToWait) {
        // Keeps the remainder, so that the average pace holds: 0.25 seconds at 0.2 per frame leave
        // 0.05.
        mDeltaTime -= _secondsToWait;
        _image->sprite = _frames[mFrame++];
        if (mFrame == _frames.size()) {
            mFrame = 0;
            if (_stopEndFrame) mPlay = false;
        }
    }
    if (mTimeLeft <= 0 && !_loop) mPlay = false;
}
