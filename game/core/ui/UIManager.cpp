/*
 * Opens, finds and closes the screens of a scene in four layers. OpenUI clones a template and
 * keeps the copy in mDicOpenUIs by its path, so that a hidden screen can be shown again without
 * another clone. A separate stack records the open screens, the latest at its end; the functions
 * that close several screens, or the uppermost one, work from it. Closing can change both
 * containers, so loops over them must allow for that.
 */
#include "game/core/ui/UIManager.h"

#include "engine/device/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Input.h"
#include "engine/ui/Transition.h"
#include "game/core/app/AppManager.h"
#include "game/core/assets/MonoPoolMgr.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/ui/CompleteMainQuestPopup.h"
#include "game/core/ui/GlobalFlowPopup.h"
#include "game/core/ui/PowerInfoPopup.h"
#include "game/core/ui/RollingMsgPopup.h"

void UIManager::OnCreate() {
    for (auto& root : {mBotCanvasTF, mMiddleCanvasTF, mTopCanvasTF, mScreenCanvasTF}) {
        if (!root) continue;
        for (UIBase* ui : root->GetAllBelow<UIBase>(true)) mAttachedSceneUIs.push_back(ui);
    }
}

void UIManager::RunScene() {
    SceneManagerBase::RunScene();
    // Any call can bring rewards, so the screen that shows them is loaded in advance.
    PreLoadUI("01_Contents/UI/Reward/RES/Bundle/RewardResultPopup", UIRootLayer::Top);

    struct Notes {
        const char* path;
        bool isBuiltin;
        Object* parent;
    };
    Object* screen = mScreenCanvasTF.Get();
    for (auto& notes :
         {Notes{GlobalFlowPopup::path, true, mFlowRootTF.Get()}, Notes{RollingMsgPopup::path, false, screen},
          Notes{PowerInfoPopup::path, false, screen}, Notes{CompleteMainQuestPopup::path, false, screen}}) {
        // The pooled copies were destroyed with the previous UI scene.
        MonoPoolMgr::I().DestroyFromPool(notes.path);
        auto original = ResourceMgr::I().Load<Object>(notes.path, notes.isBuiltin);
        // Registered under its path, by which it was also removed above. A template that doesn't
        // load is left out, and the others are still registered.
        if (original) MonoPoolMgr::I().RegistPool(notes.path, *original, 5, notes.parent);
    }
}

// ---- Opening ----

Object& UIManager::RootOf(UIRootLayer layer) const {
    // The scene must provide the root of the layer that is asked for. Any value without a case of
    // its own means the middle layer.
    switch (layer) {
        case UIRootLayer::Bottom:
            return *mBotCanvasTF;
        case UIRootLayer::Top:
            return *mTopCanvasTF;
        case UIRootLayer::Screen:
            return *mScreenCanvasTF;
        default:
            return *mMiddleCanvasTF;
    }
}

UIBase* UIManager::OpenUI(const std::string& path, bool isBuiltin, UIRootLayer rootType, bool openTop) {
    Object& root = RootOf(rootType);
    UIBase* ui = GetOpenUI(path);
    if (!ui) {
        auto original = ResourceMgr::I().Load<UIBase>(path, isBuiltin);
        if (!original) return nullptr;
        ui = original->Host().Clone(&root).Get<UIBase>();
        ui->ResPath = path;
        mDicOpenUIs[path] = ui;
    }
    // Hiding a screen uses this action up, so each opening has to set it again.
    ui->SetCheckOnDisableAction({this, &UIManager::CheckDestroyOnDisable});
    if (ui->Host().Parent() != &root) ui->Host().SetParent(&root, false);
    if (openTop) ui->SetAsLastSibling();
    // A screen that is open already becomes the first for the back key. Alarms are never on the stack.
    if (openTop && std::ranges::count(mLstOpenUIStack, ui)) PushOpenStack(*ui);
    ui->SetActive(true);
    return ui;
}

void UIManager::PreLoadUI(const std::string& path, UIRootLayer layer) {
    // Leaves a hidden copy under its path for the next OpenUI, unless isDestroyOnDisable removes
    // it again at once.
    if (UIBase* ui = OpenUI(path, false, layer, true)) ui->SetActive(false);
}

UIBase* UIManager::GetOpenUI(const std::string& path) const {
    auto found = mDicOpenUIs.find(path);
    return found == mDicOpenUIs.end() ? nullptr : found->second.Get();
}

