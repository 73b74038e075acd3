#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

/// Goes easy on a player who has not won this Conquer level yet: the hive builds no sentinels, and after two
/// defeats the match is on Easy.
class ConquerIntroController : public Component {
public:
    static void Describe(ClassOf<ConquerIntroController>& it);

    /// The scene of a built-in level, or its map name; may be empty.
    std::string levelName;

private:
    void OnFirstFrame() override;
    void SetConquerGameNotCompleted();
    void UpdateLoses();

    int losses = 0;
};
