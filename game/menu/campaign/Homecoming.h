#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Lets the hangar show who has won the whole campaign.
class Homecoming : public Component {
public:
    static void Describe(ClassOf<Homecoming>& it);

    /// Who has won it sees these, all others see those.
    std::vector<Ref<SceneObject>> winners, others;

private:
    void OnFirstFrame() override;
};
