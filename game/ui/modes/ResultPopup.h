#pragma once

#include "engine/ui/Text.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/UIBase.h"

// Base class of the result popups. A result is the only way out of a finished fight, so it closes by itself after some
// seconds of game time. However it is closed, it calls LeadOn exactly once. It stays visible until the content changes.
class ResultPopup : public UIBase {
    COMPONENT(ResultPopup, txt_timer, btn_close)
    ACTIONS(ResultPopup, CloseContent)

public:
    // Opens a result popup. If it can't be opened, the player returns to the stage, so as not to be stuck in the fight.
    template <class Popup, class... Args>
    static void Open(Args... args) {
        auto path = fmt::format("01_Contents/UI/Dungeon/RES/Bundle/{}", Popup::Describe().name);
        auto* popup = AppManager::I().OpenUI<Popup>(path);
        popup ? popup->SetInfo(args...) : ReturnToBasicStage();
    }

    void CloseContent();
    void CloseUI() override { CloseContent(); }
    void Leave() override { CloseUI(); }

protected:
    void OnShow() override;
    void OnHide() override;
    // Begins the countdown anew. For its first `held` seconds the result can't be closed.
    void StartTimer(float seconds, float held = 0);
    static void ReturnToBasicStage();
    virtual void LeadOn() { ReturnToBasicStage(); }

    Ref<Text> txt_timer;

private:
    Task<> TimerLoop(float seconds, float held);
    void SetClosable(bool isClosable);

    Ref<Object> btn_close;
    bool mIsClosable = false;
    Scope mTimer{[this] { return Path(); }};
};
