/*
 * Decides whether a content is unlocked and opens the screen it belongs to. Two maps drive the
 * routing: `tabs` leads from a content to a tab in another content's screen, and `screens` from a
 * content to its screen's template and way of opening. MoveContents resolves the place, checks the
 * locks and then runs the opener. Three of the functions also answer hooks of UILinks, so that
 * callers can do without this namespace.
 */
#include "game/ui/widgets/ContentsManager.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/LocalizeHelper.h"
#include "game/core/ui/UIBase.h"
#include "game/core/ui/UILinks.h"
#include "game/net/ClanCalls.h"
#include "game/tables/QuestTables.h"
#include "game/tables/StageTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserDataManager.h"

namespace ContentsManager {

using enum eLimitContentsType;

namespace {

// Leads from a content to the one whose screen holds it, and to the number for that screen's
// Shortcut action. The numbers belong to the screen: some start at 0, others at 1, and two
// contents may share one, as ad_shop and weekly_shop share 3. The first value of a place has to be
// a key of `screens`, or the content can't be opened. A content that isn't listed stands for
// itself.
const std::map<eLimitContentsType, Place> tabs{
    {level_growth, {growth, 1}},
    {promotion, {growth, 2}},
    {title, {growth, 3}},
    {fitness, {growth, 4}},
    {cherish_combine, {inventory, 1}},
    {zirev, {inventory, 2}},
    {artifact, {inventory, 3}},
    {ruzaz_equipment, {inventory, 4}},
    {artifact_decomposition, {inventory, 30001}},
    {summon_weapon, {summon, 1}},
    {summon_cherish, {summon, 2}},
    {summon_zirev, {summon, 3}},
    {summon_ruzaz, {summon, 4}},
    {summon_ruzaz_equipment, {summon, 5}},
    {contents_1, {contents, 0}},
    {contents_2, {contents, 1}},
    {contents_3, {contents, 2}},
    {contents_5, {contents, 3}},
    {contents_4, {contents, 4}},
    {spacepolice, {contents, 5}},
    {puzzle, {contents, 6}},
    {limit_dungeon, {contents, 7}},
    {clan_dungeon, {clan, 1}},
    {clan_shop, {clan, 2}},
    {clan_quest, {clan, 3}},
    {clan_raid, {clan, 5}},
    {clan_raid_shop, {clan, 6}},
    {special_shop, {billing, 0}},
    {daily_shop, {billing, 2}},
    {ad_shop, {billing, 3}},
    {weekly_shop, {billing, 3}},
    {stage_shop, {billing, 4}},
    {dia_shop, {billing, 5}},
    {artifact_shop, {billing, 6}},
};

// Contents that quests lead to, but that aren't listed as sources of items.
constexpr eLimitContentsType unlisted[] = {artifact_decomposition, summon_weapon, summon_cherish, summon_zirev,
                                           summon_ruzaz_equipment, clan_quest,    chat,           expedition};

struct Screen {
    std::string folder, name;
    // Replaces the usual way of opening, which closes all other screens first.
    void (*move)(const Screen& screen, int shortCut) = nullptr;

