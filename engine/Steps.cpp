/*
 * Reads a player's steps from a file and plays them as a coroutine inside the running engine. The
 * constructor checks each line, so a misspelt verb shows before the run begins. Play hands one
 * step after another to Do, which waits, takes pictures or passes touches on to Touch. mDone is
 * the index of the step under way. It stays on a step that fails and moves past the end on
 * success, and Current and Error tell the outcome from it.
 */
#include "engine/Steps.h"

#include <fmt/ranges.h>

#include <fstream>
#include <sstream>

#include "engine/Engine.h"
#include "engine/device/Log.h"
#include "engine/reflect/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Hand.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/Transition.h"

namespace {

// Seconds that Touch waits for its element; the longer one is for until and follow without a
// number of their own.
constexpr double patience = 10;
constexpr double longPatience = 60;

// The names of what a player can touch or read now, texts with their words.
std::vector<std::string> OnScreen() {
    std::vector<std::string> seen;
    // The lambda gets itself as an argument so that it can call itself for the children. An
    // inactive object ends its branch, and so does an input field, which keeps the texts below it
    // out of the list too.
    auto look = [&](auto& self, const Object& object) -> void {
        if (!object.IsActive()) return;
        // What stands in a field may be the key to an account.
        if (object.Get<InputField>()) return seen.push_back(object.name);
        auto* text = object.Get<Text>();
        if (text && !text->text.empty()) {
            seen.push_back(fmt::format("{} '{}'", object.name, text->text));
        } else if (Hand::Find(object.name)) {
            seen.push_back(object.name);
        }
        for (auto& child : object.Children()) self(self, *child);
    };
    for (Canvas* canvas : Canvas::Shown()) look(look, canvas->Host());
    return seen;
}

}  // namespace

void SavePicture(const std::filesystem::path& file) {
    SavePicture(Engine::I().Picture(), file);
}

void SavePicture(const Pixels& picture, const std::filesystem::path& file) {
    auto png = EncodePng(picture);
    std::ofstream out(file, std::ios::binary);
    out.write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
    // A failed open or write leaves its mark on the stream, so this one check after the flush
    // covers them all.
    if (!out.flush()) throw std::runtime_error("can't write " + file.string());
}

Steps::Steps(const std::filesystem::path& file) : mFile(file) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error("can't read " + file.string());
    // Each verb with the fewest words it needs. Further words are accepted, such as the time limit
    // of until.
    static const std::vector<std::pair<std::string_view, size_t>> verbs = {
        {"tap", 1},  {"hold", 2},  {"drag", 3},   {"type", 2}, {"back", 0},
        {"wait", 1}, {"until", 1}, {"follow", 1}, {"shot", 1}, {"quit", 0}};
    std::string line;
    for (int number = 1; std::getline(in, line); ++number) {
        Step step{.line = number};
        std::istringstream words(line.substr(0, line.find('#')));
        if (!(words >> step.verb)) continue;
        for (std::string word; words >> word;) step.words.push_back(word);
        auto verb = std::find_if(verbs.begin(), verbs.end(), [&](auto& known) { return known.first == step.verb; });
        if (verb == verbs.end() || step.words.size() < verb->second) {
            throw std::runtime_error(fmt::format("{}:{}: '{}' is no step", file.string(), number, line));
        }
        if (step.words.size() > 1) {
            // The search for the name starts behind the verb, and that for the text behind the
            // name. In "type e hello" the name is found at 5 and not inside "type", so the text
            // starts at 7. It is cut from the whole line and keeps its inner blanks and any '#'.
            size_t nameEnd = line.find(step.words[0], line.find(step.verb) + step.verb.size()) + step.words[0].size();
            step.text = line.substr(line.find(step.words[1], nameEnd));
        }
        mSteps.push_back(std::move(step));
    }
    // A folder can be opened like a file, but not read.
    if (in.bad()) throw std::runtime_error("can't read " + file.string());
}

double Steps::Number(const Step& step, size_t word, double otherwise) {
    double number = otherwise;
    if (word < step.words.size()) ReadText(step.words[word], number);
    return number;
}

// "wait 5", "until MailPopup 30" and a tap give 3600 + 5 + 30 = 3635 seconds. The time a touch
// waits for its element isn't added; the spare hour has to cover it.
double Steps::TimeLimit() const {
    double seconds = 3600;
    for (auto& step : mSteps) {
        if (step.verb == "wait") seconds += Number(step, 0, 1);
        if (step.verb == "until" || step.verb == "follow" || step.verb == "hold")
            seconds += Number(step, 1, longPatience);
    }
    return seconds;
}

