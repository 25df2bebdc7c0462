/*
 * Tells Android builds from iOS builds by naming the members of both groups, with no fallback to
 * either.
 */
#include "game/util/Const.h"

#include "game/util/Extensions.h"

bool ConstExtension::IsAOS(eAppBuildType buildType) {
    switch (buildType) {
        case eAppBuildType::DEV_AOS:
        case eAppBuildType::QA_AOS:
        case eAppBuildType::LIVE_KOR_AOS_A:
        case eAppBuildType::LIVE_KOR_AOS_B:
        case eAppBuildType::LIVE_KOR_AOS_C:
            return true;
        case eAppBuildType::DEV_IOS:
        case eAppBuildType::QA_IOS:
        case eAppBuildType::LIVE_KOR_IOS_A:
        case eAppBuildType::LIVE_KOR_IOS_B:
        case eAppBuildType::LIVE_KOR_IOS_C:
            return false;
        // eAppBuildType::none ends here, and so does a new member until it is added to one of the
        // groups above.
        default:
            throw std::logic_error(fmt::format("IsAOS undefinedType :{}", NameOrNumber(buildType)));
    }
}
