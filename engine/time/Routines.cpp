#include "engine/time/Routines.h"

#include "engine/log/Log.h"
#include "engine/objects/Contain.h"
#include "engine/objects/SceneObject.h"

/// A started routine, with those it waits for inside it.
struct RoutineRun {
    /// Its memory outlives this, see `EndOrphans`.
    Component& owner;
    /// The innermost one; none when all has ended.
    std::coroutine_handle<Routine::promise_type> inner;
    /// It goes on not before this frame and this time.
    int frame = 0;
    double time = 0;
    bool isRunning = false;
    bool isStopped = false;
};

Routine::~Routine() {
    if (frame)
        frame.destroy();
}

bool RoutineHandle::IsDone() const {
    const auto known = run.lock();
    return !known || !known->inner || known->isStopped;
}

void RoutineHandle::Stop() {
    if (const auto known = run.lock())
        Routines::Stop(*known);
}

Routines::~Routines() {
    for (const auto& run : runs)
        End(*run);
}

RoutineHandle Routines::Start(Component& owner, Routine routine) {
    RoutineHandle handle;
    if (!owner.Exists() || !owner.object.GetScene() || !owner.object.IsActive()) {
        LogWarning(owner.Path() + ": a routine can't start here, since the object is not active");
        return handle;
    }
    const auto run = std::make_shared<RoutineRun>(RoutineRun{owner, std::exchange(routine.frame, nullptr)});
    ++owner.routines;
    handle.run = run;
    runs.push_back(run);
    GoOn(*run);
    return handle;
}

void Routines::StopAllOf(const Component& owner) {
    if (owner.routines == 0)
        return;
    for (std::size_t i = 0; i < runs.size(); ++i)
        if (&runs[i]->owner == &owner)
            Stop(*runs[i]);
}

void Routines::Stop(RoutineRun& run) {
    run.isStopped = true;
    if (!run.isRunning)
        End(run);
}

void Routines::RunDue() { RunPass(false); }

void Routines::RunAtEndOfFrame() { RunPass(true); }

void Routines::RunPass(bool atEndOfFrame) {
    isAtEndOfFrame = atEndOfFrame;
    // Those that start meanwhile have run their first part already.
    const std::size_t count = runs.size();
    for (std::size_t i = 0; i < count; ++i) {
        RoutineRun& run = *runs[i];
        if (!run.inner || clock.Frame() < run.frame)
            continue;
        const bool waitsForEnd = run.inner.promise().wait.kind == RoutineWait::Kind::EndOfFrame;
        if (waitsForEnd == atEndOfFrame && CutDeadParts(run) && IsDue(run))
            GoOn(run);
    }
    isAtEndOfFrame = false;
    std::erase_if(runs, [](const auto& run) { return !run->inner; });
}

void Routines::EndOrphans() {
    for (std::size_t i = 0; i < runs.size(); ++i)
        if (runs[i]->inner)
            CutDeadParts(*runs[i]);
}

bool Routines::CutDeadParts(RoutineRun& run) {
    if (!run.owner.Exists()) {
        End(run);
        return false;
    }
    // Whoever waits for a routine whose component is gone goes on as if it had ended.
    Frame dead;
    for (Frame frame = run.inner; frame; frame = frame.promise().outer)
        if (frame.promise().hasDefiner && !frame.promise().definer)
            dead = frame;
    if (!dead)
        return true;
    const Frame left = std::exchange(dead.promise().outer, nullptr);
    // What the dead parts hold may stop this whole run when it is released.
    ++run.owner.routines;
    run.isRunning = true;
    End(run);
    run.isRunning = false;
    run.inner = left;
    if (!left) {
        --run.owner.routines;
        return false;
    }
    if (run.isStopped || !run.owner.Exists()) {
        End(run);
        return false;
    }
    left.promise().wait = {};
    return true;
}

bool Routines::IsDue(RoutineRun& run) const {
    const RoutineWait& wait = run.inner.promise().wait;
    if (wait.kind == RoutineWait::Kind::Time)
        return clock.scale != 0 && clock.HasReached(run.time);
    if (wait.kind == RoutineWait::Kind::RealTime)
        return clock.HasReachedReal(run.time);
    if (wait.kind != RoutineWait::Kind::Condition)
        return true;

    bool isDue = false, hasAnswered = false;
    run.isRunning = true;
    Contain(run.owner, "the condition that a routine waits for", [&] {
        isDue = wait.condition();
        hasAnswered = true;
    });
    run.isRunning = false;
    if (run.isStopped || !hasAnswered)
        End(run);
    return isDue && run.inner;
}

void Routines::GoOn(RoutineRun& run) {
    run.isRunning = true;
    bool hasJustBegun = false;
    while (true) {
        run.inner.resume();
        const Frame present = run.inner;
        if (const Frame nested = std::exchange(present.promise().nested, nullptr)) {
            nested.promise().outer = present;
            run.inner = nested;
            hasJustBegun = true;
            continue;
        }
        if (!present.done())
            break;
        const std::exception_ptr error = present.promise().error;
        run.inner = present.promise().outer;
        present.destroy();
        if (!run.inner) {
            --run.owner.routines;
            if (error)
                Contain(run.owner, "a routine", [&] { std::rethrow_exception(error); });
            break;
        }
        run.inner.promise().nestedError = error;
        // One that took no time must not let its caller loop for ever within one frame.
        if (hasJustBegun) {
            run.inner.promise().wait = {};
            break;
        }
    }
    run.isRunning = false;
    if (run.isStopped)
        End(run);
    else if (run.inner)
        StartWait(run);
}

void Routines::StartWait(RoutineRun& run) {
    const RoutineWait& wait = run.inner.promise().wait;
    const bool endsThisFrame = wait.kind == RoutineWait::Kind::EndOfFrame && !isAtEndOfFrame;
    run.frame = clock.Frame() + (endsThisFrame ? 0 : 1);
    run.time = (wait.kind == RoutineWait::Kind::RealTime ? clock.RealNow() : clock.Now()) + wait.seconds;
}

void Routines::End(RoutineRun& run) {
    Frame frame = std::exchange(run.inner, nullptr);
    if (frame)
        --run.owner.routines;
    while (frame) {
        const Frame outer = frame.promise().outer;
        frame.destroy();
        frame = outer;
    }
}
