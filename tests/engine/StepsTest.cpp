// The command line and the steps of a played run.
#include "engine/Steps.h"

#include <gmock/gmock.h>

#include "engine/device/CommandOptions.h"
#include "tests/core/UiFixture.h"

using testing::HasSubstr;

namespace {

struct StepsTest : UiFixture {
    StepsTest() {
        // The form holds one text that an error message may show and one inside an input field
        // that it may not.
        builtin["Form.xml"] = R"(<UIBase><InputField name="id" text="Guest_secret"/><Text text="hello"/></UIBase>)";
        Start();
    }
    // What went wrong in a run that lasts so many seconds at most.
    std::string Error(const char* text, double seconds) {
        TempFolder::Write(mRoot / "steps.txt", text);
        ::Steps steps(mRoot / "steps.txt");
        // Declared after the steps, so it is destroyed first and ends the playing task while the
        // steps it works on still exist.
        Scope player;
        player.Run(steps.Play());
        mEngine->RunStepped(seconds);
        return steps.Error();
    }
};

}  // namespace

TEST_F(StepsTest, ARunThatEndsBeforeItsStepsFails) {
    EXPECT_THAT(Error("wait 1\nwait 5\n", 2), HasSubstr("steps.txt:2: wait 5: the run ended"));
    // Quitting on purpose is no failure, even with a step left over.
    EXPECT_EQ(Error("wait 1\nquit\nwait 5\n", 2), "");
    EXPECT_THROW(::Steps(mRoot.Path()), std::runtime_error) << "a folder holds no steps";
}

TEST_F(StepsTest, AFailedStepTellsWhatIsOnTheScreenButNotWhatStandsInFields) {
    ASSERT_TRUE(Open("Form"));
    EXPECT_THAT(Error("until Nothing 1\n", 5), AllOf(HasSubstr("hello"), Not(HasSubstr("Guest_secret"))));
}

TEST(CommandOptionsTest, NamesWhatIsWrong) {
    // In the last case --file takes the next argument as its value, although it looks like an
    // option. So --fast isn't reported, and the first complaint is about --size.
    const std::pair<std::vector<const char*>, const char*> cases[] = {
        {{"--fast"}, "there is no option --fast"},
        {{"--quiet", "--file"}, "--file needs a value"},
        {{"--file", "--fast", "--size", "x"}, "--size x can't be understood"},
    };
    bool isQuiet = false;
    std::string file;
    const std::vector<CommandOption> options{CommandOption::Switch("--quiet", isQuiet),
                                             CommandOption::Into("--file", file),
                                             {"--size", [](auto& size) { return size != "x"; }}};
    for (auto& one : cases) {
        // The matcher needs something it can call itself to catch the exception, hence the lambda.
        EXPECT_THAT([&] { ReadOptions(one.first, options); },
                    testing::ThrowsMessage<std::runtime_error>(HasSubstr(one.second)));
    }
}
