// The badges: red dots on the buttons and tabs behind which something waits for the player. Screens only declare them,
//
//     <LobbyButton name="btn_mail" ...><PipmarkAttacher pipmarkType="mail"/></LobbyButton>
//
// and no code switches them on or off. Each is computed from the player's state (PipmarkRules.h), again after every
// change. The results are cached, so a screen that opens later has its badges at once.
#pragma once

#include "engine/reflect/Enum.h"
#include "game/core/app/MonoSingleton.h"
#include "game/records/Messages.h"

ENUM(ePipmarkType, none = 0, mail = 1, ingame_notice = 2, season_pass = 3, attendance = 4, daily_stage_reward = 5,
     new_user_quest_all = 6, have_resource_event = 7, active_free_package = 8, ingame_event = 9, ingame_notice_all = 10,
     new_user_quest_1 = 11, new_user_quest_2, new_user_quest_3, new_user_quest_4, new_user_quest_5, new_user_quest_6,
     new_user_quest_7, player = 100, growth, inventory, summon, shop, content, season_rank, player_zoffle = 200,
     player_dorvik, player_pelmora, player_quillo, player_ruzaz, ruzaz_combine, ruzaz_breaklimit,
     growth_playerlevelup = 300, growth_userlevelup, growth_title, growth_fitness, growth_promotion,
     growth_space_police, growth_puzzle, growth_limit, inventory_weapon = 400, inventory_cherish, inventory_zirev,
     inventory_artifact, inventory_ruzaz_equipment, inventory_weapon_zoffle, inventory_weapon_dorvik,
     inventory_weapon_pelmora, inventory_weapon_quillo, inventory_cherish_zoffle, inventory_cherish_dorvik,
     inventory_cherish_pelmora, inventory_cherish_quillo, summon_player = 500, summon_weapon, summon_cherish,
     summon_zirev, summon_ruzaz, summon_ruzaz_equipment, shop_stage_lock_package = 600, monthly_package, ad_shop,
     content_demolition = 700, content_bank, content_jj, content_express, content_zirev, content_space_police,
     content_puzzle, content_limit, season_rank_ticket = 800, season_rank_reward, userinfo = 900, userinfo_player_icon,
     userinfo_player_icon_frame, expedition = 1000, ui_menu = 1100, clan = 1200, clan_quest, clan_dungeon, clan_raid,
     roulette = 1300, sticker, puzzle = 1350, return_user_quest = 1399, return_user_quest_all = 1400,
     return_user_quest_1, return_user_quest_2, return_user_quest_3, return_user_quest_4, return_user_quest_5,
     return_user_quest_6, return_user_quest_7, return_user_quest_8, return_user_quest_9, return_user_quest_10,
     newbie_ranking_quest = 1500, newbie_ranking_reward, special_ranking_quest = 1510, special_ranking_reward,
     fixedtimeevent = 1600, fixed_time_event_marble, fixed_time_event_summon, fixed_time_event_zedada,
     fixed_time_event_treasure, lobby_quest = 2000, lobby_quest_daily, lobby_quest_repeat, lobby_quest_challenge)

// Makes its object a badge, which is shown exactly while its rule is true. With the type `none` the object is left
// alone.
class PipmarkAttacher : public Component {
    COMPONENT(PipmarkAttacher, pipmarkType)

public:
    // Changes the type, for a tab that is reused for different things.
    void SetType(ePipmarkType type);

private:
    void OnCreate() override;
    void Refresh();

    ePipmarkType pipmarkType = ePipmarkType::none;
    bool mIsCreated = false;
};

// Caches the signed-in player's badges. It is destroyed when he signs out.
class PipmarkManager : public MonoSingleton<PipmarkManager> {
    COMPONENT(PipmarkManager)

public:
    // Some badge has gone on or off.
    static inline Event<void()> Changed;

    bool GetPipmarkState(ePipmarkType type) const;
    // Fetches the notices, the only input of the badges that the login doesn't bring. The lobby calls this at its
    // start.
    void AskForNotices();

private:
    void Init() override;
    void CheckLobbyPipmark();

    std::vector<ePipmarkType> mLit;
    Records<InGameNoticeInfo> mNotices;
};
