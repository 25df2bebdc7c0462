// How far the player's quests are. The server counts; the client only counts what nobody else can see.
#pragma once

#include "game/records/Ranks.h"

// A group is a chain of steps; the current one is done once its value reaches the goal in the quest table.
struct QuestInfo {
    int group_id = 0;
    int step = 0;
    int64_t currentValue = 0;
    int64_t update_date = 0;

    // Starts the group over.
    void ResetQuest(int64_t cur_date) {
        step = 1;
        currentValue = 0;
        update_date = cur_date;
    }

    RECORD(QuestInfo, group_id, step, currentValue, update_date)
};

// What a server call changed, each record as it now stands.
struct QuestUpdateInfo {
    Records<QuestInfo> updateQuestInfos;
    Records<QuestInfo> updateEventQuestInfos;
    Records<UserSeasonPassInfo> updateSpInfos;

    // Appends another update to this one.
    void Add(const QuestUpdateInfo& updateInfo);

    RECORD(QuestUpdateInfo, updateQuestInfos, updateEventQuestInfos, updateSpInfos)
};

// What the client counted by itself, such as monsters and minutes.
struct ClientSideUpdateInfo {
    int boss_gauge_count = 0;
    Records<QuestInfo> clientsideQuestUpdateInfos;
    RECORD(ClientSideUpdateInfo, boss_gauge_count, clientsideQuestUpdateInfos)
};
