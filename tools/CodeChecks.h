// Looks for what only the code asks for: the templates that it names by their paths, those of its screens, and the
// translations of its texts.
#pragma once

#include "tools/ContentTree.h"

// Adds an error for each one that the content lacks, with the line in a source file below `code`. Without such a folder,
// as in a copy of the content alone, it does nothing.
void CheckCode(const std::filesystem::path& code, const ContentTree& tree, std::vector<std::string>& errors);
