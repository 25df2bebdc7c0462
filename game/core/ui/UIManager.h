// Opens screens by the asset paths of their templates and keeps them: a screen that is opened again is only shown. It is
// the manager of the scene UIScene, whose four canvases are its layers. The rest of the game reaches it through the
// application root, which also answers in scenes that have no interface.
#pragma once

#include "game/core/app/SceneManagerBase.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UIRootLayer.h"

class UIManager : public SceneManagerBase {
    COMPONENT(UIManager, mBotCanvasTF, mMiddleCanvasTF, mTopCanvasTF, mScreenCanvasTF, mFlowRootTF)

public:
    void RunScene() override;

    // Shows a screen, in front of its layer if asked; null when its template can't be loaded.
    UIBase* OpenUI(const std::string& path, bool isBuiltin, UIRootLayer rootType, bool openTop);
    // Creates a screen in advance, so that it opens quickly later.
    void PreLoadUI(const std::string& path, UIRootLayer layer);
    // The screen of this path, shown or hidden; null when it isn't kept.
    UIBase* GetOpenUI(const std::string& path) const;
    // A screen of exactly this class that stands in the UI scene itself, or null.
    template <class T>
    T* GetSceneAttachedUI() const {
        return static_cast<T*>(GetSceneAttachedUI(T::Describe()));
    }

    // False when no screen of this path is kept.
    bool CloseUI(const std::string& path);
    // Closes the uppermost screen. If the back key may not close it, or `mayClose` is false, calls its RefuseBack instead.
    void CloseUILast(bool mayClose = true);
    // Closes screens from the top down to the first that may not be closed or wasn't opened by a path.
    void CloseAllUI();
    // Closes all screens that were opened by a path, whether the back key may close them or not.
    void LeaveAllUI();

    void PushOpenStack(UIBase& ui);
    void PopOpenStack(UIBase& ui);
    UIBase* GetLastOpenedUI() const;
    int GetActiveUICount() const;

    // Destroys all screens that were opened.
    void ResetUICanvas();

protected:
    void OnCreate() override;

private:
    Object& RootOf(UIRootLayer layer) const;
    UIBase* GetSceneAttachedUI(const ComponentClass& type) const;
    void CheckDestroyOnDisable(const std::string& path);

    // The layers, and the place on the uppermost one where short notes line up.
    Ref<Object> mBotCanvasTF, mMiddleCanvasTF, mTopCanvasTF, mScreenCanvasTF, mFlowRootTF;
    std::map<std::string, Ref<UIBase>> mDicOpenUIs;
    // The open screens, the uppermost last.
    std::vector<Ref<UIBase>> mLstOpenUIStack;
    std::vector<Ref<UIBase>> mAttachedSceneUIs;
};
