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

    // A fault that comes with every frame would bury all others: it is told again only when its count has doubled.
    bool IsTold(std::string& fault) {
        if (mFaults.size() > 1000) mFaults.clear();
        uint32_t times = ++mFaults[fault];
        if ((times & (times - 1)) != 0) return false;
        if (times > 1) fault += fmt::format(" ({} times)", times);
        return true;
    }

private:
    std::unordered_map<std::string, uint32_t> mFaults;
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

// What comes from outside must neither begin a line of its own nor steer the terminal.
std::string OnOneLine(std::string_view text) {
    std::string line;
    for (unsigned char c : text) {
        if (c < ' ' || c == 0x7F) {
            line += fmt::format("\\x{:02x}", c);
        } else {
            line += char(c);
        }
    }
    return line;
}

}  // namespace

void Log::Write(LogLevel level, fmt::string_view text, fmt::format_args args) {
    auto line = OnOneLine(fmt::vformat(text, args));
    auto& output = TheOutput();
    std::lock_guard lock(output.mutex);
    if (!output.captures.empty()) {
        output.captures.back()->mLines.push_back({level, std::move(line)});
    } else if (level != LogLevel::Error || output.IsTold(line)) {
        output.terminal.log(TerminalLevel(level), spdlog::string_view_t(line));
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
