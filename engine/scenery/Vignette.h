#pragma once

#include "engine/scenery/BuiltMesh.h"

/// Darkens the rim of the view, or all of it. It belongs on an object at the eyes, and wears a material that
/// is black, seen through and on top of everything. Being a ball around the head, it is the same for both
/// eyes.
class Vignette : public Component {
public:
    static void Describe(ClassOf<Vignette>& it);

    /// While this is on, the rim closes in as fast as the watched object travels or turns.
    bool narrows = true;
    Ref<SceneObject> watched;
    /// From 0 to 1: how far it closes in at most, and how soft its edge is.
    float coverage = 0.75f, feather = 0.1f;
    /// At these it is as narrow as it gets: in metres and in degrees a second.
    float fullSpeed = 4, fullTurnSpeed = 90;
    /// From 0 to 1, over the whole view.
    float darkness = 0;

    /// How far it has closed in by now, from 0 to 1.
    float Strength() const { return strength; }

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;

    /// Since the last frame, as a share of the full speeds.
    float MeasureMotion();
    void Build(Mesh& mesh) const;

    Ref<BuiltMesh> ball;
    Vector3 lastPosition;
    Quaternion lastRotation;
    float strength = 0;
};
