// The checks by which the content builder refuses faulty files.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tools/ContentTree.h"

// Looks at the whole content before anything is packed and adds a line for each fault, with its file and line.
using ContentCheck = std::function<void(const ContentTree&, std::vector<std::string>& errors)>;

// All checks, in the order in which they run.
const std::vector<ContentCheck>& ContentChecks();
