/*
 * Stamps log entries with the engine clock's date, converted to local time and written down to the
 * second.
 */
#include "game/userdata/models/ActionLogs.h"

#include "engine/time/Clock.h"
#include "game/core/util/DateTime.h"
#include "game/core/util/TextPattern.h"

std::string ILog::Now() {
    return TextPattern::Format("{0:yyyy/MM/dd HH:mm:ss}", DateTime::Local(Clock::I().Date()));
}
