#include "game/ui/progress/PipmarkManager.h"

#include "game/core/app/AppLinks.h"
#include "game/net/MessageCalls.h"
#include "game/net/NetLinks.h"
#include "game/ui/progress/PipmarkRules.h"
#include "game/userdata/client/UserState.h"

void PipmarkAttacher::OnCreate() {
    mIsCreated = true;
    PipmarkManager::Changed.Add(this, &PipmarkAttacher::Refresh);
    Refresh();
}

void PipmarkAttacher::SetType(ePipmarkType type) {
    pipmarkType = type;
    // If a badge is hidden before its OnCreate, OnCreate is never called, and the badge would not be updated again.
    if (mIsCreated) Refresh();
}

void PipmarkAttacher::Refresh() {
    if (pipmarkType != ePipmarkType::none) SetActive(PipmarkManager::I().GetPipmarkState(pipmarkType));
}

void PipmarkManager::Init() {
    UserState::Changed.Add(this, &PipmarkManager::CheckLobbyPipmark);
    NetLinks::NoticesArrived.Add(this, [this](const Records<InGameNoticeInfo>& notices) {
        mNotices = notices;
        UserState::MarkChanged();
    });
    AppLinks::ForgetPipmarks.Add(this, [this] { Host().Destroy(); });
    CheckLobbyPipmark();
}

bool PipmarkManager::GetPipmarkState(ePipmarkType type) const {
    return std::ranges::count(mLit, type) > 0;
}

void PipmarkManager::AskForNotices() {
    Network::SendInGameNoticeInfo();
}

void PipmarkManager::CheckLobbyPipmark() {
    auto lit = PipmarkRules::AskAll(mNotices);
    if (std::exchange(mLit, lit) != lit) Changed();
}

// Some badges depend on the time, so these timers count as a change of the player's state.
[[maybe_unused]] static const bool joined =
    AppLinks::CheckExpedition.Answer(UserState::MarkChanged) && AppLinks::CheckRoulette.Answer(UserState::MarkChanged);
