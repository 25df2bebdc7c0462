// Logs the exception that is being handled, with the name of the hook, handler or task that it ended. `Cancelled` is no
// failure and isn't logged.
#pragma once

#include <string_view>

void LogFailure(std::string_view where);
