// The kinds of everything in the game, as the server and the design tables number them. A member never changes its
// number: that is what travels and is stored. The stats have a header of their own, UserStatType.h.
#pragma once

#include "engine/reflect/Enum.h"

// ---- Rewards, resources and gear ----

// What a reward is; its sub type says which one of the kind.
ENUM(eRewardMainType, none = 0, resource = 1, equipment = 2, zirev = 3, ruzaz = 4, item = 5, artifact = 6,
     player_icon = 7, player = 8, ruzaz_equipment = 9, clan_point = 10, sticker = 11, puzzle_piece = 12,
     random_box = 100, buff = 200, desc = 1000)

// Currencies, stones, tickets, points and event coins: the sub type of a resource.
ENUM(eSubTypeResource, none = 0, diamond = 1, gold = 2, stat_point = 3, user_exp = 4, mileage = 5, breaklimit_stone = 6,
     title_stone = 7, skill_stone = 8, skill_jewel = 9, equipment_stone = 10, ruzaz_stone = 11, player_stone = 12,
     ruzaz_relic_stone = 13, clan_coin = 14, ad_ticket = 15, newbie_point = 16, pvp_stone = 17, sticker_point = 18,
     space_police_point = 19, clan_raid_point = 20, puzzle_piece_stone = 21, limit_stat_zoffle = 22,
     limit_stat_dorvik = 23, limit_stat_pelmora = 24, limit_stat_quillo = 25, season_rank_ticket = 100,
     ticket_content_type1 = 101, ticket_content_type2 = 102, ticket_content_type3 = 103, ticket_content_type4 = 104,
     ticket_pvp = 105, ticket_content_type5 = 106, ticket_content_type6 = 107, ticket_content_type7 = 108,
     ticket_summon_weapon = 200, ticket_summon_cherish = 201, ticket_summon_zirev = 202, ticket_summon_ruzaz = 203,
     ticket_summon_ruzaz_equipment = 204, ticket_summon_player = 205, ticket_summon_limit_player = 206,
     ticket_summon_limit_ruzaz = 207, fixed_time_event_resource_summon_1 = 350,
     fixed_time_event_resource_summon_2 = 351, fixed_time_event_resource_summon_3 = 352,
     fixed_time_event_resource_summon_4 = 353, fixed_time_event_resource_summon_5 = 354,
     fixed_time_event_resource_travel_1 = 355, fixed_time_event_resource_travel_2 = 356,
     fixed_time_event_resource_travel_3 = 357, fixed_time_event_resource_travel_4 = 358,
     fixed_time_event_resource_travel_5 = 359, fixed_time_event_package_resource = 400,
     fixed_time_event_package_resource_1 = 401, fixed_time_event_package_resource_2 = 402,
     fixed_time_event_package_resource_3 = 403, fixed_time_event_package_resource_4 = 404,
     fixed_time_event_package_resource_5 = 405, have_resource_event_1 = 450, have_resource_event_2 = 451,
     special_rank_point_1 = 500, special_rank_point_2 = 501, special_rank_point_3 = 502, special_rank_point_4 = 503,
     special_rank_point_5 = 504, special_rank_point_6 = 505, special_rank_point_7 = 506, special_rank_point_8 = 507,
     special_rank_point_9 = 508, special_rank_point_10 = 510, pvp_point = 600, fixed_time_event_alphabet_coin = 700,
     fixed_time_event_alphabet_a = 701, fixed_time_event_alphabet_b = 702, fixed_time_event_alphabet_c = 703,
     fixed_time_event_alphabet_d = 704, fixed_time_event_alphabet_e = 705, fixed_time_event_alphabet_f = 706,
     fixed_time_event_alphabet_g = 707, fixed_time_event_alphabet_h = 708, fixed_time_event_alphabet_i = 709,
     fixed_time_event_alphabet_j = 710, fixed_time_event_alphabet_k = 711, fixed_time_event_alphabet_l = 712,
     fixed_time_event_alphabet_m = 713, fixed_time_event_alphabet_n = 714, fixed_time_event_alphabet_o = 715,
     fixed_time_event_alphabet_p = 716, fixed_time_event_alphabet_q = 717, fixed_time_event_alphabet_r = 718,
     fixed_time_event_alphabet_s = 719, fixed_time_event_alphabet_t = 720, fixed_time_event_alphabet_u = 721,
     fixed_time_event_alphabet_v = 722, fixed_time_event_alphabet_w = 723, fixed_time_event_alphabet_x = 724,
     fixed_time_event_alphabet_y = 725, fixed_time_event_alphabet_z = 726, fixed_time_event_zedada_coin = 800,
     fixed_time_event_zedada_card_normal = 801, fixed_time_event_zedada_card_flex = 802,
     fixed_time_event_treasure_key = 810, fixed_time_event_treasure_treasure = 811, player_card = 100000)

