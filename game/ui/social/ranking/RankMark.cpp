/*
 * Shows either a medal or a text: ranks 1 to 3 clear the text, others hide the medal.
 */
#include "game/ui/social/ranking/RankMark.h"

#include "game/userdata/queries/RankInfoExtension.h"

void RankMark::SetRank(int64_t rank) {
    bool hasMedal = rank >= 1 && rank <= 3;
    img_rank->SetActive(hasMedal);
    if (hasMedal) img_rank->sprite = RankInfoExtension::GetRankingEmblemSprite(rank);
    txt_rank->text = hasMedal ? "" : RankInfoExtension::GetRankText(rank);
}
