// Lists the stages of the basic battle by chapter. The player can enter all cleared stages and the next one.
#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UILinks.h"
#include "game/net/StageCalls.h"
#include "game/tables/StageTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/EntryWidgets.h"
#include "game/ui/widgets/RewardSlot.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/Pictures.h"

// Returns a reference, not a copy, so each call sees the user data as it is at that moment.
static const auto& Progress() {
    return User().userStageInfo;
}

// One stage, with its required stats, its rewards and a button to enter it.
class ChangeStageSlot : public Component {
    COMPONENT(ChangeStageSlot, txt_stage_name, needs, rewardSlots, btn_enter, obj_deactive, obj_cur_stage)
    ACTIONS(ChangeStageSlot, OnClickSlot)

public:
    void SetInfo(const Shared<const tc_stage>& row);
    // The cell does not send the request itself. It passes its stage up as text to the action
    // named "Enter" in ChangeStagePopup, so that name has to match in both places.
    void OnClickSlot() { Host().CallAbove("Enter", std::to_string(tid)); }

private:
    Ref<Text> txt_stage_name;
    Ref<NeedStats> needs;
    Ref<RewardRow> rewardSlots;
    Ref<Object> btn_enter, obj_deactive, obj_cur_stage;
    int tid = 0;
};
LIST_ADAPTER(ChangeStageSlotListAdapter, Shared<const tc_stage>, ChangeStageSlot);

void ChangeStageSlot::SetInfo(const Shared<const tc_stage>& row) {
    tid = row->TID;
    Host().name = fmt::format("stage_{}", tid);
    txt_stage_name->text = LocalizeHelper::Format("Stage.{0}", row->STAGE_ID);
    needs->SetInfo(row->NEED_PIERCE, row->NEED_DEFENCE);

    auto rewards = RewardsToShow(row->Rewards());
    // REWARD_BOX is a separate column, added after the ordinary rewards. A value of 0 means that
    // the stage has no box.
    if (row->REWARD_BOX > 0) rewards.push_back({eRewardMainType::random_box, row->REWARD_BOX});
    rewardSlots->SetItems(rewards);

    // With stage 12 cleared, 13 is open and 14 is not; a new player at 0 can enter stage 1. This
    // relies on consecutive TIDs, also across chapters.
    bool isOpen = tid <= Progress().clear_stage_id + 1;
    btn_enter->SetActive(isOpen);
    obj_deactive->SetActive(!isOpen);
    obj_cur_stage->SetActive(tid == Progress().cur_stage_id);
}

// Shows the current stage when it opens.
class ChangeStagePopup : public UIBase {
    COMPONENT(ChangeStagePopup, txt_chapter_name, img_banner, listAdapter)
    ACTIONS(ChangeStagePopup, OnClickChangeChapter, Enter)

public:
    // Moves on by this number of chapters.
    void OnClickChangeChapter(int value);
    void Enter(int tid);

private:
    void OnCreate() override;
    void OnShow() override;
    void ShowChapter(int chapter, float scrollTime);
    std::optional<int> RowToScrollTo() const;

    Ref<Text> txt_chapter_name;
    Ref<Image> img_banner;
    Ref<ChangeStageSlotListAdapter> listAdapter;

    // Filled once in OnCreate, in table order. A chapter gets its key together with its first
    // stage, so no list in the map is empty, and ShowChapter can read stages[0].
    std::map<int, std::vector<Shared<const tc_stage>>> stageInfosByChapterID;
    int chapter_id = 0;
};

void ChangeStagePopup::OnCreate() {
    for (auto& row : TableMgr::GetAllList<tc_stage>()) stageInfosByChapterID[row->CHAPTER_ID].push_back(row);
}

void ChangeStagePopup::OnShow() {
    UIBase::OnShow();
    // Only the rows are refilled. Calling ShowChapter here would scroll the list and take the
    // player away from the stage he was looking at.
    UserState::Changed.Add(shown, [this] { listAdapter->Refill(); });
    if (auto current = TableMgr::Get<tc_stage>(Progress().cur_stage_id)) ShowChapter(current->CHAPTER_ID, 0);
}

void ChangeStagePopup::OnClickChangeChapter(int value) {
    // The check protects the at() calls in ShowChapter and RowToScrollTo, which throw for an
    // unknown chapter. From chapter 1, a value of -1 asks for chapter 0; if the map has no such
    // key, the player gets the message and the chapter stays.
    if (stageInfosByChapterID.contains(chapter_id + value)) return ShowChapter(chapter_id + value, 0.5f);
    AppManager::I().OpenGlobalFlowUI(LocalizeHelper::GetText("스테이지가 없습니다."), 0.5f);
}

void ChangeStagePopup::ShowChapter(int chapter, float scrollTime) {
    // Must be set before RowToScrollTo, which takes the chapter from this member.
    chapter_id = chapter;
    auto& stages = stageInfosByChapterID.at(chapter);
    txt_chapter_name->text = LocalizeHelper::Format("Chapter {0}", chapter);
    img_banner->sprite = LoadPicture("01_Contents/UI/Dungeon/RES/Bundle/Textures/bg_stage_frame_", stages[0]->BG_TID);
    listAdapter->SetItems(stages);
    if (auto row = RowToScrollTo()) listAdapter->ScrollToItem(*row, scrollTime);
}

// The current stage or, in another chapter, the last stage that is open.
std::optional<int> ChangeStagePopup::RowToScrollTo() const {
    auto& stages = stageInfosByChapterID.at(chapter_id);
    int next = Progress().clear_stage_id + 1;
    // The order is the priority. With current stage 7 and stage 9 cleared, next is 10: the chapter
    // with stage 7 scrolls to 7 even if it also contains 10, and a chapter with only 10 scrolls to
    // 10.
    for (int tid : {Progress().cur_stage_id, next}) {
        auto found = std::ranges::find(stages, tid, &tc_stage::TID);
        if (found != stages.end()) return int(found - stages.begin());
    }
    auto nextRow = TableMgr::Get<tc_stage>(next);
    // A chapter before that of the next stage is open to its end, so a chapter of 10 stages gives
    // row 9. A later chapter gives no row, and ShowChapter then leaves the scroll position alone.
    if (nextRow && chapter_id < nextRow->CHAPTER_ID) return int(stages.size()) - 1;
    return std::nullopt;
}

void ChangeStagePopup::Enter(int tid) {
    auto move = [this] {
        // Closes before the test below, so the popup goes away in both cases.
        CloseUI();
        // If the player has entered another mode meanwhile, it returns to the chosen stage when it ends.
        if (UILinks::CurContent() != eContentType::BasicStage) return;
        // Reads the current stage when this runs instead of capturing tid, so it follows the user
        // data at that time.
        GlobalEvent::ChangeContent(eContentType::BasicStage, Progress().cur_stage_id, false, true);
    };
    Network::SendEnterBasicStage(tid, true).Then({this, move});
}
