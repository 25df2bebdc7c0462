#include "engine/object/World.h"
#include "game/battle/scene/GameSceneManager.h"
#include "game/core/app/AppManager.h"
#include "game/core/ui/UIBase.h"
#include "game/net/ArenaCalls.h"
#include "game/net/NetLinks.h"
#include "game/net/StageCalls.h"
#include "game/tables/GuideTables.h"
#include "game/tables/QuestTables.h"
#include "game/tables/TableMgr.h"
#include "game/ui/progress/GuideArrow.h"
#include "game/ui/widgets/ContentsManager.h"
#include "game/userdata/Held.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/userdata/queries/UserInfoExtension.h"

// Introduces contents that the main quest has opened, one after the other. A popup announces the content, the arrow
// leads to it, and then this is reported to the server. Until the report succeeds, the introduction is repeated at each
// start and after each claimed quest.
class OpenContentChecker : public Component {
    COMPONENT(OpenContentChecker)

private:
    void OnCreate() override;
    void OpenContents();
    void Introduce(eLimitContentsType type, const char* popup);
};

namespace {

struct Introduction {
    eLimitContentsType type;
    const char* popup;
};

constexpr Introduction introductions[] = {
    {eLimitContentsType::sticker, "01_Contents/UI/Sticker/RES/Bundle/OpenStickerContent"},
    {eLimitContentsType::spacepolice, "01_Contents/UI/SpacePolice/RES/Bundle/OpenSpacePoliceContent"},
    {eLimitContentsType::puzzle, "01_Contents/UI/Puzzle/RES/Bundle/OpenPuzzleContent"},
    {eLimitContentsType::limit_dungeon, "01_Contents/UI/MainUI/RES/Bundle/Prefab/OpenLimitDungeonContent"},
};

bool IsReached(eLimitContentsType type) {
    auto row = TableMgr::Get<tc_unlock>(type);
    return row && UserInfoExtension::GetMainQuestStep(User()) >= row->UNLOCK_VALUE;
}

bool IsDue(const Introduction& introduction) {
    auto seen = FindHeld<OpenContentInfo>(User(), int(introduction.type));
    return IsReached(introduction.type) && !(seen && seen->play);
}

void AnnounceArena() {
    AppManager::I().OpenLater("01_Contents/UI/Pvp/RES/Bundle/OpenPvpContent");
}

// If the call failed when the player reached this step, the arena is opened here.
void OpenArena() {
    if (!IsReached(eLimitContentsType::pvp) || User().pvpInfo.open_step != 0) return;
    AnnounceArena();
    Network::SendOpenPvp(1);
}

}  // namespace

void OpenContentChecker::OnCreate() {
    NetLinks::AnnounceArena.Add(this, AnnounceArena);
    NetLinks::QuestClaimed.Add(this, &OpenContentChecker::OpenContents);
    GameSceneManager::WorldBuilt.Add(this, [this] {
        if (!UserDataManager::I().userInfo) return;
        OpenArena();
        OpenContents();
    });
}

void OpenContentChecker::OpenContents() {
    auto due = std::ranges::find_if(introductions, IsDue);
    if (due == std::end(introductions)) return;
    AppManager::I().OpenLater(due->popup, Callback<>(this, [this, due] { Introduce(due->type, due->popup); }));
}

void OpenContentChecker::Introduce(eLimitContentsType type, const char* popup) {
    AppManager::I().OpenUI(popup);
    int id = int(type);
    auto report = [this, id] { Network::SendOpenContent(id).Then({this, &OpenContentChecker::OpenContents}); };
    World::I().Find<GuideArrow>()->Introduce(tc_guide::PathOf(id), {this, report});
}
