#pragma once

#include "engine/maths/Vector.h"
#include "engine/objects/Component.h"

/// The way a player looked as he last walked. In peace, units keep out of that view: one who only turns where
/// he stands, such as to select them, makes nobody walk.
class WalkingView : public Component {
public:
    static void Describe(ClassOf<WalkingView>&) {}

    /// Level.
    Vector3 ahead = Vector3::Forward;

private:
    void OnFrame() override;

    static constexpr float SecondsToStop = 1;
    Vector3 lastStep;
    float untilHeStands = SecondsToStop;
};
