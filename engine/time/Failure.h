// Writes the exception being handled to the log, with the name of whose hook, handler or task it ended.
#pragma once

#include <string_view>

void LogFailure(std::string_view where);
