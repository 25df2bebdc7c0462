// Shows what something costs and what the player has of it: red as long as that isn't enough.
#pragma once

#include "engine/math/BigInteger.h"
#include "game/ui/widgets/OwnedResource.h"

class NeedResourceSlot : public OwnedResource {
    COMPONENT(NeedResourceSlot, txt_need_point, txt_have_point)

public:
    // `have` is shown until the player's amount changes.
    void SetNeedResourceSlot(const BigInteger& have, const BigInteger& need);

private:
    void ShowAmount(const BigInteger& amount) override;

    Ref<Text> txt_need_point, txt_have_point;
    BigInteger mNeedValue;
};
