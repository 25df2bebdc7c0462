// Plays the steps of a player from a file, for tests and for looking at the game without a window. A line is a step:
//
//     tap btnGuest              touches an element by its name
//     hold btn_levelup 2        for so many seconds
//     drag List 0 -300          moves the finger by so many pixels, to the right and up
//     type idInputField anna    writes into a text field
//     back                      the back key
//     wait 5                    seconds of game time
//     until MailPopup 30        waits until an element can be seen, 60 seconds unless a number follows
//     until btn_ok|btn_no       until one of these can
//     follow main_quest_9 300   the same, and meanwhile does what the game's guide shows: it taps, holds or drags where
//                               an element called guide_tap, guide_hold or guide_drag stands
//     shot mail.png             writes the screen into a file, beside the current folder unless it has a path
//     quit                      ends the game
//
// An element that can't be touched yet is waited for, 10 seconds. What can't be done within its time ends the run with
// an error that names the step and what was on the screen. A game that ends before its steps do is an error too.
// Empty lines and those behind "#" are passed over.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/draw/Pixels.h"
#include "engine/time/Task.h"

class Steps {
public:
    // Throws when the file can't be read or holds a step that doesn't exist.
    explicit Steps(const std::filesystem::path& file);

    // Seconds between two steps. A player looks at what his touch has done.
    double pause = 0;
    // Plays them in the running engine and quits it.
    Task<> Play();

    // Seconds after which a run counts as stuck: all that its steps may wait, and an hour more.
    double TimeLimit() const;
    // The step that is under way, with its file and line.
    std::string Current() const;
    // Why the run ended early, be it by a step that failed or before the steps were through; empty when all were done.
    std::string Error() const;

private:
    struct Step {
        int line;
        std::string verb;
        std::vector<std::string> words;
        std::string text;  // everything after the first word
    };
    Task<bool> Do(Step step);
    Task<bool> Touch(Step step);
    static Task<> Follow();
    static double Number(const Step& step, size_t word, double otherwise);

    std::filesystem::path mFile;
    std::vector<Step> mSteps;
    size_t mDone = 0;
    std::string mFailure;  // why the next step failed
};

// Writes a PNG file, by default of what the screen shows.
void SavePicture(const std::filesystem::path& file);
void SavePicture(const Pixels& picture, const std::filesystem::path& file);
