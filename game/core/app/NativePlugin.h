// The few things that only the platform below the engine knows or can do. Without one of its own the game gets along on
// the answers of the base class.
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
    // By the package that installed the game; Max when no store did or nobody can tell.
    VenderType GetVenderType() override;

private:
    PhoneService& mPhone;
};

struct NativeBinder {
    // The plug-in of the device on which the game runs.
    static std::unique_ptr<NativePlugin> API();
};
