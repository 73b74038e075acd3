#pragma once

#include "engine/objects/SceneObject.h"

class TeleportSnapPoint;
class ZelvorActor;

/// Gives a structure the name, team and neutrality that a map has placed it with.
class ActorRuntimeInitializer : public Component {
public:
    static void Describe(ClassOf<ActorRuntimeInitializer>& it);

    // Each may be none.
    Ref<ZelvorActor> actor;
    Ref<TeleportSnapPoint> teleport;

private:
    void OnNetworkCreated(const ValueList& data) override;
    void OnFirstFrame() override;
};
