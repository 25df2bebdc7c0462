// Platform-specific functions. On a platform without an implementation, the base class's defaults are used.
#pragma once

#include <memory>
#include <string>

struct PhoneService;
enum class VenderType : int32_t;

class NativePlugin {
public:
    virtual ~NativePlugin() = default;
    virtual void ShowToast(const std::string&) {}
    // Two letters; empty when unknown.
    virtual std::string GetCountryCode() { return ""; }
    virtual VenderType GetVenderType();
};

class AndroidPlugin : public NativePlugin {
public:
    explicit AndroidPlugin(PhoneService& phone) : mPhone(phone) {}
    void ShowToast(const std::string& msg) override;
    std::string GetCountryCode() override;
    // The store, derived from the installer's package name; Max if no store installed the game or it is unknown.
    VenderType GetVenderType() override;

private:
    PhoneService& mPhone;
};

struct NativeBinder {
    // The plug-in of the device on which the game runs.
    static std::unique_ptr<NativePlugin> API();
};
