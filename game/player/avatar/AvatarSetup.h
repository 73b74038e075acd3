#pragma once

#include "game/player/avatar/AvatarModel.h"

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

private:
    void OnFirstFrame() override {
        if (model)
            model->AssignIKTargets(centerEyeProxy, leftHandProxy, rightHandProxy);
    }
};
