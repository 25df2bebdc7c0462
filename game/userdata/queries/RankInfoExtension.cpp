/*
 * Turns ranks, scores and season tiers into rich text and pictures. The rank type decides how a
 * score is written: in a stage ranking the score is itself a stage tid, power and clan raid scores
 * are shortened with units, and the others get thousand commas. GetRankText puts the closing tag
 * after the opening one from GetColorByRank, so code that takes the colour alone has to close it
 * itself.
 */
#include "game/userdata/queries/RankInfoExtension.h"

#include "engine/math/BigInteger.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/tables/StageTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/StringExtension.h"

static std::string ScoreText(double score, bool inUnits) {
    return inUnits ? UICommonMethod::GetResourceUnit(BigInteger(score)) : UICommonMethod::GetThousandCommaText(score);
}

namespace RankInfoExtension {

std::string GetColorByRank(int64_t rank) {
    // Each pair holds the last rank of a band. The first band that reaches the rank wins, so they
    // must stay in ascending order: rank 10 takes the first colour, 11 the second, and 3001 falls
    // through to the grey, as do 0 and negative ranks.
    static constexpr std::pair<int, const char*> colors[] = {
        {10, "#FA4646"}, {50, "#E66400"}, {200, "#FA14FA"}, {1000, "#00BEFA"}, {3000, "#64FA64"}};
    for (auto [last, color] : colors) {
        if (rank >= 1 && rank <= last) return fmt::format("<color={}>", color);
    }
    return "<color=#afafaf>";
}

std::string GetRankText(int64_t rank, bool withBracket) {
    auto text = rank >= 1 && rank <= 10000 ? LocalizeHelper::Format("{0}위", rank) : LocalizeHelper::GetText("순위 밖");
    return GetColorByRank(rank) + (withBracket ? "[" + text + "]" : text) + "</color>";
}

std::string GetStageName(int stagetid) {
    auto stage = TableMgr::Get<tc_stage>(stagetid);
    return stage ? fmt::format("{}-{}", stage->CHAPTER_ID, stage->STAGE_ID) : LocalizeHelper::GetText("기록 없음");
}

std::string GetScoreName(eRankType rankType, double score) {
    // The clamp comes before the cast because converting a double outside the range of int is
    // undefined; a negative score becomes tid 0.
    if (rankType == eRankType::stage) return GetStageName(int(std::clamp(score, 0., double(INT32_MAX))));
    return ScoreText(score, rankType == eRankType::power || rankType == eRankType::clan_raid);
}

std::string GetScoreName(eClanRankType rankType, double score) {
    return ScoreText(score, rankType == eClanRankType::clan_raid || rankType == eClanRankType::clan_raid_prev);
}

std::string GetSeasonRankTierStr(eSeasonRankTier tier) {
    return StringExtension::NameAt({"브론즈", "실버", "골드", "플레티넘", "다이아몬드", "챔피언"}, int(tier));
}

SpritePtr GetRankingEmblemSprite(int64_t rank) {
    return LoadPicture("01_Contents/Global/Common/RES/Bundle/Textures/rank_", rank);
}

SpritePtr GetSeasonRankTierImg(eSeasonRankTier tier) {
    return LoadPicture("01_Contents/UI/Dungeon/RES/Bundle/Textures/trophy_", int(tier));
}

SpritePtr GetPvpRankTierImg(int icon) {
    return LoadPicture("01_Contents/UI/Pvp/RES/Bundle/Textures/pvp_trophy_", icon);
}

}  // namespace RankInfoExtension
