#pragma once

#include "engine/objects/SceneObject.h"

/// Slides aside while the `EditorDoorController` above it is open. Its `Obstacle`, if it has one, blocks the
/// way only while it is shut.
class DoorLeaf : public Component {
public:
    static void Describe(ClassOf<DoorLeaf>& it);

    /// To where it is open, as its parent sees it.
    Vector3 way = Vector3::Up;
    float seconds = 0.8f;

private:
    void OnCreated() override { shut = transform.LocalPosition(); }
    void OnFrame() override;

    Vector3 shut;
    float openness = 0;
};
