// Fixed numbers that the client shares with the game server. What designers tune stands in the table tc_const instead.
#pragma once

#include <cstdint>

#include "game/util/Enums.h"

struct Const {
    static constexpr int userStartAID = 100001;
    static constexpr int GLOBAL_SERVER_UID = 100;  // servers from this id on are global ones

    // The value that stands for a probability of 100%.
    static constexpr int DEFAULT_TENTHOUSANTH_PROB = 10000;

    // Lengths in characters.
    static constexpr int MAX_NICK_NAME_LENGTH = 8;
    static constexpr int CHAT_MAX_LENGTH = 50;

    static constexpr int chat_max_count = 100;

    static constexpr int STAGE_IDLE_REWARD_MAX_MINUTE = 24 * 60;
    // In seconds.
    static constexpr int session_timeout = 30 * 60;
    static constexpr int AD_BUFF_ADD_TIME = 60 * 60;
    static constexpr int default_notice_expire_time = 7 * 24 * 60 * 60;
    static constexpr int default_over_item_expire_time = 7 * 24 * 60 * 60;
    static constexpr int billing_mail_expire_time = 18'250 * 24 * 60 * 60;

    static constexpr int MAIN_QUEST_GROUP_ID = 100;
    static constexpr int RETURN_USER_QUEST_GROUP_ID = 4700;
    static constexpr int64_t MAX_QUEST_VALUE = 2'000'000'000'000'000'000;

    static constexpr int max_artifact_equip_count = 3;
    static constexpr int MAX_EQUIP_RUZAZ_EQUIPMENT = 2;
    static constexpr int MAX_TIER = 7;
    static constexpr int MAX_RUZAZ_TIER = 6;
};

struct ConstExtension {
    // Whether the build runs on Android; throws std::logic_error for a type that is neither an Android nor an iOS build.
    static bool IsAOS(eAppBuildType buildType);
};
