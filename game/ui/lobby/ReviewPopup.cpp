#include "game/core/app/AppManager.h"
#include "game/core/app/Support.h"
#include "game/core/ui/UIBase.h"
#include "game/net/HeroCalls.h"

// Asks once whether the player likes the game. If so, it asks for a rating in the store, and otherwise for feedback by
// mail. Any answer is reported to the server, so that the question isn't repeated.
class ReviewPopup : public UIBase {
    COMPONENT(ReviewPopup, obj_step1, obj_step2)
    ACTIONS(ReviewPopup, OnClickReview, OnClickStep2, OnClickMail)

public:
    void CloseUI() override {
        bool wasShown = IsActive();
        UIBase::CloseUI();
        if (wasShown) Network::SendReview();
    }
    void OnClickReview() {
        CloseUI();
        auto& app = AppManager::I();
        app.life.Run(app.OpenAppReview());
    }
    void OnClickStep2() { ShowPage(2); }
    void OnClickMail() {
        CloseUI();
        Support::WriteMail("개선사항");
    }

private:
    void OnShow() override {
        UIBase::OnShow();
        ShowPage(1);
    }
    void ShowPage(int page) {
        obj_step1->SetActive(page == 1);
        obj_step2->SetActive(page == 2);
    }

    Ref<Object> obj_step1, obj_step2;
};
