// What the server keeps of each player's part in the recurring contests: the arena, the season and the two events.
//
// One rule holds for all of them. A player who skips a round stays in its ranking with his last result, so that there
// are rivals in a quiet week too, but is paid only for rounds that he took part in.
#pragma once

#include "server/social/Ranking.h"

struct RoundResult {
    int round = 0;
    double points = 0;
    int tier = 0;  // the season tier
    RECORD(RoundResult, round, points, tier)
};

// A player's results in one contest, the oldest first.
struct RoundResults {
    static constexpr bool canBeginAnew = true;
    std::vector<RoundResult> results;
    RECORD(RoundResults, results)

    // The result that counts in a round: that round's, or else the last one before it. Null if there is none.
    const RoundResult* StandingIn(int round) const {
        auto last = std::find_if(results.rbegin(), results.rend(), [&](auto& result) { return result.round <= round; });
        return last == results.rend() ? nullptr : &*last;
    }
    bool Has(int round) const { return StandingIn(round) && StandingIn(round)->round == round; }
    // The result for the current round, created if needed.
    RoundResult& Enter(int round) {
        if (results.empty() || results.back().round < round) results.push_back({round});
        return results.back();
    }
};

// A round is a week, and its points are the score after the latest fight.
struct ArenaResults : RoundResults {
    int64_t lastRank = 0;  // after the latest fight
    RECORD(ArenaResults, lastRank)
};

// A round is a week, and its points are those of the best fight.
struct SeasonResults : RoundResults {
    Records<SeasonRankMyScoreInfo> fights;  // the fights of the round that isn't paid yet
    int prevRank = 0;                       // the rank in the round that was paid last
    bool isFighting = false;
    RECORD(SeasonResults, fights, prevRank, isFighting)
};

// A round is one holding of the event.
struct SpecialResults : RoundResults {
    Shared<SPRankChannelInfo> channel;
    RECORD(SpecialResults, channel)
};

// The beginners' event, held once for each player in his first days.
struct NewbieResult {
    static constexpr bool canBeginAnew = true;
    Shared<NewbieChannelInfo> channel;
    double points = 0;
    RECORD(NewbieResult, channel, points)
};

// Ranks the players by the results that count in a round; `pointsOf` may leave one out.
template <class Contest>
Ranking RankResults(Realm& realm, int round, const std::function<std::optional<double>(const RoundResult&)>& pointsOf) {
    auto& all = realm.Owned<Contest>();
    return {realm, [&](const UserInfo& user) {
                auto* results = all.Look(user.uid);
                auto* last = results ? results->StandingIn(round) : nullptr;
                return last ? pointsOf(*last) : std::nullopt;
            }};
}

// The rankings as they stand, or stood at the end of a week.
Ranking StageRanking(const Realm& realm);
Ranking ArenaRanking(Realm& realm, int week);
Ranking SeasonRanking(Realm& realm, int week, int tier);
Ranking NewbieRanking(Realm& realm, int64_t uid);
Ranking SpecialRanking(Realm& realm, int64_t uid);

// A tier's group of the season as the caller is shown it. Others stand in it with their last results, but the caller only
// once he has fought in this round.
Ranking SeasonGroupSeenBy(Caller& caller, int tier);
// The tier of the season in which a player fights now.
int SeasonTier(Realm& realm, int64_t uid);
// Adds the player to the groups of the ranking events that he has unlocked.
void JoinRankEvents(Caller& caller);
