// The application root as long as no interface is built in: nothing opens, and messages go to the log. Whatever defines
// these operations takes their place.
#include "engine/device/Log.h"
#include "game/core/app/AppManager.h"

[[gnu::weak]] void AppManager::CloseUILast() {}
[[gnu::weak]] void AppManager::ResetUICanvas() {}
[[gnu::weak]] void AppManager::CloseGlobalMsg() {}
[[gnu::weak]] void AppManager::OpenGlobalUI_BtnMsg1(const std::string& desc, const std::string&, Callback<>, bool,
                                                    bool) {
    Log::Warning("not shown: {}", desc);
}
[[gnu::weak]] void AppManager::OpenGlobalUI_BtnMsg2(const std::string& desc, const std::string&, Callback<>,
                                                    const std::string&, Callback<>, bool, bool) {
    Log::Warning("not shown: {}", desc);
}
[[gnu::weak]] void AppManager::OpenMsgBox(const std::string& desc) {
    Log::Warning("not shown: {}", desc);
}
[[gnu::weak]] void AppManager::OpenMsgFlow(const std::string& desc) {
    Log::Warning("not shown: {}", desc);
}
