#include "engine/device/Log.h"

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <mutex>

namespace {

// Never destroyed: other threads and late destructors may still write while the program ends.
struct Output {
    std::mutex mutex;
    std::vector<LogCapture*> captures;
    spdlog::logger terminal{"", std::make_shared<spdlog::sinks::stderr_color_sink_mt>()};

    Output() { terminal.set_pattern("%H:%M:%S.%e %^%l%$ %v"); }
};

Output& TheOutput() {
    static auto* output = new Output;
    return *output;
}

spdlog::level::level_enum TerminalLevel(LogLevel level) {
    switch (level) {
        case LogLevel::Info:
            return spdlog::level::info;
        case LogLevel::Warning:
            return spdlog::level::warn;
        case LogLevel::Error:
            return spdlog::level::err;
    }
    return spdlog::level::err;
}

}  // namespace

void Log::Write(LogLevel level, fmt::string_view text, fmt::format_args args) {
    auto line = fmt::vformat(text, args);
    auto& output = TheOutput();
    std::lock_guard lock(output.mutex);
    if (output.captures.empty()) {
        output.terminal.log(TerminalLevel(level), spdlog::string_view_t(line));
    } else {
        output.captures.back()->mLines.push_back({level, std::move(line)});
    }
}

LogCapture::LogCapture() {
    std::lock_guard lock(TheOutput().mutex);
    TheOutput().captures.push_back(this);
}

LogCapture::~LogCapture() {
    std::lock_guard lock(TheOutput().mutex);
    std::erase(TheOutput().captures, this);
}

std::vector<LogCapture::Line> LogCapture::Lines() const {
    std::lock_guard lock(TheOutput().mutex);
    return mLines;
}

bool LogCapture::Has(LogLevel atLeast, std::string_view text) const {
    auto lines = Lines();
    return std::any_of(lines.begin(), lines.end(), [&](const Line& line) {
        return line.level >= atLeast && line.text.find(text) != std::string::npos;
    });
}
