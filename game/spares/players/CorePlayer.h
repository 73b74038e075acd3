#pragma once

#include "engine/input/Key.h"
#include "engine/scenery/Camera.h"

/// The player, for those that need no more of it than its view and its triggers. Kept for scenes without a
/// rig.
namespace CorePlayer {

enum class HeadsetType { OculusGo, OculusRift, OculusRiftS, HTCVive };
/// It only tells the first from all others, which count as the second.
HeadsetType GetHeadsetType();

/// None in a scene without one.
inline Ref<Camera> GetPlayerCamera() {
    return Camera::Main();
}
/// Of that camera in the world, in metres; a usual one where there is none, or it lies on the floor.
float GetPlayerHeight();
bool IsPressingTrigger(Side hand);

}  // namespace CorePlayer
