#pragma once

#include "engine/objects/SceneObject.h"

class Animator;

/// Plays a bot's character, as a rig does a player's.
class BotController : public Component {
public:
    static void Describe(ClassOf<BotController>& it);

    /// Set by the template: the child that walks.
    Ref<SceneObject> body;
    /// Set by whoever loads its avatar; none for one without animations.
    Ref<Animator> keltarAnimator;

    /// Puts it there, or onto the nearest ground that it can walk on.
    void MoveBotToPosition(Vector3 position) const;
};
