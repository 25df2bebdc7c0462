#include "game/core/app/TimeManager.h"
#include "game/ui/widgets/LobbyButton.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

// The lobby's button for the season, which is shown while a season runs. It has a mark if the player owns a ticket, or
// if time is running out.
class SeasonRankEventChecker : public Component {
    COMPONENT(SeasonRankEventChecker, btn_event, obj_states)

private:
    // In the order of `obj_states`.
    enum class SeasonRankState { none = -1, playable, join_end_soon, round_end_soon };
    static SeasonRankState ChooseState(DateTime now);

    void OnCreate() override { UserState::Changed.Add(this, &SeasonRankEventChecker::Refresh); }
    void OnShow() override { Refresh(); }
    void Refresh();

    Ref<LobbyButton> btn_event;
    std::vector<Ref<Object>> obj_states;
};

SeasonRankEventChecker::SeasonRankState SeasonRankEventChecker::ChooseState(DateTime now) {
    if (ResourceInfoExtension::GetAmount(eSubTypeResource::season_rank_ticket) <= 0) return SeasonRankState::none;
    if (now.DayOfWeek() == std::chrono::Sunday) return SeasonRankState::round_end_soon;
    return now.TimeOfDay() >= std::chrono::hours(22) ? SeasonRankState::join_end_soon : SeasonRankState::playable;
}

void SeasonRankEventChecker::Refresh() {
    if (!UserDataManager::I().userInfo) return;
    DateTime now = TimeManager::I().GetServerTime();
    btn_event->SetOffered(now < UserDataManager::I().seasonRankEndDate);
    int state = int(ChooseState(now));
    for (int i = 0; i < std::ssize(obj_states); ++i) obj_states[size_t(i)]->SetActive(i == state);
}
