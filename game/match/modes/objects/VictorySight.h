#pragma once

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

/// Something in a level that shows its players that they have won, before the end board covers it. Every peer
/// has its own; who joins after the end has missed it.
class VictorySight : public Component {
public:
    static void Describe(ClassOf<VictorySight>&) {}

    /// Seconds in which the end is still to be seen: of such a sight, of what the mode shows, or of the last
    /// nest.
    static float SecondsToSeeTheEnd();
    /// The level has one, which needs no words.
    static bool IsThere() { return bool(instance); }

private:
    static inline Instance<VictorySight> instance;

    void OnFirstFrame() override;

    virtual float SecondsToSee() const = 0;
    virtual Routine Show() = 0;
};
