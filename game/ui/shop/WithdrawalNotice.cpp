#include "engine/ui/Text.h"
#include "game/core/ui/LocalizeHelper.h"

// The note on withdrawing from a purchase that Korean law asks for. It shows only to those who play in Korean.
class WithdrawalNotice : public Text {
    COMPONENT(WithdrawalNotice)

private:
    void OnCreate() override { SetActive(LocalizeHelper::Locale() == eLocale::Korean); }
};
