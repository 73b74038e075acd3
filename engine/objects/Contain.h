#pragma once

#include "engine/classes/Ref.h"

/// Logs the error that is being caught, with the path of the thing whose call it ended.
void LogFailure(const Referable& thing, const char* call);

/// The same for code that belongs to no thing.
void LogFailure(const char* call);

/// Runs a piece of game code. An error in it ends that piece only: it is logged, and the frame goes on.
template <class Run>
void Contain(const Referable& thing, const char* call, Run&& run) {
    try {
        run();
    } catch (...) {
        LogFailure(thing, call);
    }
}

template <class Run>
void Contain(const char* call, Run&& run) {
    try {
        run();
    } catch (...) {
        LogFailure(call);
    }
}
