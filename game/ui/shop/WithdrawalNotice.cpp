#include "engine/ui/Text.h"
#include "game/core/ui/LocalizeHelper.h"

// A notice about withdrawal from a purchase, which Korean law requires. It is only shown in Korean.
class WithdrawalNotice : public Text {
    COMPONENT(WithdrawalNotice)

private:
    void OnCreate() override { SetActive(LocalizeHelper::Locale() == eLocale::Korean); }
};
