#pragma once

#include <map>

#include "game/weapons/effects/Exposure.h"

class Icicle;
class ZelvorActor;
struct ParticleEntry;
struct ParticleTouch;

/// Makes the particles beside it a breath of ice: on the master they hurt what they touch, and freeze it into
/// an `Icicle`. The actor above it is credited.
class IceCollisionDetection : public Component {
public:
    static void Describe(ClassOf<IceCollisionDetection>& it);

    /// For each 1/90 s in the breath.
    int damage = 10;
    Ref<SceneObject> icicleTemplate;
    /// How many icicles one breath leaves on the ground at most.
    int maxBurn = 5;

    void BeginBurst();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void OnTouched(const ParticleTouch& touch);
    void OnEntered(const ParticleEntry& entry);
    void Chill(ZelvorActor& victim);
    Ref<Icicle> Grow(Vector3 place) const;
    Ref<ZelvorActor> Source() const;

    Exposure exposure;
    int instantiatedBurns = 0;
    /// When a player can be frozen again, by its view.
    std::map<int, double> nextFreeze;
};
