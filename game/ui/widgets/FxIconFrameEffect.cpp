/*
 * Shows the shine whose number an icon's table row gives, with 0 for none. Show remembers the
 * number, switches picture and animator, and starts Play if the component is active. OnShow
 * repeats this, so a number that was set while hidden is played at the next showing.
 */
#include "game/ui/widgets/FxIconFrameEffect.h"

#include "game/core/assets/ResourceMgr.h"
#include "game/tables/IconTables.h"
#include "game/tables/TableMgr.h"

void FxIconFrameEffect::SetInfo(int tid) {
    auto row = TableMgr::Get<tc_player_icon>(tid);
    Show(row ? row->EFFECT : 0);
}

void FxIconFrameEffect::ShowOn(Object& host, Ref<FxIconFrameEffect>& effect, int tid) {
    if (!effect && tid != 0) {
        auto row = TableMgr::Get<tc_player_icon>(tid);
        // This return is only for a missing effect; one that exists still reaches SetInfo, which
        // turns it off if needed.
        if (!row || row->EFFECT == 0) return;
        auto shine = ResourceMgr::I().Load<Object>("01_Contents/Global/Common/RES/Bundle/FxIconFrameEffect");
        if (shine) effect = shine->Clone(&host).Get<FxIconFrameEffect>();
    }
    if (effect) effect->SetInfo(tid);
}

void FxIconFrameEffect::Show(int effect) {
    mEffect = effect;
    img_effect->SetEnabled(effect != 0);
    animator_effect->SetEnabled(effect != 0);
    if (effect > 0 && IsActive()) shown.Run(Play(this));
}

// Waits a frame, because the animator first enters its initial state.
Task<> FxIconFrameEffect::Play(FxIconFrameEffect* self) {
    co_await NextFrame();
    // Reads the number again after the wait, since it may have changed meanwhile. Effect 3 plays
    // "PLAY_EFFECT_3".
    if (self->mEffect > 0) self->animator_effect->Play(fmt::format("PLAY_EFFECT_{}", self->mEffect));
}
