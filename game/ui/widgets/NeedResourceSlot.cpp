/*
 * Writes a cost beside the owned amount, which turns red below the cost.
 */
#include "game/ui/widgets/NeedResourceSlot.h"

#include "game/core/ui/UICommonMethod.h"

void NeedResourceSlot::SetNeedResourceSlot(const BigInteger& have, const BigInteger& need) {
    // Must be set before ShowAmount, which compares with it.
    mNeedValue = need;
    ShowAmount(have);
    txt_need_point->text = UICommonMethod::GetResourceUnit(need);
}

void NeedResourceSlot::ShowAmount(const BigInteger& amount) {
    txt_have_point->color = amount >= mNeedValue ? Color(1, 1, 1) : Color(1, 0, 0);
    txt_have_point->text = UICommonMethod::GetResourceUnit(amount);
}
