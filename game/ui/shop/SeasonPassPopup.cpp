#include "engine/ui/Repeater.h"
#include "engine/ui/Toggle.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/tables/TableMgr.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "game/core/ui/UIBase.h"
#include "game/net/RewardCalls.h"
#include "game/tables/AttendanceTables.h"
#include "game/tables/ConstTables.h"
#include "game/ui/progress/PipmarkRules.h"
#include "game/ui/shop/SeasonPassSubPopup.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"

namespace {

using Pass = Shared<const tc_season_pass>;

Shared<SeasonPassInfo> RunningInfo(const Pass& pass) {
    if (pass->PASS_TYPE != eSeasonPassType::fixed_date) return nullptr;
    return Find(UserDataManager::I().seasonPassInfos, [&](auto& info) { return info->pass_tid == pass->PASS_TID; });
}

// Both sides of every level are claimed.
bool IsFinished(const Pass& pass) {
    auto progress = FindHeld<UserSeasonPassInfo>(*UserDataManager::I().userInfo, pass->PASS_TID);
    auto levels = std::ranges::count_if(TableMgr::GetAllList<tc_season_pass_reward>(),
                                        [&](auto& level) { return level->PASS_TID == pass->PASS_TID; });
    return progress && std::ssize(progress->rewarded_free_reward_step) == levels &&
           std::ssize(progress->rewarded_paid_reward_step) == levels;
}

bool HasReward(const Pass& pass) {
    return PipmarkRules::CheckSeasonPass(pass->PASS_TID);
}

// The permanent and the running passes of a main category. With "sp_hide", none once all of them are finished.
std::vector<Pass> PassesOf(int category) {
    std::vector<Pass> passes;
    for (auto& pass : TableMgr::GetAllList<tc_season_pass>()) {
        if (pass->CATEGORY == category && (pass->PASS_TYPE == eSeasonPassType::permanent || RunningInfo(pass)))
            passes.push_back(pass);
    }
    auto hide = TableMgr::Get<tc_const>("sp_hide", 0);
    if (hide && hide->VALUE >= 1 && std::ranges::all_of(passes, IsFinished)) return {};
    std::ranges::stable_sort(passes, {}, [](auto& pass) { return pass->SORT_ORDER; });
    return passes;
}

}  // namespace

// The tab of one pass within its main category.
class SeasonPassCategory : public Toggle {
    COMPONENT(SeasonPassCategory, txt_title, objPipmark)

public:
    void SetSeasonPassCategory(const Pass& pass, bool isChosen) {
        Host().name = fmt::format("tab_pass_{}", pass->PASS_TID);
        argument = std::to_string(pass->PASS_TID);
        txt_title->text = pass->NAME;
        objPipmark->SetActive(HasReward(pass));
        SetOn(isChosen, true);
    }

private:
    Ref<Text> txt_title;
    Ref<Object> objPipmark;
};

// The season passes: main categories along the top, the passes of the chosen one at the side, and the chosen pass's page.
// It asks the server which passes run whenever it opens, and shows nothing until it knows.
class SeasonPassPopup : public UIBase {
    COMPONENT(SeasonPassPopup, popup, mainCategory, obj_pipmark, categories, subPopup, getAllSeasonPassReward)
    ACTIONS(SeasonPassPopup, OnChangeMainCategory, OnClickCategory)

public:
    void OnChangeMainCategory(int category) {
        cur_main_idx = category;
        Refresh();
    }
    void OnClickCategory(int pass_tid) {
        mPassTid = pass_tid;
        Refresh();
    }

private:
    void OnShow() override;
    void OnHide() override;
    Task<> Initialize();
    void SetLoading(bool isLoading);
    void Refresh();
    void ShowPasses(const std::vector<Pass>& passes);

    Ref<Object> popup, getAllSeasonPassReward;
    // Both by the CATEGORY of passes.
    std::vector<Ref<Toggle>> mainCategory;
    std::vector<Ref<Object>> obj_pipmark;
    Ref<Repeater> categories;
    Ref<SeasonPassSubPopup> subPopup;

    int cur_main_idx = 1, mPassTid = 0;
    bool mIsLoading = false;
};

void SeasonPassPopup::OnShow() {
    UIBase::OnShow();
    cur_main_idx = 1;
    mPassTid = 0;
    popup->SetActive(false);
    getAllSeasonPassReward->SetActive(false);
    shown.Run(Initialize());
}

void SeasonPassPopup::OnHide() {
    SetLoading(false);
    UIBase::OnHide();
}

void SeasonPassPopup::SetLoading(bool isLoading) {
    if (std::exchange(mIsLoading, isLoading) != isLoading) LoadingUIChecker::ActiveLoadingBlurUIEvent(isLoading);
}

Task<> SeasonPassPopup::Initialize() {
    SetLoading(true);
    auto call = co_await Network::SendGetSeasonPassInfo();
    SetLoading(false);
    if (!call) co_return CloseUI();
    Refresh();
    UserState::Changed.Add(shown, [this] { Refresh(); });
    // Periods end at midnight, and the daily refresh doesn't say which passes run next.
    GlobalEvent::MidnightRefreshCallback.Add(shown, [] { Network::SendGetSeasonPassInfo(); });
}

void SeasonPassPopup::Refresh() {
    std::map<int, std::vector<Pass>> spInfos;
    for (size_t i = 0; i < mainCategory.size(); ++i) {
        auto passes = PassesOf(int(i));
        mainCategory[i]->SetActive(!passes.empty());
        obj_pipmark.at(i)->SetActive(std::ranges::any_of(passes, HasReward));
        if (!passes.empty()) spInfos[int(i)] = std::move(passes);
    }
    popup->SetActive(!spInfos.empty());
    getAllSeasonPassReward->SetActive(spInfos.empty());
    if (spInfos.empty()) return;

    if (!spInfos.contains(cur_main_idx)) cur_main_idx = spInfos.begin()->first;
    mainCategory[size_t(cur_main_idx)]->SetOn(true, true);
    ShowPasses(spInfos[cur_main_idx]);
}

void SeasonPassPopup::ShowPasses(const std::vector<Pass>& passes) {
    auto found = std::ranges::find(passes, mPassTid, [](auto& pass) { return pass->PASS_TID; });
    const Pass& chosen = found != passes.end() ? *found : passes.front();
    mPassTid = chosen->PASS_TID;
    categories->Show<SeasonPassCategory>(
        passes, [&](SeasonPassCategory& tab, const Pass& pass) { tab.SetSeasonPassCategory(pass, pass == chosen); });
    subPopup->ChangePassInfo(chosen, RunningInfo(chosen));
}