    // For example, {"Shop", "ShopPopup"} gives "01_Contents/UI/Shop/RES/Bundle/ShopPopup".
    std::string Path() const { return fmt::format("01_Contents/UI/{}/RES/Bundle/{}", folder, name); }
};

// The usual way of opening. The tab is chosen last, because the action is called on the opened
// screen. Only -1 means no tab; 0 is a tab like the others.
void Open(const Screen& screen, int shortCut) {
    AppManager::I().LeaveAllUI();
    UIBase* opened = AppManager::I().OpenUI(screen.Path());
    if (opened && shortCut != -1) opened->Call("Shortcut", std::to_string(shortCut));
}

// Leaves a screen that is already active as it is, and then ignores the shortcut. One that is open
// but inactive is opened anew.
void OpenUnlessShown(const Screen& screen, int shortCut) {
    UIBase* kept = AppManager::I().GetOpenUI(screen.Path());
    if (!kept || !kept->IsActive()) Open(screen, shortCut);
}

// A player who is already at the first uncleared stage can't go any further.
void ChooseStage(const Screen& screen, int) {
    auto& stages = User().userStageInfo;
    // With stage 41 cleared, a player at stage 42 sees nothing open, while one at stage 30 gets
    // the popup. The other screens stay open beneath it.
    if (stages.cur_stage_id != stages.clear_stage_id + 1) AppManager::I().OpenUI(screen.Path());
}

// The event shows the chat, so the path in `screens` isn't used here. The entry is still needed
// for ScreenOf to find the content.
void OpenChat(const Screen&, int) {
    AppManager::I().LeaveAllUI();
    GlobalEvent::ShowChatPopup();
}

// The server's reply opens the clan's screen, or the search for a clan if the player has none.
void OpenClan(const Screen&, int shortCut) {
    AppManager::I().LeaveAllUI();
    // Turns the -1 for no tab into 0.
    Network::OpenOwnClan(std::max(shortCut, 0));
}

void OpenArena(const Screen&, int) {
    AppManager::I().LeaveAllUI();
    UILinks::OpenArena();
}

const std::map<eLimitContentsType, Screen> screens{
    {attendance, {"Attendance", "AttendancePopup"}},
    {auto_enter_stage, {"Dungeon", "ChangeStagePopup", ChooseStage}},
    {billing, {"Shop", "ShopPopup"}},
    {chat, {"Chat", "ChatPopup", OpenChat}},
    {clan, {"Clan", "MyClanPopup", OpenClan}},
    {contents, {"Content", "ContentPopup"}},
    {expedition, {"Expedition", "ExpeditionPopup"}},
    {growth, {"Growth", "GrowthPopup"}},
    {inventory, {"Inventory", "InventoryPopup"}},
    {player, {"Player", "PlayerPopup"}},
    {pvp, {"Pvp", "PvpPopup", OpenArena}},
    {quest, {"Quest", "LobbyQuestPopup"}},
    {roulette, {"Roulette", "RoulettePopup", OpenUnlessShown}},
    {ruzaz, {"Player", "PlayerPopup"}},
    {season_rank, {"SeasonRank", "SeasonRankPopup"}},
    {seasonpass, {"SeasonPass", "SeasonPassPopup"}},
    {sticker, {"Sticker", "StickerPopup"}},
    {summon, {"Summon", "SummonPopup"}},
};

// Resolves tabs first, so clan_raid finds the screen of clan. Null means that no shortcut can open
// the content.
const Screen* ScreenOf(eLimitContentsType type) {
    auto found = screens.find(PlaceOf(type).contents);
    return found != screens.end() ? &found->second : nullptr;
}

}  // namespace

// ---- Locks ----

bool CheckContentsOpen(eLimitContentsType type) {
    auto& user = UserDataManager::I().userInfo;
    // Until the user's data is there, a content counts as locked.
    return user && tc_unlock::IsOpen(type, *user);
}

// The text is also empty for an unlock type without a case here, and for a stage that has no table
// row. A stage is named by chapter and number, such as 3-10.
std::string ShowContentsLockMsg(eLimitContentsType type) {
    auto row = TableMgr::Get<tc_unlock>(type);
    if (!row) return "";
    switch (row->UNLOCK_TYPE) {
        case eContentsUnlockType::main_quest_clear:
            return LocalizeHelper::Format("메인퀘스트 {0}번 진행 시 해금", row->UNLOCK_VALUE);
        case eContentsUnlockType::player_summon_level:
            return LocalizeHelper::Format("쿠뮬라 소환 레벨 {0} 달성 시 해금", row->UNLOCK_VALUE);
        case eContentsUnlockType::last_stage_tid:
            if (auto needed = TableMgr::Get<tc_stage>(row->UNLOCK_VALUE))
                return LocalizeHelper::Format("{0}-{1}스테이지 도달시 해금", needed->CHAPTER_ID, needed->STAGE_ID);
    }
    return "";
}

void TellOfLock(eLimitContentsType type) {
    std::string text = LocalizeHelper::GetText("아직 개방되지 않은 콘텐츠 입니다."), when = ShowContentsLockMsg(type);
    // Without a known condition the general sentence stands alone.
    AppManager::I().OpenMsgBox(when.empty() ? text : text + "<br>" + when);
}

// ---- Shortcuts ----

Place PlaceOf(eLimitContentsType type, int shortCut) {
    auto tab = tabs.find(type);
    return tab != tabs.end() ? tab->second : Place{type, shortCut};
}

bool CanMoveContents(eLimitContentsType type) {
    return ScreenOf(type) != nullptr;
}

bool HaveMoveContents(eLimitContentsType type) {
    return CanMoveContents(type) && std::ranges::count(unlisted, type) == 0;
}

void MoveContents(eLimitContentsType type, int shortCut) {
    Place place = PlaceOf(type, shortCut);
    // Both the content and the screen that holds it have to be open. For clan_raid that is
    // clan_raid first and then clan, and the message names the first that is locked. A content
    // with its own screen is simply checked twice.
    for (auto needed : {type, place.contents}) {
        if (!CheckContentsOpen(needed)) return TellOfLock(needed);
    }
    // Does nothing for a content without a screen. The opener gets the resolved number, not the
    // caller's.
    if (const Screen* screen = ScreenOf(type)) (screen->move ? screen->move : Open)(*screen, place.shortCut);
}

// The hooks are joined by &&, so each Answer has to return true for the next to be registered. The
// first one asks whether a content is locked, hence the negation.
[[maybe_unused]] static const bool joined =
    UILinks::IsContentsLocked.Answer([](eLimitContentsType type) { return !CheckContentsOpen(type); }) &&
    UILinks::ShowContentsLockMsg.Answer(ShowContentsLockMsg) && UILinks::MoveContents.Answer(MoveContents);

}  // namespace ContentsManager
