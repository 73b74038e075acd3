/*
 * Turns the exception being caught into one line of the log.
 */
#include "engine/objects/Contain.h"

#include "engine/log/Log.h"

void LogFailure(const Referable& thing, const char* call) { LogFailure((thing.Path() + ", " + call).c_str()); }

void LogFailure(const char* call) {
    std::string reason = "something that is no std::exception was thrown";
    try {
        // Throws the current exception again to learn its type, so this must run inside a catch
        // block.
        throw;
    } catch (const std::exception& error) {
        reason = error.what();
    } catch (...) {
    }
    LogError(std::string(call) + ": " + reason);
}