// Where a hero wears a piece.
ENUM(eEquipSlotType, none = 0, weapon = 1, cherish = 2)

// The butler's accessories.
ENUM(eRuzazEquipmentType, none = 0, type_a = 1, type_b = 2, type_c = 3, type_d = 4, type_e = 5)

// What has a limited capacity.
ENUM(eLimitType, none = 0, artifact_inventory = 1)

// ---- Units and their fights ----

// The four heroes and the butler.
ENUM(ePlayerType, none = 0, zoffle = 1, dorvik = 2, pelmora = 3, quillo = 4, ruzaz = 5)

// Whom a skill aims at.
ENUM(eSkillType, range = 0, farthest = 1, immediately = 2)

ENUM(eBigBossType, zirev = 0, promotion = 1, season_rank = 2, clan_raid = 3)

// How a damage number looks.
ENUM(eDamageType, Normal = 0, Critical_1 = 1, Critical_2 = 2, Critical_3 = 3, Critical_4 = 4, Critical_5 = 5,
     Critical_6 = 6, Critical_7 = 7, Critical_8 = 8, Miss = 9, Need_Stat = 10, Heal = 11, Enemy = 12, Max = 13)

// The kinds of preset.
ENUM(ePresetType, player = 0, title = 1, ruzaz_equipment = 2, artifact = 3, puzzle = 4)

// The two parts of a player's profile picture.
ENUM(ePlayerIconType, icon = 0, frame = 1)

// ---- Contents, unlocks and quests ----

// The game modes. Each has its own stage controller.
ENUM(eContentType, BasicStage = 0, RazizBankStage = 1, JJMedicineStage = 2, ZazodaExpressStage = 3,
     ZirevBigBossStage = 4, SpacePoliceStage = 5, PuzzleStage = 6, ClanDungeonStage = 51, GameCenterStage = 100,
     LimitDungeonZoffle = 101, LimitDungeonDorvik = 102, LimitDungeonPelmora = 103, LimitDungeonQuillo = 104,
     PromotionBigBossStage = 200, SeasonRankBigBossStage = 300, PvpStage = 400, ClanRaidBigBossStage = 500,
     RoguelikeStage = 600, EventZedadaCardStage = 900, Max = 1000)

// Everything that an unlock opens or a shortcut leads to.
ENUM(eLimitContentsType, none = 0, login = 1, billing = 2, quest = 3, character = 5, character_levelup = 6,
     character_breaklimit = 7, ruzaz = 8, ruzaz_combine = 9, level_growth = 10, title = 11, fitness = 12,
     equipment = 13, weapon_combine = 14, weapon_enchant = 15, cherish_combine = 16, cherish_enchant = 17, zirev = 18,
     artifact = 19, artifact_decomposition = 20, ruzaz_equipment = 21, ruzaz_equipment_enchant = 22,
     ruzaz_equipment_combine = 23, fixedtime_event = 24, attendance = 25, auto_skill = 26, auto_enter_stage = 27,
     inventory = 28, growth = 29, player = 30, seasonpass = 31, stage = 32, chat = 33, icon = 34, nickname = 35,
     promotion = 36, expedition = 37, summon = 100, summon_weapon = 101, summon_cherish = 102, summon_zirev = 103,
     summon_ruzaz = 104, summon_ruzaz_equipment = 105, contents = 200, contents_1 = 201, contents_2 = 202,
     contents_3 = 203, contents_4 = 204, contents_5 = 205, season_rank = 300, check_db_locked = 402, clan = 500,
     clan_dungeon = 501, clan_shop = 502, clan_quest = 503, clan_rank_reward = 504, clan_raid = 505,
     clan_raid_shop = 506, ad_shop = 600, artifact_shop = 601, dia_shop = 602, daily_shop = 603, special_shop = 604,
     stage_shop = 605, weekly_shop = 606, pvp = 700, summon_limit_player = 701, roulette = 702, sticker = 703,
     spacepolice = 704, puzzle = 705, limit_dungeon = 706, max = 707)

