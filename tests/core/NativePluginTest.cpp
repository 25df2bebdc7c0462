/*
 * Checks how the game learns which store installed it and whether it may ask for a review there.
 * Test services are put into the engine's service slots, so that the tests choose the answers and
 * see the calls. AppVersion keeps the store in a static field once it is known, while NativeBinder
 * asks the phone each time.
 */
#include "game/core/app/NativePlugin.h"

#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/device/Log.h"
#include "engine/device/Services.h"
#include "game/core/app/AppReview.h"
#include "game/core/app/AppVersion.h"
#include "tests/support/TempFolder.h"

// A phone of which the test says which store installed the game.
struct TestPhone : PhoneService {
    std::optional<std::string> installer;
    int questions = 0;
    void ShowToast(const std::string&) override {}
    std::string GetCountryCode() override { return "KR"; }
    std::optional<std::string> InstallerPackageName() override {
        ++questions;
        return installer;
    }
};

struct TestReview : ReviewService {
    int error = 0;
    std::string calls;
    Task<int> Request() override {
        calls += "request ";
        // Nothing is awaited here, so a whole review can run through within one scope.Run.
        co_return error;
    }
    Task<int> Launch() override {
        calls += "launch ";
        co_return 0;
    }
};

class NativePluginTest : public testing::Test {
protected:
    // Max means that the store isn't known yet. The field is static, so a store left over from
    // another test would be taken for the answer.
    NativePluginTest() { AppVersion::mVenderType = VenderType::Max; }
    ~NativePluginTest() override { AppVersion::mVenderType = VenderType::Max; }

    TestPhone& GivePhone() {
        auto phone = std::make_unique<TestPhone>();
        // The reference stays valid after the move, since only the pointer changes its owner.
        auto& given = *phone;
        mEngine.services->phone = std::move(phone);
        return given;
    }

    TempFolder mFolder;
    LogCapture mLog;
    Engine mEngine{{.title = "Test", .content = "", .data = mFolder.Path(), .window = false}};
};

TEST_F(NativePluginTest, KnowsTheStoreByItsPackage) {
    // Without a phone service the binder answers Editor and an empty country.
    EXPECT_EQ(NativeBinder::API()->GetVenderType(), VenderType::Editor);
    EXPECT_EQ(NativeBinder::API()->GetCountryCode(), "");
    auto& phone = GivePhone();
    EXPECT_EQ(NativeBinder::API()->GetCountryCode(), "KR");

    EXPECT_EQ(AppVersion::Vender(), VenderType::Max) << "no store installed it";
    phone.installer = "com.kt.olleh.istore";
    EXPECT_EQ(AppVersion::Vender(), VenderType::OneStore) << "asked again as long as it isn't known";
    phone.installer = "a.new.store";
    EXPECT_EQ(AppVersion::Vender(), VenderType::OneStore) << "and never afterwards";
    // One question found no store and one found OneStore; the third call of Vender was answered
    // from the field.
    EXPECT_EQ(phone.questions, 2);
    // The binder doesn't use the field: it sees the new package, and one that it doesn't know
    // counts as Google.
    EXPECT_EQ(NativeBinder::API()->GetVenderType(), VenderType::Google);
}

TEST_F(NativePluginTest, AsksForAReviewWhereTheStoreCan) {
    auto service = std::make_unique<TestReview>();
    auto& review = *service;
    mEngine.services->review = std::move(service);
    Scope scope;
    auto ask = [&] {
        review.calls.clear();
        scope.Run(AppReview::ShowInappReviewAsync());
        return review.calls;
    };
    EXPECT_EQ(ask(), "request launch ");
    review.error = -100;
    // A request that fails ends the matter, and Launch is never called.
    EXPECT_EQ(ask(), "request ");
    EXPECT_TRUE(mLog.Has(LogLevel::Error, "AOS Review Req Error : -100"));
    // Setting the field directly spares the test a phone. With this store not even the request is
    // made.
    AppVersion::mVenderType = VenderType::OneStore;
    EXPECT_EQ(ask(), "");
}
