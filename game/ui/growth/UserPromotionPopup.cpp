/*
 * Lists the promotion tiers and starts the boss fight for the next one. The page takes its rows
 * from the promotion table once when it is shown, and refills the list whenever the user state
 * changes. A slot compares its row with the player's tier and cleared stages. The text from
 * LockReason then decides whether the slot shows the lock or the button. Pressing the button for a
 * tier not yet reached switches the game to the boss stage and closes the growth screen.
 */
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListAdapter.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/tables/StageTables.h"
#include "game/tables/StatGain.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/AbilitySlot.h"
#include "game/ui/widgets/EntryWidgets.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/Pictures.h"

// One tier, with its boss, the required stats, and the stats that it gives. Only the next tier can be fought for.
class PromotionSlot : public Component {
    COMPONENT(PromotionSlot, txt_tier_name, img_boss, img_tier, ability, needs, obj_title, btn_promotion, obj_lock,
              txt_lock, obj_clear, obj_pipmark)
    ACTIONS(PromotionSlot, OnClickPromotionBoss)

public:
    void SetInfo(const Shared<const tc_promotion>& row);
    void OnClickPromotionBoss();

private:
    // Why the tier can't be fought for yet; empty for the next tier and for those already reached.
    std::string LockReason() const;

    Ref<Text> txt_tier_name, txt_lock;
    Ref<Image> img_boss, img_tier;
    Ref<AbilityList> ability;
    Ref<NeedStats> needs;
    Ref<Button> btn_promotion;
    Ref<Object> obj_title, obj_lock, obj_clear, obj_pipmark;

    // Set by SetInfo, which has to run first, because LockReason and the click handler use the row
    // without a check.
    Shared<const tc_promotion> tc;
};

LIST_ADAPTER(PromotionListAdapter, Shared<const tc_promotion>, PromotionSlot);

// The promotion page. It lists all tiers, beginning at the player's own, and has a choice of the preset for the fight.
class UserPromotionPopup : public Component {
    COMPONENT(UserPromotionPopup, scrollView, preset)

private:
    void OnShow() override;

    Ref<PromotionListAdapter> scrollView;
    Ref<ContentPreset> preset;
};

static int UserTier() {
    return User().user_tier;
}

// ---- A tier ----

std::string PromotionSlot::LockReason() const {
    if (tc->TIER <= UserTier()) return "";
    auto stage = TableMgr::Get<tc_stage>(tc->UNLOCK);
    // The stage is checked before the tier. For a player at tier 3, tier 5 names its stage until
    // that is cleared, and only then asks for the previous promotion. A row whose stage isn't in
    // the table goes straight to the tier check.
    if (stage && User().userStageInfo.clear_stage_id < tc->UNLOCK)
        return LocalizeHelper::Format("{0}-{1}스테이지 클리어 시 도전 가능", stage->CHAPTER_ID, stage->STAGE_ID);
    return tc->TIER > UserTier() + 1 ? "이전 단계의 승급전을 완료해야 도전 가능합니다." : "";
}

void PromotionSlot::SetInfo(const Shared<const tc_promotion>& row) {
    tc = row;
    Host().name = fmt::format("promotion_{}", tc->TIER);
    btn_promotion->Host().name = fmt::format("btn_promotion_{}", tc->TIER);
    txt_tier_name->text = tc->NAME;
    img_boss->sprite = LoadPicture("01_Contents/UI/Growth/RES/Bundle/Textures/promo_", tc->BOSS_TID);
    img_tier->sprite = LoadIcon("promotion/promotion_icon", tc->TIER);
    ability->SetItems(AbilitiesOf(StatList(tc->STAT_TYPE, tc->STAT_VALUE)));
    needs->SetInfo(tc->NEED_PIERCE, tc->NEED_DEFENCE);
    obj_title->SetActive(tc->TITLE != 0);

    auto reason = LockReason();
    // Reached tiers have an empty reason too, so that alone doesn't make a tier the next one. At
    // tier 3, tier 3 is won, tier 4 is next once its stage is cleared, and tier 5 is neither.
    bool isWon = tc->TIER <= UserTier(), isNext = !isWon && reason.empty();
    img_tier->SetActive(isWon);
    obj_clear->SetActive(isWon);
    txt_lock->text = reason;
    obj_lock->SetActive(!reason.empty());
    btn_promotion->SetActive(reason.empty());
    btn_promotion->SetText(isWon ? "완료" : "도전");
    btn_promotion->selected = isNext;
    obj_pipmark->SetActive(isNext);
}

void PromotionSlot::OnClickPromotionBoss() {
    // The button stays visible on reached tiers, so a press there needs an answer. SetInfo hides
    // it on locked ones.
    if (tc->TIER <= UserTier()) return Refuse("이미 완료한 승급전입니다.");
    GlobalEvent::ChangeContent(eContentType::PromotionBigBossStage, tc->TIER, true, true);
    AppManager::I().CloseUI("01_Contents/UI/Growth/RES/Bundle/GrowthPopup");
}

// ---- The page ----

void UserPromotionPopup::OnShow() {
    UserState::Changed.Add(shown, [this] { scrollView->Refill(); });
    auto tiers = TableMgr::GetAllList<tc_promotion>();
    scrollView->SetItems({tiers.begin(), tiers.end()});
    // Items count from 0. With rows for tiers 1, 2, 3 in order, a player at tier 3 starts at item
    // 2. The lower bound keeps tier 0 from asking for item -1.
    scrollView->ScrollToItem(std::max(UserTier() - 1, 0));
    preset->SetInfo(eContentType::PromotionBigBossStage);
}
