#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

/// Puts more than one gift into the crate beside it, so that the player sees one of each kind.
class ParachuteTutorialController : public Component {
public:
    static void Describe(ClassOf<ParachuteTutorialController>& it);

    /// In the words of `Loot::FromText`. They lie beside what the crate itself leaves.
    std::vector<std::string> rewards;

private:
    void OnFirstFrame() override;
    void SpawnReward();
};
