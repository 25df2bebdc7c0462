// How players get their account id, and what only developers may do.
#include "engine/device/Bytes.h"
#include "game/boot/DeveloperGesture.h"
#include "game/boot/auth/AuthAos.h"
#include "game/boot/auth/AuthiOS.h"
#include "tests/boot/TestAccounts.h"
#include "tests/core/UiFixture.h"

namespace {

class SignInServiceTest : public UiFixture {
protected:
    SignInServiceTest() { Start(); }

    // The account id, or "-".
    std::string LogIn(AuthService& auth, AuthType type, bool isAuto = false) {
        LoginResult result;
        bool isDone = false;
        // The login runs as a coroutine in mScope while this method steps the frames that it
        // needs. A guest is first asked a question: if the login is still open after five frames,
        // the button in mAnswer is tapped. Up to 100 more frames may pass before the test fails.
        mScope.Run(Store(auth.Login(type, isAuto), &result, &isDone));
        Steps(5);
        if (type == AuthType::Guest && !isDone) Tap(mAnswer);
        for (int i = 0; i < 100 && !isDone; ++i) Steps(1);
        EXPECT_TRUE(isDone);
        // An id and the outcome signedIn must come together; neither may appear without the other.
        EXPECT_EQ(result.outcome == LoginOutcome::signedIn, !result.id.empty());
        return result.id.empty() ? "-" : result.id;
    }
    // Sets the flag after the result, so that whoever sees isDone can read the result.
    static Task<> Store(Task<LoginResult> task, LoginResult* result, bool* isDone) {
        *result = co_await task;
        *isDone = true;
    }

    TestAccounts accounts;
    AuthAos auth{accounts};
    // The button that answers the guest's question: mBtn1 goes on, mBtn2 declines.
    std::string mAnswer = "mBtn1";
    Scope mScope;
};

TEST_F(SignInServiceTest, PhonesRememberTheirPlayers) {
    accounts.next = "a1";
    // The account id is the service's user id, an underscore and the name of the way in, so one
    // user id gives different accounts for Google and Apple.
    EXPECT_EQ(LogIn(auth, AuthType::Google), "a1_Google");
    EXPECT_EQ(AuthService::LastLoginAuthType(), AuthType::Google);
    // An automatic login takes the user who is still signed in, so SignIn isn't called a second
    // time.
    EXPECT_EQ(LogIn(auth, AuthType::Google, true), "a1_Google");
    EXPECT_EQ(accounts.signIns, 1) << "nobody is asked again";

    // An empty id from SignIn stands for a player who backed out. The remembered way in must stay
    // Google, or the next automatic login would try the wrong one.
    accounts.next = "";
    EXPECT_EQ(LogIn(auth, AuthType::Apple), "-");
    EXPECT_EQ(AuthService::LastLoginAuthType(), AuthType::Google) << "the player thought better of it";
    // SignIn throws for "broken", and the login must turn that into a result without an id instead
    // of passing the exception on.
    accounts.next = "broken";
    EXPECT_EQ(LogIn(auth, AuthType::Google), "-");
    EXPECT_EQ(accounts.signOuts, 1) << "another account is signed out first";

    mScope.Run(auth.LogOut());
    // Max stands for no remembered way in.
    EXPECT_EQ(AuthService::LastLoginAuthType(), AuthType::Max);
    EXPECT_EQ(LogIn(auth, AuthType::Editor), "-");
}

// An Apple device whose player proves who they are, or refuses to.
struct TestAppleDevice : AppleSignInService {
    explicit TestAppleDevice(TestAccounts& accounts) : accounts(accounts) {}

    TestAccounts& accounts;
    bool isWilling = true;
    std::optional<std::string> fullName;
    std::string hashedNonce, displayName;
    Credential shown{};

