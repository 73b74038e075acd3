#pragma once

#include "engine/objects/SceneObject.h"

class TalvecAISystem;
class ZelvorActor;

/// Added to an actor for as long as it is frozen or stunned. Each peer holds still what it moves: its own
/// player, and its copies of units.
class IceParalyzer : public Component {
public:
    static void Describe(ClassOf<IceParalyzer>&) {}

    /// On this peer. One that is frozen already stays so until the later of the two ends.
    static void Freeze(ZelvorActor& actor, float seconds);
    /// Also breaks its icicle, and removes this.
    void UnFreeze();
    /// It ends with the next frame.
    void Shorten() { freezeTime = 0; }

private:
    void OnFrame() override;

    void Hold(bool isHeld);

    Ref<ZelvorActor> thisActor;
    float freezeTime = 0;
};
