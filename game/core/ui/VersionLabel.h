// Writes the version of the game, in more detail in builds for players.
#pragma once

#include "engine/ui/Text.h"

class VersionLabel : public Component {
    COMPONENT(VersionLabel, mAOSFormat, mIOSFormat)

public:
    using Needs = Text;
    // Of builds for developers and testers, and of those for players: version, version code, the line of a live build, and
    // for whom it was made.
    std::string mAOSFormat = "v{0}({1})_{2}";
    std::string mIOSFormat = "v{0}({1})_{2}_{3}";

private:
    void OnShow() override;
};
