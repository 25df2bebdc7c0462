/*
 * Formats the wall clock's time as the date text of log records.
 */
#include "game/records/ActionLogs.h"

#include "engine/time/Clock.h"
#include "game/util/DateTime.h"
#include "game/util/TextPattern.h"

std::string ILog::Now() {
    return TextPattern::Format("{0:yyyy/MM/dd HH:mm:ss}", DateTime::Local(Clock::I().Date()));
}
