#pragma once

#include "engine/objects/SceneObject.h"

/// What is left of a destroyed thing: it smoulders for a while, burns away, and is gone.
class Remains : public Component {
public:
    static void Describe(ClassOf<Remains>& it) { it.Field("seconds", &Remains::seconds); }

    /// Until it begins to go; with 0 it stays.
    float seconds = 8;

    /// On this peer: all that lie where something is being built go at once.
    static void ClearAway(Vector3 site);

private:
    void OnFirstFrame() override;
    void BurnAway();

    float burnSeconds = 1.5f;
    bool isGoing = false;
};
