#pragma once

#include "game/actors/ZelvorActor.h"

/// Tells the actor on its object what kind of unit it is, and what it likes to attack.
class AIInitializer : public Component {
public:
    static void Describe(ClassOf<AIInitializer>& it);

    ZelvorActor::ActorNameId nameId = ZelvorActor::ActorNameId::NA;
    /// Copied at creation. Later changes go to the actor's own `targetValues`.
    ZelvorActor::TargetValuesDictionary targetValues;

    /// Happens once: at its creation, or before if the actor asks.
    void Apply();

private:
    void OnCreated() override { Apply(); }

    bool isApplied = false;
};
