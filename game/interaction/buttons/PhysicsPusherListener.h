#pragma once

#include "game/interaction/buttons/PushableControl.h"

/// Tells content when a `PushableControl` has been pushed all the way in, for as long as this is on.
class PhysicsPusherListener : public Component {
public:
    static void Describe(ClassOf<PhysicsPusherListener>& it) {
        it.Field("controllable", &PhysicsPusherListener::controllable);
        it.Event("MaxLimitReachedEvent", &PhysicsPusherListener::MaxLimitReachedEvent);
    }

    Ref<PushableControl> controllable;
    Event<> MaxLimitReachedEvent;

private:
    void OnEnabled() override {
        controllable->MaxLimitReached.Add(*this, &PhysicsPusherListener::MaxLimitReached);
    }
    void OnDisabled() override {
        if (controllable)
            controllable->MaxLimitReached.Remove(*this, &PhysicsPusherListener::MaxLimitReached);
    }

    void MaxLimitReached() { MaxLimitReachedEvent.Raise(); }
};
