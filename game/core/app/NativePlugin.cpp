/*
 * Picks the plug-in for the device and works out which store the game came from. NativeBinder::API
 * makes a new plug-in on each call: an AndroidPlugin if the engine has a phone service, otherwise
 * the base class with its defaults. The AndroidPlugin only borrows that service, which must
 * outlive it.
 */
#include "game/core/app/NativePlugin.h"

#include "engine/Engine.h"
#include "engine/device/Log.h"
#include "engine/device/Services.h"
#include "game/core/app/AppVersion.h"

VenderType NativePlugin::GetVenderType() {
    return VenderType::Editor;
}

void AndroidPlugin::ShowToast(const std::string& msg) {
    mPhone.ShowToast(msg);
}

std::string AndroidPlugin::GetCountryCode() {
    return mPhone.GetCountryCode();
}

VenderType AndroidPlugin::GetVenderType() {
    static const std::map<std::string_view, VenderType> VenderList = {
        {"com.android.vending", VenderType::Google},
        {"com.skt.skaf.A000Z00040", VenderType::OneStore},
        {"com.kt.olleh.storefront", VenderType::OneStore},
        {"com.kt.olleh.istore", VenderType::OneStore},
        {"com.lguplus.appstore", VenderType::OneStore},
        {"android.lgt.appstore", VenderType::OneStore},
        {"com.bluestacks.BstCommandProcessor", VenderType::Google},
        {"com.google.android.packageinstaller", VenderType::Google},
    };
    try {
        auto installer = mPhone.InstallerPackageName();
        Log::Info("Installer Package Name: {}", installer.value_or(""));
        if (!installer) return VenderType::Max;
        auto known = VenderList.find(*installer);
        // An installer that isn't in the list counts as Google, while Max is left for no installer
        // or a failed question: "com.lguplus.appstore" gives OneStore, an unlisted package Google.
        return known == VenderList.end() ? VenderType::Google : known->second;
    } catch (...) {
        LogFailure("the question for the game's store");
        return VenderType::Max;
    }
}

std::unique_ptr<NativePlugin> NativeBinder::API() {
    auto& phone = Engine::I().services->phone;
    if (phone) return std::make_unique<AndroidPlugin>(*phone);
    return std::make_unique<NativePlugin>();
}
