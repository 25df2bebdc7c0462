/*
 * Tells the servers' name for this build and the store it came from.
 */
#include "game/core/app/AppVersion.h"

#include "game/core/app/AppManager.h"
#include "game/core/app/NativePlugin.h"

eAppBuildType AppVersion::RunOS() {
    if (CurDeploy == AppDeploy::QA) return eAppBuildType::QA_AOS;
    if (CurDeploy == AppDeploy::Dev) return eAppBuildType::DEV_AOS;
    auto& line = AppManager::I().BuildSettingInfo->AOSSubName;
    // For line "A" this looks up LIVE_KOR_AOS_A.
    auto type = EnumOf<eAppBuildType>("LIVE_KOR_AOS_" + line);
    if (!type) throw std::runtime_error(fmt::format("no server knows the live build \"{}\"", line));
    return *type;
}

VenderType AppVersion::Vender() {
    // Max stands for unknown, so any other result is kept and the device isn't asked again.
    if (mVenderType == VenderType::Max) mVenderType = NativeBinder::API()->GetVenderType();
    return mVenderType;
}
