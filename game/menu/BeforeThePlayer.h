#pragma once

#include "engine/objects/SceneObject.h"

class ZelvorPlayerController;

/// For panels that are needed on arrival. The scene puts them before one player; each of a room's players
/// arrives at a place of its own, and finds them there in the same way, since every peer has its own panels.
class BeforeThePlayer : public Component {
public:
    static void Describe(ClassOf<BeforeThePlayer>& it);

    Ref<ZelvorPlayerController> player;
    /// It stands before the origin instead, wherever the scene has its player.
    bool isBeforeOrigin = false;

private:
    void OnCreated() override;
};
