/*
 * Collects the points that accounts yield and turns them into places. Sorting and numbering happen
 * once, in the constructor, so lookups and pages only read a finished list. The numbering of weeks
 * and the check of a reported score stand beside this as free functions.
 */
#include "server/social/Ranking.h"

#include "game/util/UtiltyHelper.h"

using namespace std::chrono_literals;

Ranking::Ranking(std::vector<Place> places) : mPlaces(std::move(places)) {
    std::ranges::stable_sort(mPlaces, std::greater(), &Place::points);
    int64_t rank = 0;
    for (auto& place : mPlaces) place.rank = ++rank;
}

static std::vector<Ranking::Place> PlayersWithPoints(const Realm& realm, const auto& pointsOf) {
    std::vector<Ranking::Place> places;
    for (auto& [uid, account] : realm.accounts.All()) {
        if (account.deletion) continue;
        if (auto points = pointsOf(*account.user)) places.push_back({uid, *points});
    }
    return places;
}

Ranking::Ranking(const Realm& realm, const std::function<std::optional<double>(const UserInfo&)>& pointsOf)
    : Ranking(PlayersWithPoints(realm, pointsOf)) {}

Ranking::Place Ranking::Of(int64_t uid) const {
    // A player without points still gets a place, with rank 0, so that a reply can show his own
    // row.
    auto place = std::ranges::find(mPlaces, uid, &Place::uid);
    return place == mPlaces.end() ? Place{uid} : *place;
}

std::span<const Ranking::Place> Ranking::Page(int64_t offset, int count) const {
    // An offset past the end gives an empty page; with 30 places, offset 20 and count 50 give the
    // last 10.
    auto rest = std::span(mPlaces).subspan(std::clamp<int64_t>(offset, 0, mPlaces.size()));
    return rest.first(std::min<size_t>(std::clamp(count, 0, longestPage), rest.size()));
}

int ThisWeek(const Realm& realm) {
    return UtiltyHelper::SelectWeeks(realm.Today());
}

int64_t StartOfWeek(int week) {
    DateTime monday(2024, 1, 1);
    // Counts from a known Monday, so the result holds whatever number SelectWeeks gives to that
    // week.
    return (monday + std::chrono::weeks(week - UtiltyHelper::SelectWeeks(monday))).Since1970() / 1s;
}

BigInteger ReadScore(const std::string& text) {
    Require(text.size() <= 200, eResult::invalid_request);
    BigInteger score = *Require(BigInteger::Parse(text), eResult::invalid_request);
    Require(score >= 0, eResult::invalid_request);
    return score;
}