UIBase* UIManager::GetSceneAttachedUI(const ComponentClass& type) const {
    for (auto& ui : mAttachedSceneUIs) {
        // Compares the exact class: a screen of a derived class isn't found by its base.
        if (ui && &ui->Class() == &type) return ui.Get();
    }
    return nullptr;
}

// ---- Closing ----

void UIManager::CheckDestroyOnDisable(const std::string& path) {
    UIBase* ui = GetOpenUI(path);
    if (!ui || !ui->isDestroyOnDisable) return;
    Transition::DestroyWhenGone(ui->Host());
    // Forgets the screen right away, so that opening the path again clones a new one instead of
    // reusing the one that is leaving.
    mDicOpenUIs.erase(path);
}

bool UIManager::CloseUI(const std::string& path) {
    UIBase* ui = GetOpenUI(path);
    if (ui) ui->CloseUI();
    // Tells whether the path has a screen, not whether it closed, since the screen's CloseUI may
    // refuse.
    return ui != nullptr;
}

// The uppermost screen is not always the last one opened: the notices of a new day open behind a reward that is shown.
void UIManager::CloseUILast(bool mayClose) {
    auto layer = [](const UIBase& ui) {
        auto* canvas = ui.Host().GetAbove<Canvas>();
        return canvas ? canvas->order : 0;
    };
    UIBase* top = nullptr;
    for (auto& ui : mLstOpenUIStack) {
        // Among equal layers the one later on the stack wins: of the orders 1, 3, 3, 2 it is the
        // second 3.
        if (ui && (!top || layer(*ui) >= layer(*top))) top = ui.Get();
    }
    if (!top) return;
    if (!mayClose || !top->isPossibleBackBtnEvent) return top->RefuseBack();
    AppManager::I().here.End();
    AppManager::I().line.Pause();
    top->CloseUI();
}

void UIManager::CloseAllUI() {
    while (UIBase* top = GetLastOpenedUI()) {
        // Stops at the first screen that the back key may not close, and at one that stands in the
        // scene, because mDicOpenUIs doesn't hold it. Those below it stay open.
        if (!top->isPossibleBackBtnEvent || !CloseUI(top->ResPath)) return;
        // Some screens don't close when asked, but do something else. Stop then, to avoid an endless loop.
        if (GetLastOpenedUI() == top) return;
    }
}

void UIManager::LeaveAllUI() {
    // Goes through a copy, latest first, because leaving a screen changes the stack. Unlike
    // CloseAllUI, it carries on past a screen that stays open.
    for (auto& ui : std::vector(mLstOpenUIStack.rbegin(), mLstOpenUIStack.rend())) {
        if (ui && ui->IsActive() && !ui->ResPath.empty()) ui->Leave();
    }
}

void UIManager::ResetUICanvas() {
    // Empties the map before the loop, because hiding a screen calls CheckDestroyOnDisable, which
    // could otherwise erase entries while they are being visited. It now finds nothing, so the
    // loop destroys each screen itself.
    auto screens = std::exchange(mDicOpenUIs, {});
    for (auto& [path, ui] : screens) {
        if (!ui) continue;
        ui->SetActive(false);
        ui->Host().Destroy();
    }
}

// ---- The stack of open screens ----

void UIManager::PushOpenStack(UIBase& ui) {
    // Messages aren't places where the player can be.
    if (GetLastOpenedUI() != &ui) {
        Input::I().OnScreenOpened();
        if (!ui.ResPath.empty()) AppManager::I().here.End();
    }
    // Drops the screen's earlier place along with destroyed ones, so that it stands on the stack
    // once, at the end.
    std::erase_if(mLstOpenUIStack, [&](auto& open) { return !open || open == &ui; });
    mLstOpenUIStack.push_back(&ui);
}

void UIManager::PopOpenStack(UIBase& ui) {
    if (mLstOpenUIStack.empty()) {
        return Log::Error("{0}는 mLstOpenUIStack 등록되어 있지 않음 로직 확인 요망", ui.Class().name);
    }
    // For a screen that isn't on the stack, this only clears out destroyed ones.
    std::erase_if(mLstOpenUIStack, [&](auto& open) { return !open || open == &ui; });
}

UIBase* UIManager::GetLastOpenedUI() const {
    return mLstOpenUIStack.empty() ? nullptr : mLstOpenUIStack.back().Get();
}

int UIManager::GetActiveUICount() const {
    return int(mLstOpenUIStack.size());
}
