#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Lists what the match is lost with, by name and health. Of several that have one name, such as a side's
/// gates, it shows the weakest.
class GuardedRows : public Component {
public:
    static void Describe(ClassOf<GuardedRows>& it);

    /// Each has a "Name" and a "Bar"; hidden while there is less to guard.
    std::vector<Ref<SceneObject>> rows;

private:
    void OnLateFrame() override;
};
