// A row for a member of a clan, or for a player who asks to join it. A tap opens the player's profile.
#pragma once

#include "engine/observe/Callback.h"
#include "engine/ui/ListAdapter.h"
#include "engine/ui/Text.h"
#include "game/records/Clans.h"
#include "game/ui/widgets/PlayerIcon.h"

class ClanMemberSlot : public Component {
    COMPONENT(ClanMemberSlot, playerIcon, obj_grade, obj_info, obj_btn, obj_contribution, txt_grade, txt_nick,
              txt_last_login, txt_contribution)
    ACTIONS(ClanMemberSlot, OnClickMemberInfo, OnClickAccept, OnClickRefusal)

public:
    // Shows the player as a member.
    void SetInfo(const Shared<ClanMemberInfo>& info);
    // Turns the row into that of an applicant, with two buttons that call `answer`.
    void ShowAsRequest(Callback<bool> answer);

    void OnClickMemberInfo();
    void OnClickAccept() { mAnswer(true); }
    void OnClickRefusal() { mAnswer(false); }

private:
    Ref<PlayerIcon> playerIcon;
    Ref<Object> obj_grade, obj_info, obj_btn, obj_contribution;
    Ref<Text> txt_grade, txt_nick, txt_last_login, txt_contribution;

    Shared<ClanMemberInfo> clanMemberInfo;
    Callback<bool> mAnswer;
};

LIST_ADAPTER(ClanMemberListAdapter, Shared<ClanMemberInfo>, ClanMemberSlot);
