// Reads the options of a program's command line by a table of those that it has.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

struct CommandOption {
    std::string name;
    // Takes the word behind the name; false when that makes no sense. A switch gets an empty one.
    std::function<bool(const std::string& value)> take;
    bool hasValue = true;

    // An option whose value is kept as it is, in a text or a path.
    template <class Text>
    static CommandOption Into(std::string name, Text& text) {
        return {std::move(name), [&text](const std::string& value) { return text = value, true; }};
    }
    // An option without a value, which sets a flag.
    static CommandOption Switch(std::string name, bool& flag);
};

// Throws what is wrong: an option that doesn't exist, or a value that is missing or makes no sense.
void ReadOptions(std::span<const char* const> words, const std::vector<CommandOption>& options);
