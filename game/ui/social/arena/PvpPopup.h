// The arena's lobby: the week's leaders, the player's tickets and the way into a fight, beside tabs for the ranking and
// the rewards. It loads the standings again on each new day, which may have begun another week.
//
//     PvpPopup::Open(*reply);   // of Network::SendGetPvpInfo
#pragma once

#include "engine/ui/Text.h"
#include "game/core/ui/UIBase.h"
#include "game/records/Ranks.h"
#include "game/ui/widgets/EntryWidgets.h"
#include "game/ui/widgets/PlayerIcon.h"

struct GetPvpInfoRes;

class PvpPopup : public UIBase {
    COMPONENT(PvpPopup, obj_matching, txt_matching, obj_playing, txt_count, playerIcon, txt_rank_nick, preset,
              obj_rank_pipmark, obj_tier_pipmark)
    ACTIONS(PvpPopup, OnClickBattle, OnClickWarCry)

public:
    static constexpr const char* path = "01_Contents/UI/Pvp/RES/Bundle/PvpPopup";
    static void Open(const GetPvpInfoRes& standings);

    void OnClickBattle();
    void OnClickWarCry();

    // The player's own entry of last week; null if the server sent none.
    const Shared<RankInfo>& LastWeek() const { return mLastWeek; }
    bool HasRankReward() const;

private:
    void OnShow() override;
    void Load();
    void SetInfo(const GetPvpInfoRes& standings);
    void Refresh();
    void Enter(bool use_dia);
    void EndWaiting();
    Task<> MatchingLoop();

    // Cover the lobby while an opponent is looked for, and while an unfinished fight is taken up again.
    Ref<Object> obj_matching, obj_playing;
    Ref<Text> txt_matching, txt_count;
    // The leaders, from the first on.
    std::vector<Ref<PlayerIcon>> playerIcon;
    std::vector<Ref<Text>> txt_rank_nick;
    Ref<ContentPreset> preset;
    Ref<Object> obj_rank_pipmark, obj_tier_pipmark;

    Shared<RankInfo> mLastWeek;
    Scope mMatching;
};
