/*
 * Moves dropped items to a point above the butler in physics steps, and turns a touched card into
 * an event effect, a count and a sound. Play picks the clip, and for a card also keeps the kind
 * that OnTriggerEnter later passes on. Both items hide themselves at the end.
 */
#include "game/battle/units/effects/FxDropItem.h"

#include "engine/animate/Animator.h"
#include "game/battle/units/Battlefield.h"
#include "game/battle/units/Player.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/assets/SoundManager.h"

void FxDropItem::Play(int kind) {
    Ref(Host().Get<Animator>())->Play(fmt::format("DEATHDROPITEM{}", kind));
}

void FxDropItem::OnFixedUpdate() {
    constexpr Vec2 tray{0, 1.7f};
    constexpr float arrived = 0.6f;
    auto* scene = Battlefield::Find();
    if (!scene || !scene->effects.IsPickUp) return;
    Player* butler = scene->MyTeam().Get(ePlayerType::ruzaz);
    // Without a butler the way is zero, which counts as arrived, so the item hides at once.
    Vec2 pos = Host().WorldPosition(), way = butler ? butler->Pos() + tray - pos : Vec2();
    if (way.Length() <= arrived) return SetActive(false);
    Host().SetWorldPosition(pos + way.Normalized() * std::min(float(World::physicsStep) * mMoveSpeed, way.Length()));
}

void FxEventDropItem::Play(int kind) {
    tid = kind;
    Ref(Host().Get<Animator>())->Play(fmt::format("CARDITEM{}", kind));
}

void FxEventDropItem::OnTriggerEnter(Collider& other) {
    WorldUnit* unit = WorldUnit::Of(other);
    if (!unit || !unit->GetTeam()) return;
    GlobalEvent::GetEventCardEffect(Host().WorldPosition(), tid);
    GlobalEvent::AddCardCount(tid);
    SoundManager::I().PlaySFXOneShot(tid >= 1 ? SOUND::event_zedada_flex_card : SOUND::event_zedada_normal_card);
    SetActive(false);
}
