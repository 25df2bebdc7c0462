// Facts about this build: its target audience, the store that installed it, and its version.
#pragma once

#include <string>

#include "engine/reflect/Type.h"
#include "game/util/Enums.h"

// For developers, for those who test, or for players.
ENUM(AppDeploy, Dev, QA, Shipping)

// The store that installed the game. Max: not known yet.
ENUM(VenderType, Editor, Google, Apple, OneStore, Max)

// The settings recorded at build time, read from the built-in text BuildSettingInfo.
struct BuildSettingInfo {
    int LastBuildVersionCode = 0;
    std::string LastBuildVersionCode_iOS = "0";
    // Live builds come in lines, A to C, that have servers and content of their own.
    std::string AOSSubName = "A";
    std::string iOSSubName = "A";
    // The master server, which the client contacts first to find its other servers.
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
    // The store that installed the game. The device is asked again as long as the result is unknown.
    static VenderType Vender();
    static inline VenderType mVenderType = VenderType::Max;

    // The address of this run's server, in place of those that the build came with.
    static inline std::string server;
};
