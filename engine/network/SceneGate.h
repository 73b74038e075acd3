#pragma once

#include <functional>
#include <string>

#include "engine/PerGame.h"

/// Holds a game back from the scene of its room until what that needs beyond the scene file is here, such as
/// a map that others have made. What happens in the room waits, too.
struct SceneGate {
    /// Asked when the room changes its scene, and then in each frame until it says yes. Empty lets all pass.
    std::function<bool(const std::string& scene)> isReady;

    /// For who has yet to be let in by the room's master, until `Open`.
    void Shut(int visit) { shutIn = visit; }
    void Open() { shutIn = 0; }
    bool IsShut(int visit) const { return visit != 0 && shutIn == visit; }

    bool IsWaiting(int visit) const { return visit != 0 && waitingIn == visit; }
    bool LetsPass(const std::string& scene, int visit) {
        const bool passes = !isReady || isReady(scene);
        waitingIn = passes ? 0 : visit;
        return passes;
    }

private:
    /// The visit to a room during which it waits.
    int waitingIn = 0;
    int shutIn = 0;
};

inline PerGame<SceneGate> sceneGate;
