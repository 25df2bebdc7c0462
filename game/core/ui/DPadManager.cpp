#include "game/core/ui/DPadManager.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Input.h"
#include "game/core/app/GlobalEvent.h"
#include "game/core/ui/UILinks.h"
#include "game/util/Enums.h"

void DPadManager::OnCreate() {
    GlobalEvent::GetPauseDPad.Add(this, [this] { return mIsPause; });
    GlobalEvent::PauseDPad.Add(this, [this](bool pause) { mIsPause = pause; });
    GlobalEvent::ActiveDPad.Add(this, [this](bool active) { mIsActive = active; });
    GlobalEvent::UseDPad.Add(this, [this](bool use) { mRTDPad->SetActive(use); });
    mRTDPad->SetActive(false);
}

void DPadManager::OnUpdate() {
    // Heroes can't be steered in the arena, and a touch there must not steer them after the fight.
    if (UILinks::CurContent() == eContentType::PvpStage) return Forget();
    if (mIsPause || !mIsActive) return;
    auto presses = Input::I().Presses();
    if (mFinger) std::erase_if(presses, [&](auto& press) { return press.id != *mFinger; });
    if (presses.empty()) return mFinger ? End() : Forget();
    Vec2 point = Host().GetAbove<Canvas>()->FromScreen(presses.back().position);
    if (!mFinger) {
        mFinger = presses.back().id;
        Begin(point);
    }
    // Also while the finger rests, because a hero forgets his way when a stage begins or a skill interrupts him.
    Follow(point);
}

void DPadManager::Begin(Vec2 point) {
    mRTDPad->SetActive(true);
    mRTDPad->Host().SetWorldPosition(point);
}

void DPadManager::Follow(Vec2 point) {
    Vec2 offset = point - mRTDPad->Host().WorldPosition();
    float range = mRTDPad->Size().x / 2;
    if (offset.Length() > range) offset = offset * (range / offset.Length());
    mRTDStick->position = offset;
    GlobalEvent::MovePlayer(offset, false);
}

void DPadManager::End() {
    Forget();
    GlobalEvent::MovePlayer({}, true);
}

void DPadManager::Forget() {
    mFinger.reset();
    mIsActive = false;
    mRTDPad->SetActive(false);
}
