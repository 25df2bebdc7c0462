// Covers the screen while the game waits: for a server's answer, for the services at the start, for the world that is
// built between the login and the first battle. Calls aren't counted: the last one decides whether the cover shows.
#pragma once

#include "engine/observe/Event.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/Transition.h"

class LoadingUIChecker : public Component {
    COMPONENT(LoadingUIChecker, objLoadingGlobalUI, objLoadingBlurUI, objLoadingCreateWorldUI, text_msg, img_progress)

public:
    // Shows or hides the loading cover. May be raised even if no cover exists.
    static inline Event<void(bool isActive)> ActiveLoadingGlobalUIEvent;
    static inline Event<void(bool isActive)> ActiveLoadingBlurUIEvent;
    // The progress of building the world, from 1 to 5; 0 when it has finished or failed.
    static inline Event<void(int step)> ActiveLoadingCreateWorldUIEvent;
    // Whether one of the covers is shown, which takes all touches and the back key.
    static inline Event<bool()> IsCovered;

private:
    void OnCreate() override;
    void Cover(Object& cover, bool isActive);
    void ActiveLoadingCreateWorldUI(int step);

    Ref<Object> objLoadingGlobalUI, objLoadingBlurUI, objLoadingCreateWorldUI;
    Ref<Text> text_msg;
    Ref<Image> img_progress;
    // The text field that was edited when a cover came.
    Ref<Component> mEdited;
    std::optional<Transition::Hold> mHold;
};
