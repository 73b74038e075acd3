#pragma once

#include <vector>

#include "engine/effects/Between.h"
#include "engine/objects/SceneObject.h"

class Raider;

/// Keeps so many raiders of one kind on the way from its place to a line; for each that is gone comes
/// another.
class Horde : public Component {
public:
    static void Describe(ClassOf<Horde>& it);

    /// A template.
    Ref<SceneObject> kind;
    int count = 5;
    Between scale{1};
    /// The middle of the line, and how far it and the start reach to each side.
    Vector3 goal;
    float goalWidth = 10;
    float width = 40;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    /// Each has a lane of its own, so that they spread over the field. It starts with a share of it done.
    Ref<Raider> Send(std::size_t lane, float done);

    std::vector<Ref<Raider>> lanes;
};
