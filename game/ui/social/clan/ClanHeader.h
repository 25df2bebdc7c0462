// What both the clan lobby and the popup of any clan say about it: emblem, name, level, rank, join policy, number of
// members and introduction.
//
//     <ClanHeader id="header" template="ClanHeader"/>
#pragma once

#include "game/ui/social/clan/ClanMarkSlot.h"
#include "game/ui/widgets/ProgressBar.h"

struct GetClanInfoRes;

class ClanHeader : public Component {
    COMPONENT(ClanHeader, clanMark, txt_name, txt_level, txt_rank, txt_join, txt_member, txt_notice, txt_exp, img_bar)

public:
    // The reply must hold a clan.
    void SetInfo(const GetClanInfoRes& res);

private:
    void ShowExp(int level, int64_t totalExp);

    Ref<ClanMarkSlot> clanMark;
    Ref<Text> txt_name, txt_level, txt_rank, txt_join, txt_member, txt_notice, txt_exp;
    Ref<ProgressBar> img_bar;
};

// The number of members, and how many a clan of this level can have.
std::string ClanMemberCountText(int members, int level);
