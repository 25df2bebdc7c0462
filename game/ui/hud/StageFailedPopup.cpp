#include "engine/ui/Button.h"
#include "engine/ui/Repeater.h"
#include "game/battle/scene/StageInfoExtension.h"
#include "game/core/app/GlobalEvent.h"
#include "game/tables/StageTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

// A line that leads to a place where the heroes can grow. While that place is locked, the line shows a lock, and says what
// opens it when it is touched.
class AdviceLine : public Component {
    COMPONENT(AdviceLine, contents, shortcut, txt_advice, obj_arrow, obj_lock)
    ACTIONS(AdviceLine, MoveContent)

public:
    using Needs = Button;
    void SetInfo(const tc_stage_failed& row);
    void MoveContent();

private:
    void OnShow() override;
    bool IsLocked() const { return !ContentsManager::CheckContentsOpen(contents); }
    void ShowLock();

    eLimitContentsType contents = eLimitContentsType::none;
    int shortcut = 0;
    Ref<Text> txt_advice;
    Ref<Object> obj_arrow, obj_lock;
};

// After a defeat, shows which stats are too low and how to improve them. The fight goes on beside it. The content stays
// as it was at the defeat until the player closes it.
class StageFailedPopup : public Component {
    COMPONENT(StageFailedPopup, txt_auto_off, obj_pierce, obj_defence, obj_popup, obj_conditions, max_button)
    ACTIONS(StageFailedPopup, OnClickStats, OnClickClose)

public:
    // Shows or hides the list of places where pierce and defence can be raised.
    void OnClickStats() { obj_popup->SetActive(!obj_popup->IsActive()); }
    void OnClickClose() { SetActive(false); }

private:
    void OnShow() override;
    void OnLateUpdate() override;

    Ref<Object> txt_auto_off, obj_pierce, obj_defence, obj_popup;
    Ref<Repeater> obj_conditions;
    // The highest number of lines, with those for the shop.
    int max_button = 8;
};

void AdviceLine::SetInfo(const tc_stage_failed& row) {
    Host().name = fmt::format("advice_{}", int(row.TYPE));
    contents = row.LIMIT_CONTENT_TYPE;
    shortcut = row.SHORTCUT;
    txt_advice->text = row.NAME;
    Host().Get<Button>()->SetInteractable(ContentsManager::CanMoveContents(contents));
    ShowLock();
}

void AdviceLine::OnShow() {
    UserState::Changed.Add(shown, [this] { ShowLock(); });
    ShowLock();
}

void AdviceLine::ShowLock() {
    obj_lock->SetActive(IsLocked());
    obj_arrow->SetActive(!IsLocked() && ContentsManager::CanMoveContents(contents));
}

// The advice stays beside a message about a lock, so that the player can follow another line.
void AdviceLine::MoveContent() {
    if (IsLocked()) return ContentsManager::TellOfLock(contents);
    Host().GetAbove<StageFailedPopup>()->OnClickClose();
    ContentsManager::MoveContents(contents, shortcut);
}

// One row for each check that fails, in the order of the table. If a check has several rows, its first one is shown.
static std::vector<Shared<const tc_stage_failed>> Advice(int chapter, int room) {
    auto rows = TableMgr::GetList<tc_stage_failed>(chapter);
    std::vector<Shared<const tc_stage_failed>> advice;
    for (auto& row : rows) {
        if (std::ssize(advice) >= room) break;
        auto isAlike = [&](auto& other) { return other->TYPE == row->TYPE; };
        if (std::ranges::none_of(advice, isAlike) && StageInfoExtension::Check(*row))
            advice.push_back(*std::find_if(rows.begin(), rows.end(), isAlike));
    }
    return advice;
}

void StageFailedPopup::OnShow() {
    // A defeat switches it off right after it has opened this panel.
    txt_auto_off->SetActive(GlobalEvent::IsTryStage());
    obj_popup->SetActive(false);
    auto stage = TableMgr::Get<tc_stage>(User().userStageInfo.cur_stage_id);
    if (!stage) return;
    bool pierce = StageInfoExtension::CheckPierce(), defence = StageInfoExtension::CheckDefence();
    obj_pierce->SetActive(pierce);
    obj_defence->SetActive(defence);
    obj_conditions->Show<AdviceLine>(Advice(stage->CHAPTER_ID, max_button - 2 - pierce - defence),
                                     [](AdviceLine& line, auto& row) { line.SetInfo(*row); });
}

void StageFailedPopup::OnLateUpdate() {
    // The player has switched it on again.
    if (GlobalEvent::IsTryStage()) txt_auto_off->SetActive(false);
}
