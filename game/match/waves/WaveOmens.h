#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// On the hub of a level whose lanes open all around: shows which one brings most of the next wave, from the
/// end of the last until it comes.
class WaveOmens : public Component {
public:
    static void Describe(ClassOf<WaveOmens>& it);

    /// Set by the scene: one for each of the director's attack groups, or none. Hidden at other times.
    std::vector<Ref<SceneObject>> omens;

    /// None when a wave is on, and before one that comes from all sides.
    Ref<SceneObject> Shown() const;

private:
    void OnFrame() override;
};
