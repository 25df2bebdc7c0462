/*
 * Rethrows the exception being handled to sort it by type, so it must be called within a catch
 * block.
 */
#include "engine/time/Failure.h"

#include <exception>

#include "engine/device/Log.h"
#include "engine/time/Task.h"

void LogFailure(std::string_view where) {
    try {
        throw;
    } catch (const Cancelled&) {
    } catch (const std::exception& error) {
        Log::Error("{}: {}", where, error.what());
    } catch (...) {
        Log::Error("{}: failed", where);
    }
}
