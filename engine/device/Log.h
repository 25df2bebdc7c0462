// The one way to write to the engine's log. Lines go to the terminal with their time and severity; tests can capture
// them. May be called from any thread.
#pragma once

#include <fmt/core.h>

#include <string>
#include <vector>

enum class LogLevel { Info, Warning, Error };

class Log {
public:
    // What a developer wants to know about a healthy run.
    template <class... Args>
    static void Info(fmt::format_string<Args...> text, Args&&... args) {
        Write(LogLevel::Info, text, fmt::make_format_args(args...));
    }

    // Something went wrong that the run copes with.
    template <class... Args>
    static void Warning(fmt::format_string<Args...> text, Args&&... args) {
        Write(LogLevel::Warning, text, fmt::make_format_args(args...));
    }

    // Something is broken: a feature doesn't work or data is in danger.
    template <class... Args>
    static void Error(fmt::format_string<Args...> text, Args&&... args) {
        Write(LogLevel::Error, text, fmt::make_format_args(args...));
    }

private:
    static void Write(LogLevel level, fmt::string_view text, fmt::format_args args);
};

// Collects the lines logged during its lifetime, in place of the terminal. Captures nest: the innermost gets the line.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;

    struct Line {
        LogLevel level;
        std::string text;
    };
    std::vector<Line> Lines() const;

    // Whether a line of at least this severity contains the text.
    bool Has(LogLevel atLeast, std::string_view text) const;

private:
    friend class Log;
    std::vector<Line> mLines;
};
