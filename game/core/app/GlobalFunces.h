// Small services that the whole client uses: links and the store's page, critical rolls and camera shakes, and scene
// changes that must continue after the caller's own scene is unloaded.
#pragma once

#include "game/core/app/MonoSingleton.h"

class GlobalFunces : public MonoSingleton<GlobalFunces> {
    COMPONENT(GlobalFunces)

public:
    // ---- Ways out ----

    // Loads a scene from its bundle in place of the present one.
    static void LoadSceneForBundleSingle(const std::string& name);
    // Back to the patch scene: everything that was loaded is forgotten, and the game starts over from there.
    void GoPatchScene();
    // Signs out, then goes back to the patch scene.
    void LogOut();
    static void AppQuit();

    // ---- Links and texts ----

    // Opens a page or a new mail outside the game, or shows the address if nothing can open it. An empty one is ignored.
    static void OpenUrl(const std::string& url);
    // Opens the game's page in the store that installed it.
    static void GoStore();
    // Such as "1.5 MB".
    static std::string GetFileSize(int64_t byteCount);
    // The version text shown in the settings.
    static std::string GetVersionText();

    // ---- The battle ----

    // Shakes the camera by an animation event's argument: numbers separated by ";", read up to the first item that
    // isn't a number. Players can switch shaking off.
    static void CamShake(const std::string& param);
    // Rolls how critical a hit is, from 0 to 8. Each tier has its chance in per cent, and is reached only through all
    // those below.
    static int GetHighestCritical(const std::array<float, 8>& criticalProbs);

private:
    static Task<> SignOut(GlobalFunces* self);
    static Task<> StartOver();

    Scope mWayBack;
};
