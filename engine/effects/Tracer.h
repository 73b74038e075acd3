#pragma once

#include "engine/effects/EffectEnding.h"
#include "engine/objects/Event.h"

class WorldLine;

/// A shot that can be seen: takes its object forward, and draws a `WorldLine` out behind: its own, or
/// the first below that is on.
class Tracer : public Component {
public:
    static void Describe(ClassOf<Tracer>& it);

    float speed = 120;
    /// Of the line.
    float length = 4;
    /// How far it flies.
    float reach = 100;
    EffectEnding ending = EffectEnding::Destroy;

    /// Its tip is there; it ends when the tail has followed.
    Event<> Arrived;

    /// Sets direction and reach.
    void FlyTo(Vector3 point);

private:
    void OnEnabled() override;
    void OnLateFrame() override;

    float flown = 0;
    /// Where it set out, and its direction: reading them anew in each frame would cost more than all the
    /// rest.
    Vector3 start, ahead;
    Ref<WorldLine> line;
};
