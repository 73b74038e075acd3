/*
 * Turns the panel by half about its up axis when its forward points to the viewer's side, and then
 * leaves it until the viewer crosses over.
 */
#include "game/actors/visuals/SignForBothSides.h"

#include "engine/objects/SceneObject.h"
#include "game/actors/visuals/Floating.h"

void SignForBothSides::OnLateFrame() {
    const Ref<SceneObject> viewer = Viewer();
    if (viewer && Dot(transform.Position() - viewer->transform.Position(), transform.Forward()) < 0)
        transform.TurnInWorld(180, transform.Up());
}
