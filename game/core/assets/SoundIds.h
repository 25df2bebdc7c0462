// The sounds that the code names, by their keys in tc_sound. Others are found by numbers that tables make: a monster's
// voice, for one, is its id plus 3000000.
#pragma once

#include "engine/reflect/Enum.h"

// Names the sounds that code asks for directly; SoundId turns a member into its number, which
// SoundManager looks up in tc_sound. A name without a number is one above the name before it, so
// BGM_Content_2 is 52 and level_up is 500002. A name put into the middle of such a run therefore
// moves those behind it onto other rows, up to the next written number. Numbers up to BGM_Login
// (900) count as music, and SoundManager::ReadAhead skips them, so new music belongs at or below
// 900 and other sounds above it. BGMPlayer and SFXPlayer take None as nothing to play.
ENUM(SOUND, None = 0, BGM_Basic_Stage1, BGM_Content_1 = 51, BGM_Content_2, BGM_Content_3, BGM_Content_4, BGM_Content_5,
     BGM_Content_6, BGM_GameCenter = 101, BGM_Boss_Zirev = 201, BGM_Boss_Promotion, BGM_Boss_SeasonRank,
     BGM_ClanDungeon, BGM_ClanRaid, BGM_EventZedada, BGM_Login = 900, zoffle_normal = 1001, dorvik_normal,
     pelmora_normal, quillo_normal, zoffle_select = 1051, dorvik_select, pelmora_select, quillo_select,
     skill_1200 = 1200, skill_1201, skill_1202, skill_1400 = 1400, skill_1401, skill_1402, skill_1600 = 1600,
     skill_1700 = 1700, skill_1800 = 1800, skill_1801, skill_1802, skill_2000 = 2000, skill_2200 = 2200, skill_2201,
     skill_2202, skill_2400 = 2400, skill_2401, skill_2402, skill_2600 = 2600, skill_2700 = 2700, skill_2800 = 2800,
     skill_2801, skill_2802, skill_3000 = 3000, skill_3200 = 3200, skill_3201, skill_3202, skill_3203,
     skill_3400 = 3400, skill_3401, skill_3600 = 3600, skill_3601, skill_3800 = 3800, skill_3801, skill_3802,
     skill_4000 = 4000, skill_4200 = 4200, skill_4201, skill_4202, skill_4400 = 4400, skill_4401, skill_4402,
     skill_4600 = 4600, skill_4700 = 4700, skill_4800 = 4800, skill_4801, skill_4802, skill_5000 = 5000, skill_5001,
     skill_5002, skill_5003, skill_5004, skill_5005, skill_5006, skill_5200 = 5200, skill_5201, skill_5202, skill_5203,
     skill_5400 = 5400, skill_5401, skill_5402, skill_5403, skill_5404, skill_5405, skill_5406, skill_5407,
     skill_5600 = 5600, skill_5601, skill_5602, skill_5603, skill_5604, skill_5800 = 5800, skill_5801, skill_5802,
     skill_5803, skill_5804, skill_6000 = 6000, skill_6001, skill_6002, skill_6003, skill_6004, skill_10000 = 10000,
     skill_10001, skill_10100 = 10100, skill_10101, skill_10200 = 10200, skill_10201, skill_10202, skill_10203,
     skill_10204, skill_10205, skill_10206, skill_zoffle_voice = 51000, skill_dorvik_voice = 52000,
     skill_pelmora_voice = 53000, skill_quillo_voice = 54000, skill_ruzaz_voice = 55000, button_click = 500001,
     level_up, enchant_success, enchant_failed, breaklimit, combine, title_stat, promotion_win, promotion_lose,
     stone_open, stone_decomposition, equip, unequip, summon, zazoda_intro, zazoda_idle, combine_all, summon_high_tier,
     inapp_billing, reward_result, event_zedada_normal_card, event_zedada_flex_card, event_zedada_meteor,
     player_zoffle_skill_sfx = 501000, player_dorvik_skill_sfx = 502000, player_pelmora_skill_sfx = 503000,
     player_quillo_skill_sfx = 504000, player_zoffle_melee_1 = 510000, player_zoffle_melee_2, player_zoffle_melee_3,
     player_dorvik_melee_1 = 5100010, player_dorvik_melee_2, player_dorvik_melee_3, player_pelmora_melee_1 = 500020,
     player_pelmora_melee_2, player_pelmora_melee_3, player_quillo_melee_1 = 500030, player_quillo_melee_2,
     player_quillo_melee_3, scenario_1 = 1000000, synopsis_1 = 1100000, playerpopup_zoffle_1 = 2001000,
     playerpopup_zoffle_2, playerpopup_zoffle_3, playerpopup_zoffle_4, playerpopup_zoffle_5, playerpopup_zoffle_6,
     playerpopup_dorvik_1 = 2002000, playerpopup_dorvik_2, playerpopup_dorvik_3, playerpopup_dorvik_4,
     playerpopup_dorvik_5, playerpopup_dorvik_6, playerpopup_pelmora_1 = 2003000, playerpopup_pelmora_2,
     playerpopup_pelmora_3, playerpopup_pelmora_4, playerpopup_pelmora_5, playerpopup_pelmora_6,
     playerpopup_quillo_1 = 2004000, playerpopup_quillo_2, playerpopup_quillo_3, playerpopup_quillo_4,
     playerpopup_quillo_5, playerpopup_quillo_6, playerpopup_ruzaz_1 = 2100001, monnster_boss_intro = 3310008,
     monnster_boss_attack = 4310008, monnster_boss_skill = 5000000)
