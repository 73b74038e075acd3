#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

class Collider;
class VRInteractableItem;
class VRInteractor;

/// All that hands and items ask of the folders above them. There may be no rig, and then the answer is no.
namespace AskRig {

bool IsClimbing();
bool IsJumping();
bool GrabsFromAfar();
/// The rig that this object is a part of, or none.
Ref<SceneObject> Above(const SceneObject& part);
/// Of both hands; none of a giant or of the dead, who touch nothing.
std::vector<Vector3> HandPlaces();
/// What is solid of the player's own body.
std::vector<Ref<Collider>> BodyColliders();

/// How the player's avatar needs its hand shifted and turned, in degrees, to lie well on this kind of item.
struct HandDelta {
    Vector3 position, rotation;
};
HandDelta DeltaOf(const std::string& itemId, bool leftHand);

/// Of the rig that this object is a part of.
void OpenWeaponSelector(const SceneObject& part);
void TellRightPointer(const std::string& action);
/// It hangs on the body while no hand has it.
bool IsWeapon(const VRInteractableItem& item);
/// Exchanges what this hand has for the weapon on the body that it reaches for, if it does. The main hand
/// closes the hand menu with that.
void DrawInstead(VRInteractor& hand);
/// Lets the others know that a weapon has left its slot.
void TellWeaponTaken(VRInteractableItem& item, VRInteractor& hand);

}  // namespace AskRig
