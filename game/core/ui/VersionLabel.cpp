/*
 * Fills the Text of its host with the version when it is shown, choosing the format by whether the
 * current deployment is AppDeploy::Shipping.
 */
#include "game/core/ui/VersionLabel.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/AppVersion.h"
#include "game/util/TextPattern.h"

void VersionLabel::OnShow() {
    auto& build = *AppManager::I().BuildSettingInfo;
    std::string deploy = AppVersion::appDeploy();
    bool isLive = AppVersion::CurDeploy == AppDeploy::Shipping;
    // Only the release format gets AOSSubName, which moves `deploy` from {2} to {3}.
    Host().Get<Text>()->text =
        isLive
            ? TextPattern::Format(mIOSFormat, AppVersion::version, build.LastBuildVersionCode, build.AOSSubName, deploy)
            : TextPattern::Format(mAOSFormat, AppVersion::version, build.LastBuildVersionCode, deploy);
}
