// Makes the links in a text clickable: <link="USERUID:12">, <link="ITEMTID:100"> and <link="REWARD:1:2"> (main and sub
// type) show a player, an item and a reward.
#pragma once

#include "engine/ui/Text.h"

class UIHyperLink : public Component {
    COMPONENT(UIHyperLink)

public:
    using Needs = Text;

private:
    void OnCreate() override;
};
