#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Camera.h"
#include "game/command_ui/pointer/EdgePush.h"

/// Holds the camera of the view from above, over the `MapTable`. The keys to walk and the mouse at an edge of
/// the window move it, and the wheel brings it nearer to where the mouse is. The player stays where it stands
/// meanwhile.
class TablePerch : public Component {
public:
    static void Describe(ClassOf<TablePerch>& it);

    /// Below the perch, set by the template.
    Ref<Camera> view;

private:
    void OnFrame() override;
    void OnDisabled() override;

    void Watch(bool on);
    void Zoom();
    /// Along the ground.
    Vector3 FromMiddleToMouse() const;
    void Travel();

    /// Over the table, along the ground, in metres from its middle.
    Vector3 place;
    float zoom = 1;
    /// The player looks through it.
    bool isOn = false;
    EdgePush edge;
};
