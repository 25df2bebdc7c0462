/*
 * Derives account progress, limits, unlocked steps and stat texts from the user's records and the
 * tables. Level questions share one path: the experience is read as a resource and turned into the
 * highest level it reaches, which is then compared with the level the user has actually taken.
 * Lookups that find no row or record fall back to a neutral result instead of failing.
 */
#include "game/userdata/queries/UserInfoExtension.h"

#include "game/core/app/AppManager.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UICommonMethod.h"
#include "game/tables/CollectionTables.h"
#include "game/tables/ConstTables.h"
#include "game/tables/StatTables.h"
#include "game/tables/TableMgr.h"
#include "game/tables/TextTables.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/Pictures.h"
#include "game/userdata/queries/ResourceInfoExtension.h"
#include "game/userdata/queries/StringExtension.h"
#include "game/util/Const.h"
#include "game/util/Extensions.h"

// The highest level for which the account has enough experience.
static int ReachableLevel(const UserInfoClient& user) {
    return tc_account_exp::LevelFor(
        ResourceInfoExtension::GetResourceInfoClientIf(user, eSubTypeResource::user_exp).GetValue());
}

namespace UserInfoExtension {

bool CanLevelUp(const UserInfoClient& user) {
    return user.user_lv < ReachableLevel(user);
}

int GetCalcUserLevel(const UserInfoClient& user) {
    // One level beyond the reachable one, as long as the table has it: with experience for level 7
    // this gives 8, but 7 if there is no row for 8.
    int level = ReachableLevel(user);
    return TableMgr::Get<tc_account_exp>(level + 1) ? level + 1 : level;
}

std::optional<double> GetExpPercent(const UserInfoClient& user) {
    // Without a row for the next level there is no progress to show, so the result is empty, not 0
    // or 100.
    if (!TableMgr::Get<tc_account_exp>(user.user_lv + 1)) return {};
    // One level is 100000 parts, so the integer steps below still keep thousandths of a percent.
    constexpr int whole = 100'000;
    BigInteger exp = ResourceInfoExtension::GetResourceInfoClientIf(user, eSubTypeResource::user_exp).GetValue();
    int level = user.user_lv, reached = std::max(level, tc_account_exp::LevelFor(exp));
    // Levels that the experience already covers but that were not taken yet count in full, so the
    // result can exceed 100.
    int64_t parts = int64_t(reached - level) * whole;
    // The next row's total less its own EXP is where the reached level starts. With 250
    // experience, a total of 300 and an EXP of 100, the progress is 50 of 100, or 50000 parts; two
    // untaken levels before it make 250 percent. The check on EXP avoids a division by zero.
    if (auto next = TableMgr::Get<tc_account_exp>(reached + 1); next && next->EXP > 0)
        parts += std::max<int64_t>(0, ((exp - next->ACCUMULATED_EXP + next->EXP) * whole / next->EXP).ToInt64());
    return double(parts) * 100 / whole;
}

int GetLimitCount(const UserInfoClient& user, eLimitType type, int added_count) {
    // A missing record counts as no bought expansions, but a missing row gives 0 whatever was
    // added.
    auto row = TableMgr::Get<tc_limit_count>(type);
    auto bought = FindHeld<LimitCountInfo>(user, type);
    return row ? row->Capacity(added_count + (bought ? bought->expand_count : 0)) : 0;
}

bool IsOpenSpacePoliceStat(int step) {
    if (step < 2) return true;
    auto user = UserDataManager::I().userInfo;
    // A step opens through the one before it: step 3 needs the record of step 2 to reach the
    // NEED_LEVEL in the row of step 2. Without a user, row or record it stays closed.
    auto row = TableMgr::Get<tc_space_police_stat>(step - 1);
    auto before = user ? FindHeld<SpacePoliceStepInfo>(*user, step - 1) : nullptr;
    return row && before && before->level >= row->NEED_LEVEL;
}

Shared<QuestInfo> GetMainQuestInfo(const UserInfoClient& user) {
    // Quests are looked up by group, and the main quest has a fixed group id. The result can be
    // null, which GetMainQuestStep turns into step 0.
    return FindHeld<QuestInfo>(user, Const::MAIN_QUEST_GROUP_ID);
}

int GetMainQuestStep(const UserInfoClient& user) {
    auto quest = GetMainQuestInfo(user);
    return quest ? quest->step : 0;
}

ClientSideUpdateInfo GetClientSideUpdateInfo() {
    return {.clientsideQuestUpdateInfos = GetCurClientsideQuestInfosEvent()};
}

std::string GetStatName(eUserStatType statType) {
    auto row = TableMgr::Get<tc_stat>(statType);
    return row ? LocalizeHelper::GetText(row->NAME) : NameOrNumber(statType);
}

SpritePtr GetStatIcon(eUserStatType statType) {
    auto row = TableMgr::Get<tc_stat>(statType);
    return row ? LoadIcon("stat/icon_stat_", row->ICON) : nullptr;
}

bool IsPercent(eUserStatType statType) {
    auto row = TableMgr::Get<tc_stat>(statType);
    return row && row->IS_PERCENT;
}

std::string GetSuffix(eUserStatType statType) {
    return IsPercent(statType) ? "%" : "";
}

std::string GetStatValue(eUserStatType statType, double value) {
    return UICommonMethod::GetThousandCommaText(value) + GetSuffix(statType);
}

std::string GetStatNameValue(eUserStatType statType, double value) {
    auto row = TableMgr::Get<tc_stat>(statType);
    // DESC is the pattern into which the value is filled. A stat without one is shown by name
    // alone and its value is left out.
    if (!row || row->DESC.empty()) return GetStatName(statType);
    return GetStatName(statType) + " " + LocalizeHelper::Format(row->DESC, GetStatValue(statType, value));
}

std::string GetPlayerName(ePlayerType type) {
    // Player types count from 1, so type 1 takes the first name and 0 gives an empty one.
    return StringExtension::NameAt({"조플", "도르빅", "펠모라", "퀼로"}, int(type) - 1);
}

SpritePtr GetPlayerIconSprite(int type) {
    return LoadIcon("playerIcon/icon_playericon_", type);
}

SpritePtr GetPlayerIconFrameSprite(int type) {
    return LoadIcon("playerIconFrame/icon_playericon_frame_", type);
}

void OpenMsgFlow(eResult result) {
    auto row = TableMgr::Get<tc_error>(int(result));
    // A result without a row still reaches the player as its number, for example "Error (12)".
    AppManager::I().OpenMsgFlow(row ? LocalizeHelper::GetText(row->MESSAGE) : fmt::format("Error ({})", int(result)));
}

}  // namespace UserInfoExtension
