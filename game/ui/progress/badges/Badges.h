// What the rules of all badges use. Each subject has a file with its questions, which only read the player's state, and a
// table that says which badge is lit by which of them:
//
//     bool SeasonTicket(const Facts&) { return GetAmount(eSubTypeResource::season_rank_ticket) > 0; }
//
//     const Rules rules{{season_rank_ticket, SeasonTicket}, {roulette, Roulette, Unlock::roulette}};
//
// Badges that only combine others are in PipmarkRules.cpp. Prices and maximum levels come from the same table rows that
// the server uses.
#pragma once

#include "game/ui/progress/PipmarkManager.h"
#include "game/userdata/client/UserDataManager.h"

namespace badges {

using Unlock = eLimitContentsType;
using enum ePipmarkType;

// The data that all questions read, and a result that several share.
struct Facts {
    explicit Facts(const Records<InGameNoticeInfo>& notices);

    const UserDataManager& data = UserDataManager::I();
    const UserInfoClient& user = *data.userInfo;
    const DateTime now;
    const int64_t unixNow;
    const Records<InGameNoticeInfo>& notices;
    // The categories of the quests that can be claimed.
    std::vector<eQuestCategory> completeQuests;
};

using Question = std::function<bool(const Facts&)>;

// A badge is lit if any of its rules applies. Rules of contents that are still locked don't: the badge would lead to a
// screen that the player can't open.
struct Rule {
    ePipmarkType badge;
    Question waits;
    Unlock content = Unlock::none;
};

// Joins a subject's rules with those of all others at program start.
class Rules {
public:
    Rules(std::initializer_list<Rule> rules) { All().insert(All().end(), rules); }
    static std::vector<Rule>& All();
};

inline constexpr ePlayerType heroes[] = {ePlayerType::zoffle, ePlayerType::dorvik, ePlayerType::pelmora,
                                         ePlayerType::quillo};

bool Has(const auto& list, const auto& element) {
    return std::ranges::find(list, element) != list.end();
}

// Without a cost there is no next step.
bool Covers(const auto& owned, const auto& cost) {
    return cost && owned >= *cost;
}

// Returns none if the constant is missing.
std::optional<int> Constant(std::string_view key);

// Whether a quest of this category can be claimed.
Question QuestDone(eQuestCategory category);

// The attendance board, season pass or event that is running now; null if there is none.
auto Running(const Facts& f, const auto& list, auto isIt) {
    return Find(list, [&](auto& info) { return isIt(*info) && info->start_date <= f.now && f.now <= info->end_date; });
}

}  // namespace badges
