#pragma once

#include "engine/objects/SceneObject.h"

/// Hands out the objects of a pool at its place, one after the other, for ever: the oldest comes back.
class Dispenser : public Component {
public:
    static void Describe(ClassOf<Dispenser>& it);

    /// Of a `PoolManager`.
    std::string pool;
    float seconds = 2;

private:
    void OnFirstFrame() override { Repeat(seconds, seconds, &Dispenser::Give); }
    void Give();
};
