#pragma once

#include "engine/objects/Component.h"

class OcclusionManager;

/// Whoever steps through this door in the hangar travels to the training hall, whose own door leads back.
class LoadTutorialAdditive : public Component {
public:
    static void Describe(ClassOf<LoadTutorialAdditive>& it);

    /// Behind the door.
    Ref<OcclusionManager> trainingVolume;

private:
    void OnFrame() override;

    bool isLeaving = false;
};
