#pragma once

#include "engine/objects/Component.h"

class OcclusionManager;

/// Whoever steps through this door in the hangar travels to the training hall, whose own door leads back. A
/// button beside it leads straight to the range.
class LoadTutorialAdditive : public Component {
public:
    static void Describe(ClassOf<LoadTutorialAdditive>& it);

    /// Behind the door.
    Ref<OcclusionManager> trainingVolume;

    /// There for whom the range is open; may be none.
    Ref<SceneObject> rangeButton;

    void OpenRange();

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void Leave();

    bool isLeaving = false;
};
