// The counters of currencies in the top bars of screens. They follow what the player owns; a tap tells what it is.
//
//     <ResourceSlot subType="gold"/>
//     <ResourceSlotInfos style="page_corner" subTypeResources="diamond;gold"/>
#pragma once

#include "engine/ui/Repeater.h"
#include "game/ui/widgets/OwnedResource.h"

// While a button is held, GlobalEvent::SetResourceText lets it show what will be left. That stands until the player's
// state changes, as it does with the server's answer.
class ResourceSlot : public OwnedResource {
    COMPONENT(ResourceSlot, txt_value)
    ACTIONS(ResourceSlot, OnClickSlot)

public:
    // Sets the currency. `none` is ignored.
    void SetInfo(eSubTypeResource type);
    void OnClickSlot();

private:
    void OnShow() override;
    void ShowAmount(const BigInteger& amount) override;

    Ref<Text> txt_value;
};

// Several of them side by side, named by the template or by the screen.
class ResourceSlotInfos : public Repeater {
    COMPONENT(ResourceSlotInfos, subTypeResources)

public:
    // Sets the currencies. Entries of `none` are skipped.
    void SetInfo(std::vector<eSubTypeResource> types);

private:
    void OnCreate() override { SetInfo(subTypeResources); }

    std::vector<eSubTypeResource> subTypeResources;
};
