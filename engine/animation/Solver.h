#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/objects/Event.h"

/// Bends bones of the `Skeleton` on its object, or of the nearest one above, after they were animated: the
/// base of `LookAt` and the rest. It works in each frame while it is on; one that is off can still be stepped
/// by hand.
class Solver : public Component {
public:
    static void Describe(ClassOf<Solver>& it);

    /// From 0, as animated, to 1.
    float weight = 1;
    /// After every step, for what must come last, such as the turn of a hand.
    Event<> Solved;

    void Step();

protected:
    void OnCreated() override;

    /// As if the weight were 1.
    virtual void Solve() = 0;
    Skeleton& Bones() const { return *skeleton; }

private:
    Ref<Skeleton> skeleton;
};
