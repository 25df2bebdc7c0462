// Reads the options of a program's command line by a table of those that it has.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

struct CommandOption {
    std::string name;
    // Receives the option's value and returns false if it is invalid. A switch receives an empty value.
    std::function<bool(const std::string& value)> take;
    bool hasValue = true;

    // An option whose value is kept as it is, in a text or a path.
    template <class Text>
    static CommandOption Into(std::string name, Text& text) {
        return {std::move(name), [&text](const std::string& value) {
                    text = value;
                    return true;
                }};
    }
    // An option without a value, which sets a flag.
    static CommandOption Switch(std::string name, bool& flag);
};

// Throws on an unknown option, or on a missing or invalid value.
void ReadOptions(std::span<const char* const> words, const std::vector<CommandOption>& options);
