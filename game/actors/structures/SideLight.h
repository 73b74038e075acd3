#pragma once

#include "engine/objects/SceneObject.h"

/// The light in a structure. Where players fight each other, it is another one for whom it belongs to a
/// rival.
class SideLight : public Component {
public:
    static void Describe(ClassOf<SideLight>& it) {
        it.Field("own", &SideLight::own);
        it.Field("rival", &SideLight::rival);
    }

    // Set by the template. One of them is on.
    Ref<SceneObject> own, rival;

private:
    void OnFrame() override;
};
