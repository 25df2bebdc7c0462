// Every stat by its number. A hero's own form of a stat has the number of the common one plus 1000 times the hero's
// number in ePlayerType: attack is 1, attack_dorvik 2001. Only the body types 6 to 10 and the final stats differ: the
// common stats of those body types share the numbers of the first five.
#pragma once

#include "engine/reflect/Enum.h"

// clang-format off
#define STATS(of, base) \
    attack##of = base + 1, attack_speed##of = base + 2, move_speed##of = base + 3, add_skill_damage##of = base + 5, \
    hp##of = base + 6, defence##of = base + 7, pierce##of = base + 8, hit##of = base + 9, \
    critical_prob_1##of = base + 100, critical_prob_2##of = base + 101, critical_prob_3##of = base + 102, \
    critical_prob_4##of = base + 103, critical_prob_5##of = base + 104, critical_prob_6##of = base + 105, \
    critical_prob_7##of = base + 106, critical_prob_8##of = base + 107, critical_damage_1##of = base + 200, \
    critical_damage_2##of = base + 201, critical_damage_3##of = base + 202, critical_damage_4##of = base + 203, \
    critical_damage_5##of = base + 204, critical_damage_6##of = base + 205, critical_damage_7##of = base + 206, \
    critical_damage_8##of = base + 207, attack_a##of = base + 300, attack_b##of = base + 301, \
    attack_c##of = base + 302, attack_d##of = base + 303, attack_e##of = base + 304, attack_f##of = base + 305, \
    attack_g##of = base + 306, attack_h##of = base + 307, attack_i##of = base + 308, attack_j##of = base + 309, \
    attack_k##of = base + 310, attack_pvp_a##of = base + 350, attack_season_rank##of = base + 351, \
    attack_game_center##of = base + 352, attack_clan_dungeon##of = base + 353, attack_content_1##of = base + 354, \
    attack_content_2##of = base + 355, attack_content_3##of = base + 356, attack_content_4##of = base + 357, \
    attack_content_5##of = base + 358, hp_a##of = base + 400, hp_b##of = base + 401, hp_c##of = base + 402, \
    hp_d##of = base + 403, hp_e##of = base + 404, hp_f##of = base + 405, hp_g##of = base + 406, hp_h##of = base + 407, \
    hp_pvp_a##of = base + 450, hp_season_rank##of = base + 451, hp_game_center##of = base + 452, \
    hp_clan_dungeon##of = base + 453, hp_content_1##of = base + 454, hp_content_2##of = base + 455, \
    hp_content_3##of = base + 456, hp_content_4##of = base + 457, hp_content_5##of = base + 458, \
    add_damage_bodytype1##of = base + 500, add_damage_bodytype2##of = base + 501, \
    add_damage_bodytype3##of = base + 502, add_damage_bodytype4##of = base + 503, \
    add_damage_bodytype5##of = base + 504

// Adds to STATS what only heroes have: separate numbers for body types 6 to 10, and the two final
// stats. The finals lie together in the 9000 block, ten apart from hero to hero: base 2000 gives
// 9000 + 20 + 1 = 9021 for attack and 9022 for hp. The base must be a plain multiple of 1000; a
// sum such as 1000 + 1000 would go wrong in base / 100, as the macro puts no parentheses around
// it. A base of 9000 would bring a hero's ordinary stats into the block of the finals.
#define HERO_STATS(of, base) \
    STATS(of, base), add_damage_bodytype6##of = base + 505, add_damage_bodytype7##of = base + 506, \
    add_damage_bodytype8##of = base + 507, add_damage_bodytype9##of = base + 508, \
    add_damage_bodytype10##of = base + 509, final_attack##of = 9000 + base / 100 + 1, \
    final_hp##of = 9000 + base / 100 + 2

// The empty first argument of STATS leaves the common names without a suffix. Adding a hero's base
// to a common number doesn't work for every stat: add_damage_bodytype6 is 500, and 2000 more is
// add_damage_bodytype1_dorvik, while add_damage_bodytype6_dorvik is 2505. The gold, exp and reward
// stats have no hero form, and attack_content_6 has one for _zoffle alone, written out by hand
// because STATS lacks it. As 500 to 504 have two names each, a switch can't have a case for both
// names.
ENUM(eUserStatType,
    none = 0,
    STATS(, 0),
    attack_content_6 = 359, add_damage_bodytype6 = 500, add_damage_bodytype7 = 501, add_damage_bodytype8 = 502,
    add_damage_bodytype9 = 503, add_damage_bodytype10 = 504, add_gold_percent_1 = 700, add_gold_percent_max = 701,
    add_exp_percent_1 = 750, add_exp_percent_max = 751, add_reward_content_1 = 770, add_reward_content_2 = 771,
    add_reward_content_3 = 772, add_reward_content_4 = 773, add_reward_content_5 = 774, add_reward_content_6 = 775,
    add_reward_content_max = 776,
    HERO_STATS(_zoffle, 1000), attack_content_6_zoffle = 1359,
    HERO_STATS(_dorvik, 2000),
    HERO_STATS(_pelmora, 3000),
    HERO_STATS(_quillo, 4000))
// clang-format on

#undef HERO_STATS
#undef STATS
