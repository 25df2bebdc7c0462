// Writes the version of the game, in more detail in builds for players.
#pragma once

#include "engine/ui/Text.h"

class VersionLabel : public Component {
    COMPONENT(VersionLabel, mAOSFormat, mIOSFormat)

public:
    using Needs = Text;
    // The formats of the version text: mAOSFormat for developer and test builds, mIOSFormat for release builds. Their
    // values are the version, the version code, the build line (release builds only) and the deployment type.
    std::string mAOSFormat = "v{0}({1})_{2}";
    std::string mIOSFormat = "v{0}({1})_{2}_{3}";

private:
    void OnShow() override;
};
