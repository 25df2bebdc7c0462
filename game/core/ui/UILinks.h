// Callbacks through which the widgets of this folder call higher layers without including them: server calls, the
// unlocking of contents, the battle, and the popups about rewards.
#pragma once

#include "game/core/app/Link.h"

enum class eContentType : int32_t;
enum class eLimitContentsType : int32_t;
enum class eSubTypeResource : int32_t;

struct UILinks {
    // ---- The game server ----

    // Counts an action that only this client sees for quests.
    static inline Link<void(int actionType, int target, int64_t value, Callback<> onSuccess)> SendClientSideQuestUpdate{
        "SendClientSideQuestUpdate"};
    // Pays tickets for the rewards of a content mode that the player has beaten.
    static inline Link<void(eContentType type, int count, bool use_ads, bool use_ticket)> SendSweepContent{
        "SendSweepContent"};
    // Requests another player's profile and shows it.
    static inline Link<void(int64_t uid)> SendTargetUserInfo{"SendTargetUserInfo"};

    // ---- What has opened to the player ----

    // Whether a content is still locked, and what would open it; empty when nothing is known of it.
    static inline Link<bool(eLimitContentsType type)> IsContentsLocked{"IsContentsLocked"};
    static inline Link<std::string(eLimitContentsType type)> ShowContentsLockMsg{"ShowContentsLockMsg"};
    // Opens a content at one of its tabs or entries; -1 is any.
    static inline Link<void(eLimitContentsType type, int shortcut)> MoveContents{"MoveContents"};
    // Asks the server for the arena's standings and opens it with them.
    static inline Link<void()> OpenArena{"OpenArena"};

    // ---- The battle and its rewards ----

    // The content mode that is being fought.
    static inline Link<eContentType()> CurContent{"CurContent"};
    // Opens what the heroes have earned while the player was away, if that is anything.
    static inline Link<void()> ShowIdleReward{"ShowIdleReward"};
    // Opens the information popup of an item or a reward.
    static inline Link<void(int item_tid)> ShowItemInfo{"ShowItemInfo"};
    static inline Link<void(int mainType, int subType)> ShowRewardInfo{"ShowRewardInfo"};
    // Opens the popup that lists where a reward can be obtained.
    static inline Link<void(int mainType, int subType)> ShowGetContents{"ShowGetContents"};
    static inline Link<void(eSubTypeResource type)> ShowResourceShortcuts{"ShowResourceShortcuts"};
};
