/*
 * Shows a dialogue row by row. Play loads the rows of a step and shows the first, OnClickNext
 * moves through the rest, and the last tap or a confirmed skip leads to EndScenario, which reports
 * the step and hides the popup. EndScenario reads the step from the first row, so `lst` must not
 * be empty; Play returns early without rows for that reason.
 */
#include "game/ui/progress/ScenarioPopup.h"

#include "game/net/HeroCalls.h"
#include "game/tables/TableMgr.h"
#include "game/ui/widgets/Refuse.h"
#include "game/userdata/queries/UserInfoExtension.h"

void ScenarioPopup::Play(int step) {
    auto lines = TableMgr::GetList<tc_scenario_script>(step);
    if (lines.empty()) return;
    auto* popup = AppManager::I().OpenUI<ScenarioPopup>(path, false, UIRootLayer::Screen);
    if (!popup) return;
    popup->lst.assign(lines.begin(), lines.end());
    popup->index = 0;
    popup->SetInfo(*lines.front());
}

void ScenarioPopup::SetInfo(const tc_scenario_script& tc) {
    obj_next->SetActive(false);
    obj_script->SetActive(false);
    txt_script->text = tc.SCRIPT;
    auto speaker = ePlayerType(tc.ANI);
    txt_name->text = speaker == ePlayerType::ruzaz ? "집사" : UserInfoExtension::GetPlayerName(speaker);
    ani_player->Play(fmt::format("PLAYER_FACE_{}", tc.ANI));
    if (tc.SOUND > 0) SoundManager::I().PlayVOICEOneShot(tc.SOUND);
    mReveal.End();
    mReveal.Run(Reveal());
}

Task<> ScenarioPopup::Reveal() {
    co_await Delay(200);
    obj_script->SetActive(true);
    co_await Delay(800);
    obj_next->SetActive(true);
}

void ScenarioPopup::OnClickNext() {
    if (!obj_next->IsActive()) return;
    // The index moves on before the comparison: with 3 lines, taps give 1, 2 and then 3, which
    // ends the dialogue.
    if (++index < lst.size()) return SetInfo(*lst[index]);
    EndScenario();
}

void ScenarioPopup::OnClickSkip() {
    AskFirst("시나리오를 건너뛰겠습니까?", {shown, [this] { EndScenario(); }});
}

void ScenarioPopup::EndScenario() {
    // Steps from arenaIntroduction upwards are not reported to the server.
    if (int step = lst.front()->MAIN_QUEST_STEP; step < arenaIntroduction) Network::SendEndScenario(step);
    SetActive(false);
}
