#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

/// Added to a character, on every peer, for as long as it can't be seen. It removes itself.
class InvisibilityPowerUp : public Component {
public:
    static void Describe(ClassOf<InvisibilityPowerUp>& it);

    bool isInvisible = false;
    /// What the character's avatar gets back.
    std::string tag = "Player";

    /// It takes the place of one that is still running.
    void BecameInvisible();
    void BecameVisible();

private:
    void Show(bool isSeen);
};