    Task<std::optional<AppleId>> AskAppleId(std::string nonce) override {
        // Kept so that the test can compare what the device was shown with the raw nonce in the
        // credential.
        hashedNonce = nonce;
        co_return isWilling ? std::optional(AppleId{"apple-token", "code", fullName}) : std::nullopt;
    }
    Task<std::optional<std::string>> AskGoogleIdToken() override {
        co_return isWilling ? std::optional<std::string>("google-token") : std::nullopt;
    }
    Task<std::string> SignIn(Credential credential) override {
        // Keeps the credential for the test, then hands over to the shared accounts, whose signIns
        // counter therefore covers this device too.
        shown = credential;
        return accounts.SignIn(credential.account);
    }
    Task<> SetDisplayName(std::string name) override {
        displayName = name;
        co_return;
    }
};

TEST_F(SignInServiceTest, AppleDevicesSignInWithAProof) {
    TestAppleDevice device(accounts);
    AuthiOS apple(accounts, device);
    accounts.next = "b2";
    device.fullName = "Mina Kim";
    EXPECT_EQ(LogIn(apple, AuthType::Apple), "b2_Apple");
    auto first = device.shown;
    EXPECT_EQ(first.idToken + " " + first.accessToken, "apple-token code");
    // The pattern allows 64 different characters: ten digits, 25 capitals (W is left out), 26
    // small letters and three signs.
    EXPECT_THAT(first.rawNonce, testing::MatchesRegex("[0-9A-VX-Za-z._-]{32}"));
    // The device gets the hash and SignIn gets the raw nonce, which lets the receiver of both
    // check that they belong together.
    EXPECT_EQ(device.hashedNonce, ToHex(Sha256(first.rawNonce)));
    EXPECT_EQ(LogIn(apple, AuthType::Apple, true), "b2_Apple");
    EXPECT_EQ(accounts.signIns, 1) << "nobody is asked again";

    // Later sign-ins bring no name. The one set the first time must not be overwritten with an
    // empty one.
    device.fullName.reset();
    EXPECT_EQ(LogIn(apple, AuthType::Apple), "b2_Apple");
    EXPECT_NE(device.shown.rawNonce, first.rawNonce);
    EXPECT_EQ(device.displayName, "Mina Kim") << "Apple tells the name only once";

    accounts.next = "c3";
    EXPECT_EQ(LogIn(apple, AuthType::Google), "c3_Google");
    EXPECT_EQ(device.shown.idToken, "google-token");
    // Going from b2 to c3 signs nobody out here, unlike on AuthAos.
    EXPECT_EQ(accounts.signOuts, 0);

    // The accounts still hold c3 as their user. A refusal must not fall back on it, and must leave
    // Google as the remembered way in.
    device.isWilling = false;
    EXPECT_EQ(LogIn(apple, AuthType::Apple), "-") << "although somebody is still signed in";
    EXPECT_EQ(LogIn(apple, AuthType::Google), "-");
    EXPECT_EQ(AuthService::LastLoginAuthType(), AuthType::Google);
}

TEST_F(SignInServiceTest, ADeviceHasOneGuest) {
    AuthService desktop;
    mAnswer = "mBtn2";
    EXPECT_EQ(LogIn(desktop, AuthType::Guest), "-");
    EXPECT_EQ(AuthService::LastLoginAuthType(), AuthType::Max);
    mAnswer = "mBtn1";
    std::string id = LogIn(desktop, AuthType::Guest);
    EXPECT_THAT(id, testing::StartsWith("Guest_"));
    mScope.Run(desktop.LogOut());
    // The guest's id outlives the logout, and another service on the same device finds it too: it
    // belongs to the device, not to the AuthService object.
    EXPECT_EQ(LogIn(desktop, AuthType::Guest), id);
    EXPECT_EQ(LogIn(auth, AuthType::Guest, true), id);
    EXPECT_EQ(LogIn(desktop, AuthType::Google), "-");
}

// Draws circles; tells whether one of their points completed what it takes.
bool DrawLoops(DeveloperGesture& gesture, int loops, double now) {
    bool isComplete = false;
    // 40 points make a loop, and the end is included so that the last loop closes: two loops take
    // 81 points.
    for (int i = 0; i <= loops * 40; ++i) {
        float angle = float(i) / 40 * 6.2832f;
        // The |= calls Drag for every point and keeps a success that came before the last one.
        isComplete |= gesture.Drag({600 + 150 * std::cos(angle), 300 + 150 * std::sin(angle)}, {1280, 720}, now);
    }
    return isComplete;
}

TEST(DeveloperGestureTest, TakesSeveralLoopsOfOneLongPress) {
    DeveloperGesture gesture;
    // Pressed at 10, so drawing at 10.5 is half a second in and drawing at 13 is three seconds in.
    // The five early loops don't count towards the two that follow.
    gesture.Press(10);
    EXPECT_FALSE(DrawLoops(gesture, 5, 10.5)) << "held too short";
    EXPECT_FALSE(DrawLoops(gesture, 2, 13));
    gesture.Release();
    EXPECT_FALSE(DrawLoops(gesture, 5, 14)) << "nothing is held";
    gesture.Press(14);
    EXPECT_FALSE(DrawLoops(gesture, 2, 17)) << "each press starts over";
    // A zigzag is no loop, and spoils those before it.
    for (int i = 0; i < 30; ++i) gesture.Drag({600 + 40.f * float(i % 2), 300 + 5.f * float(i)}, {1280, 720}, 17);
    // Two loops before the zigzag and two after it would make four, but the count began again. The
    // three that follow bring the unbroken run to five, which is enough.
    EXPECT_FALSE(DrawLoops(gesture, 2, 17));
    EXPECT_TRUE(DrawLoops(gesture, 3, 17));
}

}  // namespace
