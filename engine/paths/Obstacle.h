#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "engine/paths/TileBake.h"

/// Keeps agents out of an upright box while it is on: a closed gate, a building on ground that was free
/// before. The ground around it follows within a few frames, and once it rests when it was moved.
class Obstacle : public Component {
public:
    static void Describe(ClassOf<Obstacle>& it);

    Vector3 centre;
    Vector3 size = Vector3::One;
    /// Only agents of this kind keep out, others find their way through; empty for all.
    std::string kind;

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

    void Rest();
    Blocker Find() const;

    /// Where it was in the last frame, and where it blocks the ground.
    Blocker seen, known;
};
