// Base class that tracks the player's amount of one currency, also across a change of player. Derived classes display
// it.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/util/Enums.h"

class BigInteger;

class OwnedResource : public Component {
    COMPONENT(OwnedResource, subType, icon)

public:
    eSubTypeResource subType = eSubTypeResource::diamond;
    void ChangeSubType(eSubTypeResource type);

protected:
    void OnCreate() override;
    virtual void ShowAmount(const BigInteger& amount) = 0;

    // The currency's icon, if the template has one.
    std::optional<Ref<Image>> icon;

private:
    void Follow();

    Scope mFollowing;
};

// Shows the amount.
class HaveResourceSlot : public OwnedResource {
    COMPONENT(HaveResourceSlot, txt_value)

private:
    void ShowAmount(const BigInteger& amount) override;
    Ref<Text> txt_value;
};
