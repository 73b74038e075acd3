#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Switches on the controls that suit the player's device, and all others off. F6 changes between a headset
/// and the flat screen. `PlayerGear` tells all that depend on it.
class EnableOnHMD : public Component {
public:
    static void Describe(ClassOf<EnableOnHMD>& it);

    // One object may serve several kinds of headset.
    std::vector<Ref<SceneObject>> steamVREnable;
    std::vector<Ref<SceneObject>> oculusEnable;
    Ref<SceneObject> pcEnable;
    Ref<SceneObject> picoEnable;

    void ActivateHeadsetPrefabs();

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    std::vector<Ref<SceneObject>> Choose() const;
};
