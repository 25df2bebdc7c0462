#include "engine/ui/Toggle.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/net/Reconnect.h"

// Lets the player choose a language. Most labels change at once, but some texts are only updated by the reconnect that
// follows. So after the choice the popup can't be closed.
class ChangeLanguage : public UIBase {
    COMPONENT(ChangeLanguage, mLanguageNodes, obj_choice, btn_cross, changePopupObject)
    ACTIONS(ChangeLanguage, OnClickChangeLanguage, OnClickChange)

public:
    void OnClickChangeLanguage() {
        auto chosen = std::ranges::find_if(mLanguageNodes, [](auto& node) { return node.second->on; });
        if (chosen != mLanguageNodes.end()) LocalizeHelper::SetLocale(chosen->first);
        ShowConfirmation(true);
    }
    void OnClickChange() { Network::ForceDisconnectPopup("", false); }

private:
    void OnShow() override {
        UIBase::OnShow();
        for (auto& [locale, toggle] : mLanguageNodes) toggle->SetOn(locale == LocalizeHelper::Locale(), true);
        ShowConfirmation(false);
    }
    void ShowConfirmation(bool show) {
        changePopupObject->SetActive(show);
        obj_choice->SetActive(!show);
        btn_cross->SetActive(!show);
        isPossibleBackBtnEvent = !show;
    }

    std::map<eLocale, Ref<Toggle>> mLanguageNodes;
    Ref<Object> obj_choice, btn_cross, changePopupObject;
};
