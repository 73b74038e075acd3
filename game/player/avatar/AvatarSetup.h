#pragma once

#include "game/player/avatar/AvatarModel.h"

class AvatarSkinController;

/// Lets an avatar that belongs to no player follow three objects of the scene: a figure on show.
class AvatarSetup : public Component {
public:
    static void Describe(ClassOf<AvatarSetup>& it) {
        it.Field("model", &AvatarSetup::model);
        it.Field("centerEyeProxy", &AvatarSetup::centerEyeProxy);
        it.Field("leftHandProxy", &AvatarSetup::leftHandProxy);
        it.Field("rightHandProxy", &AvatarSetup::rightHandProxy);
    }

    Ref<AvatarModel> model;
    Ref<SceneObject> centerEyeProxy, leftHandProxy, rightHandProxy;

    /// The body, head and skin that this player has chosen, instead of what it wore.
    Ref<AvatarSkinController> WearTheChosen();

private:
    void OnFirstFrame() override {
        if (model)
            model->AssignIKTargets(centerEyeProxy, leftHandProxy, rightHandProxy);
    }
};