// The kinds of condition that unlock a content.
ENUM(eContentsUnlockType, last_stage_tid = 0, main_quest_clear = 1, player_summon_level = 2)

// What the advice after a lost stage looks at.
ENUM(eStageFailedCheck, player_tier_high = 1, player_level_low = 2, player_break_limit_sum = 3, ruzaz_tier_high = 4,
     ruzaz_level_sum = 5, ruzaz_count = 6, gold_enchant_average = 7, user_lv = 8, title_tier_average = 9,
     player_equip_level_average = 10, equipment_tier_average = 11, equipment_level_average = 12,
     zirev_level_average = 13, ruzaz_equipment_equip_average = 14, ruzaz_equipment_enchant_average = 15, pierce = 16,
     defence = 17)

// The parts of the lobby that the player can hide.
ENUM(eViewContentsType, 카메라 = 0, 아이콘 = 1, 닉네임 = 2, 캐릭터클릭 = 3, 자동스킬 = 4, 스테이지정보 = 5,
     이벤트확인 = 6, 스테이지자동등반 = 7)

ENUM(eTutorialType, summon_weapon = 1, summon_zirev = 2, summon_ruzaz = 3, summon_ruzaz_equipment = 4,
     summon_player = 5)

ENUM(eQuestCategory, none = 0, main = 1, daily = 2, repeat = 3, challenge = 4, clanQuest = 100,
     new_user_daily_open_1 = 1000, new_user_daily_open_2 = 1001, new_user_daily_open_3 = 1002,
     new_user_daily_open_4 = 1003, new_user_daily_open_5 = 1004, new_user_daily_open_6 = 1005,
     new_user_daily_open_7 = 1006, newbie_ranking_quest = 2000, special_ranking_quest_1 = 3000,
     special_ranking_quest_2 = 3001, special_ranking_quest_3 = 3002, special_ranking_quest_4 = 3003,
     special_ranking_quest_5 = 3004, special_ranking_quest_6 = 3005, special_ranking_quest_7 = 3006,
     special_ranking_quest_8 = 3007, special_ranking_quest_9 = 3008, special_ranking_quest_10 = 3009,
     treasure_quest = 3100, treasure_quest_10 = 3110, return_user_daily_open_1 = 4001, return_user_daily_open_2 = 4002,
     return_user_daily_open_3 = 4003, return_user_daily_open_4 = 4004, return_user_daily_open_5 = 4005,
     return_user_daily_open_6 = 4006, return_user_daily_open_7 = 4007, return_user_daily_open_8 = 4008,
     return_user_daily_open_9 = 4009, return_user_daily_open_10 = 4010, max = 4011)

ENUM(eQuestType, normal = 0, event_quest = 1)

ENUM(QuestRepeatType, none = 0, repeat = 1)

// How a quest compares its count with the goal.
ENUM(eQuestCondition, normal = 0, above = 1, below = 2)

