#pragma once

#include <sched.h>

/// While it lives, whoever would begin threads finds one core only: a match fills its own, and its helpers
/// would wait for those of the others.
class OneCore {
public:
    OneCore() {
        sched_getaffinity(0, sizeof all, &all);
        cpu_set_t one;
        CPU_ZERO(&one);
        CPU_SET(sched_getcpu(), &one);
        sched_setaffinity(0, sizeof one, &one);
    }
    ~OneCore() { sched_setaffinity(0, sizeof all, &all); }
    OneCore(const OneCore&) = delete;

private:
    cpu_set_t all;
};
