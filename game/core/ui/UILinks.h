// What the widgets of this folder ask of parts that are built on top of them: the game server's calls, the unlocking of
// contents, the battle, the information about rewards. Those parts answer here, so that nothing below has to know them.
#pragma once

#include "engine/observe/Event.h"

enum class eContentType : int32_t;
enum class eLimitContentsType : int32_t;

struct UILinks {
    // ---- The game server ----

    // Counts an action that only this client sees for quests.
    static inline Event<void(int actionType, int target, int64_t value, Callback<> onSuccess)>
        SendClientSideQuestUpdate;
    // Pays tickets for the rewards of a content mode that the player has beaten.
    static inline Event<void(eContentType type, int count, bool use_ads, bool use_ticket)> SendSweepContent;
    // Shows what a player looks like.
    static inline Event<void(int64_t uid)> SendTargetUserInfo;

    // ---- What has opened to the player ----

    // Whether a content is still locked, and what would open it; empty when nothing is known of it.
    static inline Event<bool(eLimitContentsType type)> IsContentsLocked;
    static inline Event<std::string(eLimitContentsType type)> ShowContentsLockMsg;

    // ---- The battle and its rewards ----

    // The content mode that is being fought.
    static inline Event<eContentType()> CurContent;
    // Tells what an item or a reward is.
    static inline Event<void(int item_tid)> ShowItemInfo;
    static inline Event<void(int mainType, int subType)> ShowRewardInfo;
};
