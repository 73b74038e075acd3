#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

/// Takes the marked elements of a panel out of those they lie in and puts them side by side, in the order of
/// their names. They stay where they are to be seen. Kept for panels of hundreds of elements.
class UIOptimizer : public Component {
public:
    static void Describe(ClassOf<UIOptimizer>& it);

    std::string tagToFind = "Test";
    /// Where they go; below this object when there is none.
    Ref<SceneObject> newParentTransform;
    /// Until the panel has its shape.
    int waitSeconds = 0;

private:
    void OnFirstFrame() override;
    Routine Optimize();
    void FindUIObjects(const SceneObject& parent);

    std::vector<Ref<SceneObject>> uiElements;
};
