// The first scene greets the player with a picture. Meanwhile it asks the master server for its address and for what
// this client may do, retrying until it answers, and then hands over to the application root.
#pragma once

#include "engine/observe/Callback.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"

enum class eAppBuildType : int32_t;

class Splash : public Component {
    COMPONENT(Splash, mCanvasScaler, mSplashImg, txt_wait, FADE_TIME, STOP_TIME, START_DELAY)

public:
    // The size for which the splash is laid out on a screen of so many pixels.
    static Vec2 ResolutionFor(int width, int height);

private:
    using ServerQuestion = void (*)(eAppBuildType, Callback<>, Callback<>);

    void OnStart() override;
    static Task<> GetServerInfo(Splash* self);
    static Task<bool> AskServer(ServerQuestion question);
    static Task<> TellOfWait(Splash* self);
    static Task<> SplashProcess(Splash* self);
    static Task<> Fade(Ref<Image> image, float alpha, float seconds);

    Ref<Canvas> mCanvasScaler;
    Ref<Image> mSplashImg;
    // Shown when the server takes long to answer.
    Ref<Object> txt_wait;
    // Seconds for which the picture fades in or out, and for which it stays in between.
    float FADE_TIME = 1, STOP_TIME = 0.6f;
    // Frames to wait before it fades in.
    int START_DELAY = 3;

    bool mIsGetConfigSucc = false;
};
