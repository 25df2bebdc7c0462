// A place in a ranking: a medal for the first three, otherwise the rank as a coloured text.
//
//     <RankMark id="rankMark" template="01_Contents/UI/Ranking/RES/Bundle/RankMark"/>
//
//     rankMark->SetRank(info->rank);
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

class RankMark : public Component {
    COMPONENT(RankMark, img_rank, txt_rank)

public:
    using Needs = RectTransform;

    // A rank below 1 or above 10000 reads "unranked".
    void SetRank(int64_t rank);

private:
    Ref<Image> img_rank;
    Ref<Text> txt_rank;
};
