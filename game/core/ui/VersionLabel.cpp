#include "game/core/ui/VersionLabel.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/AppVersion.h"

void VersionLabel::OnShow() {
    auto& build = *AppManager::I().BuildSettingInfo;
    std::string deploy = AppVersion::appDeploy();
    bool isLive = AppVersion::CurDeploy == AppDeploy::Shipping;
    Host().Get<Text>()->text =
        isLive ? fmt::format(fmt::runtime(mIOSFormat), AppVersion::version, build.LastBuildVersionCode,
                             build.AOSSubName, deploy)
               : fmt::format(fmt::runtime(mAOSFormat), AppVersion::version, build.LastBuildVersionCode, deploy);
}
