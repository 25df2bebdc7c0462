/*
 * Walks through the words once and hands each option its value. Options take effect as they are
 * read, so those before a faulty word have already been applied when it throws.
 */
#include "engine/device/CommandOptions.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

CommandOption CommandOption::Switch(std::string name, bool& flag) {
    // The flag is held by reference and must outlive the option.
    return {.name = std::move(name), .take = [&flag](const std::string&) { return flag = true; }, .hasValue = false};
}

void ReadOptions(std::span<const char* const> words, const std::vector<CommandOption>& options) {
    for (auto word = words.begin(); word != words.end(); ++word) {
        std::string name = *word;
        auto option = std::ranges::find(options, name, &CommandOption::name);
        if (option == options.end()) throw std::runtime_error(fmt::format("there is no option {}; see --help", name));
        // Steps onto the value, so the loop continues behind it; even a value that looks like an
        // option is taken.
        if (option->hasValue && ++word == words.end()) throw std::runtime_error(name + " needs a value");
        std::string value = option->hasValue ? *word : "";
        if (!option->take(value)) {
            throw std::runtime_error(fmt::format("{} {} can't be understood; see --help", name, value));
        }
    }
}
