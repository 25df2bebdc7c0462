#include "game/core/app/GlobalEvent.h"
#include "game/core/app/TimeManager.h"
#include "game/tables/QuestTables.h"
#include "game/userdata/Merge.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/client/UserState.h"
#include "game/userdata/queries/UserInfoExtension.h"

using enum eQuestActionType;

// Counts what only the client knows: killed monsters and seconds of play. The counts are added to the player's quests
// at once, so that all screens show them, and are sent with the next request for a reward.
class ClientSideQuestChecker : public Component {
    COMPONENT(ClientSideQuestChecker)

private:
    void OnCreate() override;
    void UpdatePlayTimeQuest(DateTime serverTime);

    // The next second that can be counted, since 1970.
    int64_t nextUpdateTime = 0;
};

static bool AsksFor(const QuestInfo& quest, eQuestActionType action) {
    auto row = tc_quest::Of(quest);
    return row && row->ACTION_TYPE == action;
}

static Records<QuestInfo> QuestsOf(eQuestActionType action) {
    Records<QuestInfo> quests;
    auto user = UserDataManager::I().userInfo;
    if (!user) return quests;
    for (auto& quest : user->userQuestInfo.questInfos) {
        if (AsksFor(*quest, action)) quests.push_back(quest);
    }
    return quests;
}

static void Count(eQuestActionType action, int amount) {
    for (auto& quest : QuestsOf(action)) {
        auto row = tc_quest::Of(*quest);
        bool wasComplete = row->IsComplete(quest->currentValue);
        quest->currentValue += amount;
        // Updates the badges when a quest is completed.
        if (!wasComplete && row->IsComplete(quest->currentValue)) UserState::MarkChanged();
    }
    GlobalEvent::UpdateClientSideQuestEvent();
}

static Records<QuestInfo> GetCurClientsideQuestInfos() {
    Records<QuestInfo> copies;
    for (auto action : {플레이타임, 몬스터처치하기}) {
        for (auto& quest : QuestsOf(action)) copies.push_back(std::make_shared<QuestInfo>(*quest));
    }
    return copies;
}

// A reply may contain an older count than the client's, so the higher one is kept. When a quest starts over, its date
// changes and the new count is taken.
static void KeepCount(const Shared<QuestInfo>& quest, const Shared<QuestInfo>& before) {
    if (!before || before->step != quest->step || before->update_date != quest->update_date) return;
    if (AsksFor(*quest, 플레이타임) || AsksFor(*quest, 몬스터처치하기))
        quest->currentValue = std::max(quest->currentValue, before->currentValue);
}

void ClientSideQuestChecker::OnCreate() {
    GlobalEvent::MonsterKillEvent.Add(this, [](int kill_count) { Count(몬스터처치하기, kill_count); });
    TimeManager::RefreshTimeEvent.Add(this, &ClientSideQuestChecker::UpdatePlayTimeQuest);
    UserInfoExtension::GetCurClientsideQuestInfosEvent.Add(this, GetCurClientsideQuestInfos);
    Merged<QuestInfo>.Add(this, KeepCount);
}

// Counts one second at most, however far the clock has moved. If the clock goes back a little, no second is counted
// twice. After a larger correction, counting continues from the new time.
void ClientSideQuestChecker::UpdatePlayTimeQuest(DateTime serverTime) {
    int64_t now = serverTime.Since1970() / std::chrono::seconds(1);
    constexpr int64_t longestWait = 60;
    if (now < nextUpdateTime && nextUpdateTime - now <= longestWait) return;
    nextUpdateTime = now + 1;
    Count(플레이타임, 1);
}
