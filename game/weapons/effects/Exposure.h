#pragma once

#include <functional>
#include <vector>

#include "engine/objects/SceneObject.h"

class Particles;
class ZelvorActor;

/// How long actors have stood in a stream of fire or ice. Particles arrive by chance and frames at any rate,
/// so damage goes by this time instead: in ticks of 1/90 s, handed out a few times a second.
class Exposure {
public:
    static constexpr float TicksASecond = 90;

    /// A particle has reached it.
    void Touch(ZelvorActor& victim);
    /// Lets time pass, and calls `hurt` for the living whose ticks are due.
    void Pass(float seconds, const std::function<void(ZelvorActor& victim, int ticks)>& hurt);

    /// Players' bodies are triggers, which particles notice only when they are told of them.
    static void WatchPlayers(Particles& stream);
    /// For the particles beside this component: now, and whenever players have come to the match or left it.
    static void KeepWatchingPlayers(Component& listener);

private:
    struct Victim {
        Ref<ZelvorActor> actor;
        float secondsLeft = 0;
        float ticks = 0;
    };
    std::vector<Victim> victims;
};
