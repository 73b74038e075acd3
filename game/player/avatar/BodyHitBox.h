#pragma once

#include "engine/objects/SceneObject.h"

/// Keeps the capsule on its object between a player's neck and the floor: who ducks or steps aside is missed.
class BodyHitBox : public Component {
public:
    static void Describe(ClassOf<BodyHitBox>& it) { it.Field("head", &BodyHitBox::head); }

    /// Beside this object, below the character.
    Ref<SceneObject> head;

private:
    void OnFrame() override;
};
