// What the content builder knows about the meaning of files: which ones it refuses.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tools/ContentTree.h"

// Looks at the whole content before anything is packed and adds a line for each fault, with its file and line.
using ContentCheck = std::function<void(const ContentTree&, std::vector<std::string>& errors)>;

// All checks, in the order in which they run.
const std::vector<ContentCheck>& ContentChecks();
