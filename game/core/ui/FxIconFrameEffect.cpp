/*
 * Shows the effect that belongs to a player icon: SetInfo finds its number in the table, Show
 * switches the image and animator, and Play starts the matching animation.
 */
#include "game/core/ui/FxIconFrameEffect.h"

#include "game/core/tables/TableMgr.h"
#include "game/tables/IconTables.h"

void FxIconFrameEffect::SetInfo(int tid) {
    auto row = TableMgr::Get<tc_player_icon>(tid);
    // An unknown icon is treated like one without an effect.
    Show(row ? row->EFFECT : 0);
}

void FxIconFrameEffect::Show(int effect) {
    mEffect = effect;
    img_effect->SetEnabled(effect != 0);
    animator_effect->SetEnabled(effect != 0);
    // A negative number leaves image and animator on, but starts no state by name.
    if (effect > 0 && IsActive()) shown.Run(Play(this));
}

// One frame later, when the animator has begun with its first state.
Task<> FxIconFrameEffect::Play(FxIconFrameEffect* self) {
    co_await NextFrame();
    // Reads the number again after the wait, as Show may have changed it meanwhile; 3 plays
    // PLAY_EFFECT_3.
    if (self->mEffect > 0) self->animator_effect->Play(fmt::format("PLAY_EFFECT_{}", self->mEffect));
}
