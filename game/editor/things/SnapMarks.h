#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Shows where the piece that this player carries can join others: a ring at each point that comes near one
/// of its own. One hears when it joins.
class SnapMarks : public Component {
public:
    static void Describe(ClassOf<SnapMarks>& it);

    /// A template, set by the scene.
    Ref<SceneObject> mark;

private:
    void OnLateFrame() override;

    std::vector<Ref<SceneObject>> marks;
    bool isJoined = false;
};
