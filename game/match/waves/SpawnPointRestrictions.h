#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

/// Says which kinds of enemies may appear at a point, and whether any may now.
class SpawnPointRestrictions : public Component {
public:
    static void Describe(ClassOf<SpawnPointRestrictions>& it);

    /// Names of templates.
    std::vector<std::string> AllowedEnemies;
    /// Every kind may.
    bool allValid = false;
    /// It isn't resting.
    bool valid = true;

    /// Allows the kinds that a tag such as "NoFlying" stands for; an unknown one allows none.
    void BuildEnemyList(const std::string& tag);
    bool IsEnemyAllowed(const std::string& kind) const;
    void TempDisable(float seconds);
    void Enable() { valid = true; }
};
