#include "engine/objects/Contain.h"

#include "engine/log/Log.h"

void LogFailure(const Referable& thing, const char* call) {
    std::string reason = "something that is no std::exception was thrown";
    try {
        throw;
    } catch (const std::exception& error) {
        reason = error.what();
    } catch (...) {
    }
    LogError(thing.Path() + ", " + call + ": " + reason);
}
