#include "game/battle/units/effects/HpBar.h"

#include "engine/draw/SpriteRenderer.h"
#include "engine/time/Clock.h"
#include "game/battle/units/Battlefield.h"
#include "game/battle/units/Player.h"

// The settings have one switch for the player's own team, and one for monsters and opponents.
static bool IsWanted(const Object& bar) {
    auto* scene = Battlefield::Find();
    if (!scene) return true;
    auto& options = scene->effects.Options();
    if (options.IsShowTeamHpBar && options.IsShowEnemyHpBar) return true;
    auto* hero = bar.GetAbove<Player>();
    return hero && hero->GetTeam() && hero->MyTeam() ? options.IsShowTeamHpBar : options.IsShowEnemyHpBar;
}

void HpBar::ShowHp(float rate) {
    mHpGageTF->SetScale({rate, 1, 1});
    mShowTime = 0;
    SetActive(true);
}

void HpBar::SetColor(Color color) {
    mHpGageTF->Get<SpriteRenderer>()->color = color;
}

void HpBar::OnLateUpdate() {
    if (mTagetShowTime >= 0 && mShowTime > mTagetShowTime) return SetActive(false);
    mShowTime += Clock::I().Delta();
    // Hides only the pictures. The bar itself stays active, so that it notices when the setting changes.
    bool isWanted = IsWanted(Host());
    for (auto& picture : Host().Children()) picture->SetActive(isWanted);
    // Keeps the bar from being mirrored together with its unit.
    if (Host().WorldPlace().a < 0) Host().SetAngles({0, 180 - Host().Angles().y, 0});
}
