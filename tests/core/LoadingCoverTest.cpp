// The back key and the keyboard while the game waits for something.
#include "engine/ui/Input.h"
#include "engine/ui/InputField.h"
#include "game/core/ui/LoadingUIChecker.h"
#include "tests/core/UiFixture.h"

namespace {

struct LoadingCoverTest : UiFixture {
    LoadingCoverTest() {
        // UiFixture brings `builtin`, and the form is entered there before a test calls Start.
        builtin["Form.xml"] = R"(<UIBase anchor="stretch">
            <InputField name="name" width="300" height="50"/>
          </UIBase>)";
    }
};

TEST_F(LoadingCoverTest, BeforeTheLobbyExistsTheBackKeyDoesNothing) {
    // The qualified name picks the base fixture's Start, so nothing that UiFixture does in its own
    // is run.
    AppFixture::Start();
    LogCapture log;
    Back();
    EXPECT_TRUE(log.Lines().empty());
}

TEST_F(LoadingCoverTest, ACoverTakesTheBackKeyAndGivesTheKeyboardBack) {
    Start();
    UIBase* form = Open("Form");
    ASSERT_TRUE(Tap("name"));
    Component* field = Input::I().Focus();
    ASSERT_TRUE(field);
    // Both events take a bool, so pointers to them can share one loop; each cover must leave the
    // focus as it found it.
    for (auto* cover : {&LoadingUIChecker::ActiveLoadingBlurUIEvent, &LoadingUIChecker::ActiveLoadingGlobalUIEvent}) {
        (*cover)(true);
        Steps(3);
        EXPECT_FALSE(Input::I().Focus());
        Back();
        (*cover)(false);
        Steps(3);
        EXPECT_EQ(Input::I().Focus(), field);
    }
    Back();
    EXPECT_TRUE(form->IsActive()) << "the field used the key";
    // This event takes a number: 1 puts the cover up and 0 takes it away, after which the same key
    // closes the form.
    LoadingUIChecker::ActiveLoadingCreateWorldUIEvent(1);
    Back();
    EXPECT_TRUE(form->IsActive());
    LoadingUIChecker::ActiveLoadingCreateWorldUIEvent(0);
    Back();
    EXPECT_FALSE(form->IsActive());
}

}  // namespace
