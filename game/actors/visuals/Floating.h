#pragma once

#include <optional>
#include <string>

#include "engine/classes/Ref.h"
#include "engine/maths/Quaternion.h"

class Camera;
class SceneObject;
class Transform;

/// What the player looks through, which on a flat screen may be the view from above. May be none.
Ref<SceneObject> Viewer();
/// The same on a flat screen. None in a headset, which has no edges to speak of.
Ref<Camera> WindowView();

/// The player commands from above, on a flat screen or as a giant.
bool IsViewerAbove();
/// "16 m" from this player, who hasn't moved for looking from above.
std::string MetresTo(Vector3 place);

/// How a sign stands to face that viewer: flat to the screen, so that its edges don't skew it, but level with
/// the horizon and not with the head, which a headset player tilts.
Quaternion FacingOf(const Transform& viewer);

/// Where a place lies around that viewer, in degrees: 0 is ahead, 90 to the right.
float BearingOf(Vector3 place, const Transform& viewer);

/// Turns a sign in the world flat to the player's eyes, also from above, and returns the size at which it
/// reads well from there. Beyond `steadyFrom` metres it looks no smaller, and within half of that no larger.
float FaceViewer(Transform& sign, float steadyFrom);

/// Something solid that doesn't move about stands between that place and the player's eyes.
bool IsBehindWalls(Vector3 place);

/// On a flat screen, task and radar lie in the upper corners, and sometimes a score or a lesson between them.
/// A sign that slid under them would leave loose ends.
bool IsUnderDisplays(Vector3 place);

/// On a flat screen, a sign there with that much to each side, in metres, would be cut off by an edge of the
/// window: where it is whole. None when its middle is out of view.
std::optional<Vector3> PlaceWithinWindow(Vector3 place, float half);