std::string Steps::Current() const {
    if (mDone == mSteps.size()) return "";
    auto& step = mSteps[mDone];
    return fmt::format("{}:{}: {} {}", mFile.string(), step.line, step.verb, fmt::join(step.words, " "));
}

// An unfinished list without a failure means that something other than Play ended the run.
std::string Steps::Error() const {
    if (mDone == mSteps.size()) return "";
    return Current() + ": " + (mFailure.empty() ? "the run ended before this step was done" : mFailure);
}

// A step fails by returning false or by throwing, and both end up in mFailure. The break skips the
// increment, so mDone still names the failed step. Steps behind a quit count as done.
Task<> Steps::Play() {
    for (; mDone < mSteps.size() && mSteps[mDone].verb != "quit"; ++mDone) {
        try {
            bool done = co_await Do(mSteps[mDone]);
            if (!done) mFailure = fmt::format("not possible; on the screen: {}", fmt::join(OnScreen(), ", "));
        } catch (const std::exception& error) {
            mFailure = error.what();
        }
        if (!mFailure.empty()) break;
        if (pause > 0) co_await RealDelay(pause * 1000);
    }
    if (mFailure.empty()) mDone = mSteps.size();
    Engine::I().Quit();
}

// Tries the names from left to right: "btn_ok|btn_no" is split at 6, and the rest goes through the
// same function.
static bool FindsOneOf(std::string_view names) {
    size_t bar = names.find('|');
    return Hand::Find(names.substr(0, bar)) || (bar != names.npos && FindsOneOf(names.substr(bar + 1)));
}

// Waits for screens that fade.
static Task<> Rest() {
    if (float left = Transition::TimeToRest(); left > 0) co_await RealDelay(left * 1000);
}

// The step is taken by value because a coroutine outlives the call that starts it; the copy stays
// in its frame across each wait.
Task<bool> Steps::Do(Step step) {
    if (step.verb == "back") {
        // A player sees first what is there, and then what the key has done.
        co_await RealDelay(400);
        Hand::Back();
        co_await RealDelay(100);
    } else if (step.verb == "wait") {
        // Game time, unlike the RealDelay of the other pauses.
        co_await Delay(Number(step, 0, 1) * 1000);
    } else if (step.verb == "shot") {
        co_await Rest();
        SavePicture(step.words[0]);
    } else if (step.verb == "until" || step.verb == "follow") {
        // The element is looked for before the limit is tested, so one that is already there costs
        // no frame. A gesture of the guide isn't cut short by the limit.
        double end = Clock::I().RealNow() + Number(step, 1, longPatience);
        while (!FindsOneOf(step.words[0])) {
            if (Clock::I().RealNow() > end) co_return false;
            if (step.verb == "follow") co_await Follow();
            co_await NextFrame();
        }
    } else {
        bool touched = co_await Touch(std::move(step));
        co_return touched;
    }
    co_return true;
}

// Makes at most one gesture a call, for the first kind of mark that is shown, in the order of the
// table. Without a mark it only waits.
Task<> Steps::Follow() {
    struct Gesture {
        const char* mark;
        float seconds;
        Vec2 by;
    };
    static constexpr Gesture gestures[] = {{"guide_tap", 0.05f}, {"guide_hold", 0.5f}, {"guide_drag", 0.6f, {120, 0}}};
    for (auto& gesture : gestures) {
        auto marks = Hand::Shown(gesture.mark);
        if (marks.empty()) continue;
        Vec2 pixel = marks[0]->GetAbove<Canvas>()->ToScreen(marks[0]->WorldPosition());
        co_await Hand::Touch(pixel, gesture.seconds, gesture.by);
        break;
    }
    // A player looks at what came of it.
    co_await RealDelay(300);
}

// Gets only tap, hold, drag and type, since Do deals with the other verbs and Play stops at quit.
// It gives false when the element doesn't turn up in time or when the hand can't do the gesture.
Task<bool> Steps::Touch(Step step) {
    const std::string& name = step.words[0];
    double end = Clock::I().RealNow() + patience;
    while (!Hand::Find(name)) {
        if (Clock::I().RealNow() > end) co_return false;
        co_await NextFrame();
    }
    // A player sees first what has opened there.
    co_await Rest();
    bool done = false;
    if (step.verb == "tap") done = co_await Hand::Tap(name);
    if (step.verb == "hold") done = co_await Hand::Hold(name, float(Number(step, 1, 1)));
    if (step.verb == "drag") done = co_await Hand::Drag(name, {float(Number(step, 1, 0)), float(Number(step, 2, 0))});
    if (step.verb == "type") done = co_await Hand::Type(name, step.text);
    // What follows from the touch shows in the next frame.
    co_await NextFrame();
    co_return done;
}
