// Covers the screen while the game waits: for a server's answer, for the services at the start, for the world that is
// built between the login and the first battle. Nobody counts who waits: the last call decides.
#pragma once

#include "engine/observe/Event.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

class LoadingUIChecker : public Component {
    COMPONENT(LoadingUIChecker, objLoadingGlobalUI, objLoadingBlurUI, objLoadingCreateWorldUI, text_msg, img_progress)

public:
    // Raised by whoever makes the player wait, whether or not there is something to show it.
    static inline Event<void(bool isActive)> ActiveLoadingGlobalUIEvent;
    static inline Event<void(bool isActive)> ActiveLoadingBlurUIEvent;
    // How far the world is, from 1 to 5; 0 when it is there or won't come.
    static inline Event<void(int step)> ActiveLoadingCreateWorldUIEvent;

private:
    void OnCreate() override;
    void ActiveLoadingCreateWorldUI(int step);

    Ref<Object> objLoadingGlobalUI, objLoadingBlurUI, objLoadingCreateWorldUI;
    Ref<Text> text_msg;
    Ref<Image> img_progress;
};
