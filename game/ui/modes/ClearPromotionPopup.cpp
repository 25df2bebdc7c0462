/*
 * Opens in answer to NetLinks::ShowPromotion, with a single number that decides everything: a tier
 * above 0 is a victory with that medal, anything else is a defeat.
 */
#include "engine/animate/Animator.h"
#include "engine/ui/Image.h"
#include "game/core/assets/SoundManager.h"
#include "game/net/NetLinks.h"
#include "game/tables/StageTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/modes/ResultPopup.h"
#include "game/userdata/queries/Pictures.h"

// The result of a promotion fight: the medal of the new tier after an animation, or the defeat.
class ClearPromotionPopup : public ResultPopup {
    COMPONENT(ClearPromotionPopup, obj_clear, obj_failed, animator, img_tier, txt_tier)

public:
    void SetInfo(int tier);

private:
    Ref<Object> obj_clear, obj_failed;
    Ref<Animator> animator;
    Ref<Image> img_tier;
    Ref<Text> txt_tier;
};

void ClearPromotionPopup::SetInfo(int tier) {
    bool clear = tier > 0;
    obj_clear->SetActive(clear);
    obj_failed->SetActive(!clear);
    txt_timer->SetActive(clear);
    SoundManager::I().PlaySFXOneShot(clear ? SOUND::promotion_win : SOUND::promotion_lose);
    // The defeat ends here with a shorter timer. Its text was hidden above, but the timer still
    // runs.
    if (!clear) return StartTimer(4);

    auto row = TableMgr::Get<tc_promotion>(tier);
    // A tier without a row leaves the name empty.
    txt_tier->text = row ? row->NAME : "";
    img_tier->sprite = LoadIcon("promotion/promotion_icon", tier);
    animator->Play("PLAY");
    StartTimer(10, 5);
}

// The variable exists for its initializer, which registers the popup during static initialization,
// before anything here is called.
[[maybe_unused]] static const bool joined = NetLinks::ShowPromotion.Answer(ResultPopup::Open<ClearPromotionPopup, int>);