// What a quest counts. From 3000 to 3999 the client counts, else the server.
ENUM(eQuestActionType, none = 0, 특정쿠무무기착용하기 = 1, 특정쿠무애장품착용하기 = 2, 특정쿠무수련하기 = 3,
     조피수련레벨달성 = 4, 도빅수련레벨달성 = 5, 펠모라수련레벨달성 = 6, 퀼리수련레벨달성 = 7, 특정등급집사획득 = 11,
     게임센터특정층클리어하기 = 12, 칭호재설정 = 13, 계정레벨스탯레벨업하기 = 14, 출석하기 = 15, 재화획득하기 = 16,
     피트니스플레이어레벨업하기 = 17, 피트니스레벨업하기 = 18, 무기강화하기 = 19, 무기합성하기 = 20,
     애장품강화하기 = 21, 애장품합성하기 = 22, 그루트강화하기 = 23, 집사장신구착용하기 = 24, 집사장신구해제하기 = 25,
     집사장신구강화하기 = 26, 캐릭터장착하기 = 27, 캐릭터강화하기 = 28, 캐릭터초월하기 = 29, 집사장착하기 = 30,
     집사레벨업하기 = 31, 집사합성하기 = 32, 아무캐릭터수련하기 = 33, 특정스테이지클리어하기 = 35,
     특정타입소환하기 = 36, 특정캐릭터초월하기 = 37, 원석장착하기 = 38, 원석획득하기 = 39, 원석분해하기 = 40,
     갑부은행특정층클리어하기 = 41, JJ제약특정층클리어하기 = 42, 덕배익스프레스특정층클리어하기 = 43,
     구루트전특정층클리어하기 = 44, 보스습격특정층클리어하기 = 45, 갑부은행입장권소모하기 = 46,
     JJ제약입장권소모하기 = 47, 덕배익스프레스입장권소모하기 = 48, 구루트전입장권소모하기 = 49,
     보스습격입장권소모하기 = 50, 특정캐릭터100레벨달성하기 = 51, 특정집사100레벨달성하기 = 52, 집사장신구합성하기 = 53,
     특정카테고리퀘스트클리어하기 = 54, 아무거나소환하기 = 55, 무기혹은애장품합성하기 = 56, 콘텐츠도전하기 = 57,
     대화완료하기 = 59, 특정버튼누르기 = 60, 필드이동하기 = 61, 아무스테이지클리어하기 = 62, 계정레벨업하기 = 63,
     특정단계승급하기 = 64, 탐험보내기 = 65, 특정시간탐험보상받기 = 66, 광고보기 = 67, 길드던전보상받기 = 68,
     상점구매하기 = 69, 길드살펴보기 = 70, 집사초월하기 = 71, 특정집사초월하기 = 72, 우주경찰서입장권소모하기 = 73,
     스테이지일일보상수령하기 = 74, 길드레이드참여하기 = 75, 결투장도전하기 = 76, 퍼즐입장권소모하기 = 77,
     퍼즐조각강화하기 = 78, 퍼즐조각초월하기 = 79, 퍼즐조각분해하기 = 80, 시즌패스유저레벨달성 = 700,
     시즌패스스테이지도달 = 701, 시즌패스모험클리어 = 702, 시즌패스결투장참여 = 703, ClientSideQuestStart = 3000,
     캐릭터이동하기 = 3001, 컨텐츠살펴보기 = 3002, 몬스터처치하기 = 3003, 플레이타임 = 3004, 채팅하기 = 3005,
     ClientSideQuestEnd = 3999, max = 4000)

ENUM(eSeasonPassType, permanent = 1, fixed_date = 2)

ENUM(eSeasonPassActionType, none = 0, 유저레벨달성 = 1, 스테이지도달 = 2, 모험클리어 = 3, 결투장참여 = 4)

// When a counter is reset.
ENUM(eResetType, none = 0, day = 1, week = 2, monday = 10, tuesday = 11, wednesday = 12, thursday = 13, friday = 14,
     saturday = 15, sunday = 16)

ENUM(eAttendanceType, permanent = 1, fixed_date = 2, return_user_lv2 = 3)

// ---- Shop, summons and events ----

ENUM(eShopCategory, normal = 0, random_shop_event_1 = 51, random_shop_event_2 = 52, random_shop_event_3 = 53,
     random_shop_event_4 = 54, random_shop_event_5 = 55, ad_shop = 100, artifact_shop = 101, billing_diamond = 150,
     daily_package = 151, package_special = 152, package_stage = 153, package_weekly = 154, clan_shop = 200,
     clan_raid_shop = 201, fixed_time_event_package = 300, fixed_time_event_shop = 400,
     fixed_time_event_alphabet_shop = 500, fixed_time_event_zedadacard_shop = 600, fixed_time_event_treasure_shop = 700,
     fixed_time_event_treasure_package = 750)

// What is sold for money.
ENUM(eBillingType, none = 0, subscription_package = 1, relay_package = 2, hidden_bm = 3, choice_package = 4,
     season_pass = 150)

// The time for which a purchase limit counts.
ENUM(eBuyLimitType, none = 0, day = 1, week = 2, month = 3)

// The achievements that trigger a time-limited package offer.
ENUM(eTimePackageActionType, none = 0, 특정영웅최초획득 = 1, 특정집사최초획득 = 2, 특정가이드퀘스트클리어 = 3,
     계정레벨달성 = 4, 계정승급달성 = 5, 무기소환레벨달성 = 50, 애장품소환레벨달성 = 51, 집사소환레벨달성 = 52,
     집사장신구소환레벨달성 = 53, 캐릭터소환레벨달성 = 54, 무기특정등급최초획득 = 100, 애장품특정등급최초획득 = 101,
     집사장신구특정등급최초획득 = 102)

ENUM(eSummonType, weapon = 0, cherish = 1, zirev = 2, ruzaz = 3, ruzaz_equipment = 4, player = 5, limit_player = 6,
     limit_ruzaz = 7)

ENUM(eSummonCountType, ads = 0, type1 = 1, type2 = 10, type3 = 100)

