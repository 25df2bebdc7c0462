// Base of every screen and popup. While it is shown it stands on the stack of open screens, whose uppermost one the back
// key closes. Screens that override the hooks call those of this class first.
#pragma once

#include "engine/observe/Callback.h"
#include "engine/ui/RectTransform.h"

class UIBase : public Component {
    COMPONENT(UIBase, isPossibleBackBtnEvent, isDestroyOnDisable)
    ACTIONS(UIBase, CloseUI)

public:
    using Needs = RectTransform;
    // The asset path by which it was opened; empty for those that stand in a scene.
    std::string ResPath;
    // Whether the back key may close it. The same applies when another screen closes all others.
    bool isPossibleBackBtnEvent = true;
    // Destroys the screen when it is hidden, so that it is created anew each time it is opened.
    bool isDestroyOnDisable = false;

    // Hides it. Screens override this to refuse or to do more.
    virtual void CloseUI();
    // The back key was pressed, but may not close it.
    virtual void RefuseBack() {}
    // Closes it although it may refuse to, because the player goes elsewhere.
    virtual void Leave();
    // Called once, with its path, when it is hidden the next time.
    void SetCheckOnDisableAction(Callback<const std::string&> action) { mCheckOnDisableAction = std::move(action); }
    // Draws it above its neighbours.
    void SetAsLastSibling() { Host().SetAsLastSibling(); }

protected:
    void OnShow() override;
    void OnHide() override;

private:
    Callback<const std::string&> mCheckOnDisableAction;
};
