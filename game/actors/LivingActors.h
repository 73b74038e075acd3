#pragma once

#include <vector>

#include "engine/PerGame.h"
#include "engine/classes/Ref.h"
#include "engine/maths/Vector.h"

class ZelvorActor;

/// Finds the actors that are alive and switched on, far more cheaply than a search through physics. They come
/// in the order of their views, which is the same for all players. The lists are copies: who goes through one
/// may kill and create.
///
///     for (const Ref<ZelvorActor>& actor : livingActors->Within(transform.Position(), range))
class LivingActors {
public:
    LivingActors();

    std::vector<Ref<ZelvorActor>> All() const;
    /// By the place of their objects.
    std::vector<Ref<ZelvorActor>> Within(Vector3 centre, float radius) const;
    /// The same without those of one team, which most of the time is everybody nearby, and without landmarks.
    std::vector<Ref<ZelvorActor>> OthersWithin(int team, Vector3 centre, float radius) const;

    /// Every actor does so at its creation.
    void Enter(ZelvorActor& actor);

private:
    template <class Test>
    std::vector<Ref<ZelvorActor>> Select(Test isWanted) const;
    void TellNewcomer(int player) const;

    /// The dead too, and some that are gone.
    std::vector<Ref<ZelvorActor>> actors;
};

inline PerGame<LivingActors> livingActors;
