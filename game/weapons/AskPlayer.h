#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class ItemSlot;
class VRInteractableItem;
class VRInteractor;
class ZelvorCharacter;

/// All that weapons ask of the local player's rig and displays. There may be no rig, and then the answer is
/// no, or none.
namespace AskPlayer {

bool Owns(Ref<VRInteractor> hand);
Ref<VRInteractor> Hand(bool isLeft);
/// An empty one whose grip is held, the main one first; at a flat screen that one, while the middle button
/// is.
Ref<VRInteractor> BeckoningHand();
Ref<SceneObject> Eyes();
/// Alive, not pointing at a menu, and time goes on.
bool MayFire();
bool IsJumping();
bool PlaysOnScreen();
/// Stored weapons are seen on the body.
bool WearsWeapons();
bool HasResearched(int tech);
/// Near, and roughly ahead.
bool WouldNotice(Vector3 place, float metres = 100);
/// Of any player in the room, by its number.
Ref<ZelvorCharacter> CharacterOf(int player);

/// Into a hand that is empty, whatever it is busy with.
void HandOver(VRInteractableItem& item, VRInteractor& hand);
/// Hangs a weapon of the loadout on the body again.
void TakeBack(VRInteractableItem& weapon);
/// Hangs one that was found into an empty slot. Those of the loadout go back to their own by themselves.
void Holster(VRInteractableItem& found, ItemSlot& slot);
/// A frame of a blade's lunge; not in the air, nor for who may not move.
void Lunge(Vector3 direction);
void ShowPowerUp(const std::string& text);

}  // namespace AskPlayer
