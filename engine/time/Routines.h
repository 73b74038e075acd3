#pragma once

#include <memory>
#include <vector>

#include "engine/time/Clock.h"
#include "engine/time/Routine.h"

/// All started routines of a game.
class Routines {
public:
    explicit Routines(const Clock& clock) : clock(clock) {}
    ~Routines();

    RoutineHandle Start(Component& owner, Routine routine);
    void StopAllOf(const Component& owner);
    static void Stop(RoutineRun& run);

    /// Goes on with those whose waits are over.
    void RunDue();
    void RunAtEndOfFrame();
    /// Ends those whose components are gone, while the memory of these is still there.
    void EndOrphans();

private:
    using Frame = Routine::Frame;

    void RunPass(bool atEndOfFrame);
    bool IsDue(RoutineRun& run) const;
    void GoOn(RoutineRun& run);
    void StartWait(RoutineRun& run);
    /// False when nothing is left of it.
    static bool CutDeadParts(RoutineRun& run);
    static void End(RoutineRun& run);

    const Clock& clock;
    std::vector<std::shared_ptr<RoutineRun>> runs;
    bool isAtEndOfFrame = false;
};
