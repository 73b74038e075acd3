#pragma once

#include "engine/animation/LookAt.h"
#include "engine/classes/Ref.h"

class SceneObject;

/// What the operators of staged scenes do with the spectator's dolly. Without a spectator nothing happens.
namespace OperatorsDolly {

void LookAt(const Ref<SceneObject>& target);
void MoveTo(int waypoint);
/// 1 and 2 on the keypad are the first two waypoints.
void ReadKeys();

}  // namespace OperatorsDolly
