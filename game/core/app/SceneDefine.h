// The scenes by name. Patch, Clear and Wait ship with the program; the others lie in bundles.
#pragma once

#include <map>
#include <string>

struct SceneDefine {
    static constexpr const char* NAME_PATCH = "Patch";
    static constexpr const char* NAME_UI = "UIScene";
    static constexpr const char* NAME_CLEAR = "Clear";
    static constexpr const char* NAME_GAME = "Game";
    static constexpr const char* NAME_LOGIN = "Login";
    static constexpr const char* NAME_WAIT = "Wait";

    // The bundle names of the downloaded scenes.
    static const std::map<std::string, std::string>& BUNDLE_NAME();
};
