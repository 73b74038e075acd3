#pragma once

#include "engine/objects/SceneObject.h"

class LoadoutAvatarController;

/// While a pointer is on its button, the mannequin turns that slot to the player.
class HoverUIDetector : public Component {
public:
    static void Describe(ClassOf<HoverUIDetector>& it);

    Ref<LoadoutAvatarController> avatar;
    int index = 0;

private:
    void OnCreated() override;
};
