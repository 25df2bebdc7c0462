/*
 * Fills in for phone services on a desktop: the methods do nothing or write a log line, so that
 * game code can call them as it would on a phone. Services::Desktop() creates three of them and
 * hands them over inside the struct that owns them. Its other members stay null, so callers must
 * test those first.
 */
#include "engine/device/Log.h"
#include "engine/device/Services.h"

namespace {

// No advertisements, so there is nothing to agree to.
struct DesktopConsent : ConsentService {
    Task<std::string> Update(bool) override { co_return ""; }
    void ShowFormIfRequired() override {}
    bool CanRequestAds() const override { return false; }
};

struct DesktopAttribution : AttributionService {
    void Start() override {}
    void SetCustomerUserId(const std::string&) override {}
    void SetConsent(bool, bool) override {}
    void EnableTcfDataCollection() override {}
    void SendEvent(const std::string& name, const std::map<std::string, std::string>& values) override {
        std::string text;
        // The map is sorted by key: an event "stage" with day=3 and gold=7 is logged as "reached:
        // stage day=3 gold=7".
        for (auto& [key, value] : values) text += fmt::format(" {}={}", key, value);
        Log::Info("reached: {}{}", name, text);
    }
};

struct DesktopReview : ReviewService {
    Task<int> Request() override { co_return 0; }
    Task<int> Launch() override {
        Log::Info("the store's rating dialog would open now");
        co_return 0;
    }
};

}  // namespace

std::unique_ptr<Services> Services::Desktop() {
    auto services = std::make_unique<Services>();
    services->consent = std::make_unique<DesktopConsent>();
    services->attribution = std::make_unique<DesktopAttribution>();
    services->review = std::make_unique<DesktopReview>();
    return services;
}
