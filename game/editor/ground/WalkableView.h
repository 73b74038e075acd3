#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class MapTable;
class WalkArea;

/// Shows on the table where units can walk, while the player's option for it is on. The ways are baked on the
/// land at its full size, with all that lies on it, which takes a few seconds after each change.
class WalkableView : public Component {
public:
    static void Describe(ClassOf<WalkableView>& it);

    // ---- Set by the template
    Ref<MapTable> table;
    /// Of the land around.
    Ref<WalkArea> area;

    /// Makes the ways anew, for `Paths` to find, whether they are shown or not.
    Routine Bake();

private:
    void OnFirstFrame() override;

    void Look();
    void Show(bool show);
    Routine Draw();

    bool isShown = false;
    int changesSeen = 0, changesDrawn = -1;
    RoutineHandle drawing;
};
