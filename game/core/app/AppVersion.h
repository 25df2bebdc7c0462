// What this build is: for whom it was made, which store installed it, and its version.
#pragma once

#include <string>

#include "engine/reflect/Type.h"
#include "game/core/util/Enums.h"

// For developers, for those who test, or for players.
ENUM(AppDeploy, Dev, QA, Shipping)

// The store that installed the game. Max: not known yet.
ENUM(VenderType, Editor, Google, Apple, OneStore, Max)

// What was written down when the game was built: the built-in text BuildSettingInfo.
struct BuildSettingInfo {
    int LastBuildVersionCode = 0;
    std::string LastBuildVersionCode_iOS = "0";
    // Live builds come in lines, A to C, that have servers and content of their own.
    std::string AOSSubName = "A";
    std::string iOSSubName = "A";
    // Where a start of the game begins to ask for its servers.
    std::string MasterServerURL;
    RECORD(BuildSettingInfo, LastBuildVersionCode, LastBuildVersionCode_iOS, AOSSubName, iOSSubName, MasterServerURL)
};

class AppVersion {
public:
    static constexpr const char* version = "1.0.0";
    static inline AppDeploy CurDeploy = AppDeploy::Shipping;
    static std::string appDeploy() { return std::string(NameOf(CurDeploy)); }

    // The kind of build as the servers number them; throws std::runtime_error for a line that they don't know.
    static eAppBuildType RunOS();
    // The device is asked until it knows.
    static VenderType Vender();
    static inline VenderType mVenderType = VenderType::Max;

    // The address of this run's server, in place of those that the build came with.
    static inline std::string server;
};
