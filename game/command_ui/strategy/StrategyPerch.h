#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Camera.h"
#include "game/command_ui/pointer/EdgePush.h"

/// Holds the camera of the view from above, over the player's body. The wheel brings it nearer, the mouse at
/// an edge of the window carries it away, and walking brings it back. Where something solid hides the place
/// it looks at, it looks down more steeply, and under a roof the picture begins below that.
class StrategyPerch : public Component {
public:
    static void Describe(ClassOf<StrategyPerch>& it);

    /// Below the perch, set by the template.
    Ref<Camera> view;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void Zoom();
    void Travel();
    /// Whether there is more of the level that way, which is a unit long.
    bool MayGo(Vector3 from, Vector3 way) const;
    /// Above the ground that it has travelled to.
    float HeightOfGround() const;
    void LookPast();
    /// What is so high above the perch, from the camera when it is tilted by so many degrees.
    bool IsHidden(float height, float tilted) const;

    /// The camera's place below the perch and its near distance, as the template has them.
    Vector3 seat;
    float nearest = 0;
    float zoom = 1, tilt = 0;
    EdgePush edge;
    /// How much of what is above the heads is left out.
    float openness = 0;
};
