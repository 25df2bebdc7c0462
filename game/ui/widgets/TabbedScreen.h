// A screen of tabs, each of which opens a template of its own in `pages`. A page is made when it is first opened and
// draws itself; a tab whose content hasn't opened yet shows a lock.
//
//     <InventoryPopup style="page" title="가방" gap="0">
//       <Row style="page_tabs"><PageTab id="tab_zirev" text="구루트 장식" page=".../ZirevInfoPopup" contents="zirev"/></Row>
//       <Image id="pages" style="panel" grow="1"/>
#pragma once

#include "engine/ui/Toggle.h"
#include "game/core/ui/UIBase.h"
#include "game/util/Enums.h"

class PageTab : public Toggle {
    COMPONENT(PageTab, page, contents, obj_lock)

private:
    friend class TabbedScreen;
    bool IsLocked() const;
    void OnPointerClick(const PointerEvent&) override;

    // The whole path of the template.
    std::string page;
    eLimitContentsType contents{};
    Ref<Object> obj_lock;

    Ref<Object> mPage;
};

// Opens its first tab each time it is shown.
class TabbedScreen : public UIBase {
    COMPONENT(TabbedScreen, pages)
    ACTIONS(TabbedScreen, Shortcut)

public:
    // Opens a tab and returns its page. For a missing or locked tab it returns null, and the open tab stays.
    Object* OpenTab(int index);
    virtual void Shortcut(int index) { OpenTab(index); }

protected:
    void OnCreate() override;
    void OnShow() override;
    // A screen that closes keeps its page until it is shown again, because the page still shows while the screen fades.
    void CloseTabs();

private:
    friend class PageTab;
    Object* Open(PageTab& tab);
    void ShowLocks();

    Ref<Object> pages;
    std::vector<Ref<PageTab>> mTabs;
};
