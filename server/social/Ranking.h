// Players or clans in the order of their points. No ranking is stored: each is made from the records when somebody asks, so
// that it can't disagree with them.
#pragma once

#include "server/Mail.h"

class Ranking {
public:
    struct Place {
        int64_t uid = 0;
        double points = 0;
        int64_t rank = 0;  // from 1; 0 if unranked
    };

    // With equal points, the one listed first ranks higher.
    explicit Ranking(std::vector<Place> places);
    // Ranks the players who have points, except those whose accounts are being deleted.
    Ranking(const Realm& realm, const std::function<std::optional<double>(const UserInfo&)>& pointsOf);

    const std::vector<Place>& All() const { return mPlaces; }
    Place Of(int64_t uid) const;
    // At most a hundred places.
    std::span<const Place> Page(int64_t offset = 0, int count = longestPage) const;

    // Players as the rows of a reply, which are RankInfo or SeasonRankInfo.
    template <class Row>
    static Shared<Row> RowOf(const Realm& realm, decltype(Row::type) type, const Place& place) {
        auto& user = *Require(realm.accounts.Look(place.uid), eResult::invalid_uid)->user;
        return std::make_shared<Row>(type, user.uid, user.nick, place.points, place.rank, user.viewInfo);
    }
    template <class Row>
    static Records<Row> RowsOf(const Realm& realm, decltype(Row::type) type, std::span<const Place> places) {
        Records<Row> rows;
        for (auto& place : places) {
            // A damaged account is passed over.
            if (realm.accounts.Look(place.uid)) rows.push_back(RowOf<Row>(realm, type, place));
        }
        return rows;
    }
    // Gives a reply a page as its `rankInfos` and the caller's row as its `myRankInfo`.
    template <class Res, class Row = decltype(Res::myRankInfo)::element_type>
    Res Reply(const Caller& caller, decltype(Row::type) type, int64_t offset = 0, int count = longestPage) const {
        Res reply;
        reply.rankInfos = RowsOf<Row>(caller.realm, type, Page(offset, count));
        reply.myRankInfo = RowOf<Row>(caller.realm, type, Of(caller.user.uid));
        return reply;
    }

private:
    static constexpr int longestPage = 100;
    std::vector<Place> mPlaces;
};

// The number of this week; weeks begin on Mondays.
int ThisWeek(const Realm& realm);
// When a week begins, in seconds since 1970.
int64_t StartOfWeek(int week);

// The damage that a client reports; refuses the call unless it is a number that rankings can add up.
BigInteger ReadScore(const std::string& text);

// Grants the next reward for a number of fights. `record` counts both the fights and the claimed steps.
template <class Table>
void ClaimPlayReward(Caller& caller, auto& record) {
    auto next = TableMgr::Get<Table>(++record.rewardedPlayCountStep);
    Require(next && record.playCount >= next->PLAY_COUNT, eResult::not_have_reward);
    caller.Grant(next->Rewards());
}

// Mails those of these rewards that the player has reached, but not claimed.
template <class Table>
void MailPlayRewards(Caller& caller, const std::string& title, const auto& record) {
    std::vector<RewardInfo> due;
    for (auto& step : TableMgr::GetAllList<Table>()) {
        if (step->STEP > record.rewardedPlayCountStep && step->PLAY_COUNT <= record.playCount)
            std::ranges::copy(step->Rewards(), std::back_inserter(due));
    }
    MailUnclaimed(caller, title, due);
}
