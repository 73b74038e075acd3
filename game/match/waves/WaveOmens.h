#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// On the hub: shows from where most of the next wave will come, from the end of the last until it begins.
///
/// A sign hangs over each place where enemies will come into view of what they attack. A level can have
/// better ones, such as the lit mouths of its tunnels.
class WaveOmens : public Component {
public:
    static void Describe(ClassOf<WaveOmens>& it);

    /// A template.
    Ref<SceneObject> sign;
    /// In place of the signs: one for each of the director's attack groups, or none. Hidden at other times.
    std::vector<Ref<SceneObject>> omens;

    /// None when a wave is on, and before most of those that come from all sides.
    const std::vector<Ref<SceneObject>>& Shown() const { return shown; }

private:
    void OnFrame() override;
    void Hide();
    void Show();

    /// Of the director's attack groups.
    std::vector<int> awaited;
    std::vector<Ref<SceneObject>> shown;
};
