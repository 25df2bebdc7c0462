/*
 * Switches between tabs so that one page shows at a time, and clones a page from its template when
 * it is first opened. Taps and OpenTab both end in Open, which turns down hidden and locked tabs
 * before it closes the current one.
 */
#include "game/ui/widgets/TabbedScreen.h"

#include "engine/ui/UiSound.h"
#include "game/core/app/AppManager.h"
#include "game/core/assets/ResourceMgr.h"
#include "game/core/ui/UILinks.h"
#include "game/userdata/client/UserState.h"

bool PageTab::IsLocked() const {
    return contents != eLimitContentsType::none && UILinks::IsContentsLocked(contents);
}

void PageTab::OnPointerClick(const PointerEvent&) {
    if (IsLocked()) return AppManager::I().OpenMsgFlow(UILinks::ShowContentsLockMsg(contents));
    if (!on) UiSound::Play(sound);
    Host().GetAbove<TabbedScreen>()->Open(*this);
}

void TabbedScreen::OnCreate() {
    for (PageTab* tab : Host().GetAllBelow<PageTab>(true)) mTabs.emplace_back(tab);
}

void TabbedScreen::OnShow() {
    UIBase::OnShow();
    // Without this, a tab left on from the last showing would make Open return early, with its old
    // page still there.
    CloseTabs();
    UserState::Changed.Add(shown, [this] { ShowLocks(); });
    ShowLocks();
    for (auto& tab : mTabs) {
        // Stops at the first tab that is neither hidden nor locked.
        if (Open(*tab)) break;
    }
}

Object* TabbedScreen::OpenTab(int index) {
    return index >= 0 && index < std::ssize(mTabs) ? Open(*mTabs[size_t(index)]) : nullptr;
}

Object* TabbedScreen::Open(PageTab& tab) {
    if (!tab.Host().IsActiveSelf() || tab.IsLocked()) return nullptr;
    if (tab.on) return tab.mPage.Get();
    CloseTabs();
    tab.SetOn(true, true);
    // The clone stays in mPage, so returning to a tab shows the same page again.
    if (!tab.mPage) tab.mPage = &ResourceMgr::I().Load<Object>(tab.page)->Clone(pages.Get());
    tab.mPage->SetActive(true);
    return tab.mPage.Get();
}

void TabbedScreen::CloseTabs() {
    for (auto& tab : mTabs) {
        if (!tab) continue;
        tab->SetOn(false, true);
        if (tab->mPage) tab->mPage->SetActive(false);
    }
}

void TabbedScreen::ShowLocks() {
    for (auto& tab : mTabs) tab->obj_lock->SetActive(tab->IsLocked());
}
