#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class MapTable;
class WalkArea;

/// Shows on the table where units can walk, as the land is at that moment. The ways are baked on the land at
/// its full size, with all that lies on it, and take a few seconds.
class WaysView : public Component {
public:
    static void Describe(ClassOf<WaysView>& it);

    // ---- Set by the template
    Ref<MapTable> table;
    /// Of the land around.
    Ref<WalkArea> area;

    void Show(bool show);
    bool IsShown() const { return isShown; }

private:
    Routine Draw();

    bool isShown = false;
    RoutineHandle drawing;
};