// What an advertisement is watched for.
ENUM(eAdRewardType, none = 0, daily_package = 1, summon_player = 2, summon_weapon = 3, summon_cherish = 4,
     summon_zirev = 5, summon_ruzaz = 6, summon_ruzaz_equipment = 7, sweep_raziz = 8, sweep_jj = 9, sweep_zedazed = 10,
     sweep_zirev = 11, reward_raziz = 12, reward_jj = 13, reward_zedazed = 14, reward_zirev = 15, enter_seasonrank = 16,
     daily_quest_1 = 17, daily_quest_2 = 18, daily_quest_3 = 19, daily_quest_4 = 20, daily_quest_5 = 21,
     daily_quest_6 = 22, attendance_1 = 23, attendance_2 = 24, attendance_3 = 25, attendance_4 = 26, attendance_5 = 27,
     attendance_6 = 28, attendance_7 = 29, attendance_8 = 30, attendance_9 = 31, attendance_10 = 32, attendance_11 = 33,
     attendance_12 = 34, attendance_13 = 35, attendance_14 = 36, expedition_reward = 37, idle_reward = 38,
     mail_reward = 39, daily_stage = 40, roulette = 41, ad_buff = 42, limit_summon_player = 43, limit_summon_ruzaz = 44,
     event_marble = 45, sweep_spacepolice = 46, reward_spacepolice = 47, sweep_puzzle = 48, reward_puzzle = 49,
     event_zedada = 50, sweep_limit_dungeon = 51)

ENUM(eFixedTimeEventType, marble = 0, randomSummon = 1, alphabet = 2, zedadaCard = 3, treasure = 4)

ENUM(eRateUpSummonEventType, player = 0, ruzaz = 1)

ENUM(eCouponType, none = 0, 난수 = 1, 단수 = 2)

// ---- Rankings, clans and chat ----

ENUM(eRankType, none = 0, stage = 1, user_lv = 2, power = 3, clan_raid = 4, week_pvp = 10, newbie_ranking = 100,
     special_ranking = 101)

ENUM(eRankDateType, prev = 0, current = 1)

ENUM(eSeasonRankType, none = 0, season_rank_boss = 1, season_rank_boss_prev = 100)

ENUM(eSeasonRankTier, bronze = 0, silver = 1, gold = 2, platinum = 3, diamond = 4, champion = 5)

ENUM(eClanRankType, none = 0, clan_exp = 1, week_clan_exp = 2, clan_raid = 3, clan_raid_prev = 4)

// How a clan takes new members.
ENUM(eClanState, none = 0, open = 1, accept = 2, close = 3)

ENUM(eClanMemberGrade, none = 0, master = 1, sub_master = 2, best_member = 3, member = 4)

ENUM(eChatType, global = 0, clan = 1, alarm = 2, locale = 3, gmRollingMsg = 10)

// What the chat announces about other players.
ENUM(eAlarmType, none = 0, max_promotion = 1, get_equipment = 2, get_ruzaz = 3, breaklimit_player = 4,
     enchant_ruzaz_equipment = 5, breaklimit_ruzaz = 6)

ENUM(eNoticeType, normal = 0, notice_event = 1)

// ---- Builds, servers and accounts ----

// The kind of build: its deployment, platform and store line.
ENUM(eAppBuildType, none = 0, DEV_AOS = 1, DEV_IOS = 2, QA_AOS = 10, QA_IOS = 11, LIVE_KOR_AOS_A = 20,
     LIVE_KOR_AOS_B = 21, LIVE_KOR_AOS_C = 22, LIVE_KOR_IOS_A = 30, LIVE_KOR_IOS_B = 31, LIVE_KOR_IOS_C = 32)

ENUM(eStoreType, none = 0, OneStore = 1, GoogleStore = 2, SamsungStore = 3, AppStore = 4, InAppTest = 5)

// How full a server is.
ENUM(eServerState, none = 0, recommend = 1, congestion = 2)

// The languages of the game.
ENUM(eLocale, none = 0, Korean = 1, English = 2, ChineseSimplified = 3, ChineseTraditional = 4, max = 5)

ENUM(eUserType, normal = 0, return_user_lv1 = 1, return_user_lv2 = 2)

// The server clock's timers.
ENUM(eTimerType, second_10 = 0, minute_1 = 1, minute_5 = 2)

// What the client reports to the server.
ENUM(eClientLogType, none = 0, change_contents_failed = 3, common_client_log = 4)
