#pragma once

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"
#include "game/gallery/Crate.h"

/// Carries one crate after another to a store.
class Porter : public Component {
public:
    static void Describe(ClassOf<Porter>& it);

    Ref<SceneObject> store;
    float speed = 2.5f;
    /// Degrees a second.
    float turningSpeed = 240;
    Event<> Delivered;

private:
    void OnFirstFrame() override;
    Routine Work();
    Routine WalkTo(Vector3 goal);
    Ref<Crate> NearestFreeCrate() const;
};
