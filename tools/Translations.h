// The Korean texts that tc_localization translates.
#pragma once

#include <optional>
#include <set>

#include "tools/ContentTree.h"

class Translations {
public:
    explicit Translations(const ContentTree& tree);
    // What is wrong with a text that players read: nothing, or that it is Korean and has no translation.
    std::string FaultOf(const std::string& text) const;

private:
    // None when the content can't tell.
    std::optional<std::set<std::string>> mTexts;
};
