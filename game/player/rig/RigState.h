#pragma once

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

class AvatarVisualStatus;
class ContextualUIController;
class GameControllerBase;
class PersonalInventoryController;
class PlayerHUDController;
class UIWeaponSelectorController;
class VRInteractor;
class ZelvorCharacter;

/// What the rig is made of, and what its player may do just now. A part of `ZelvorPlayerController`.
class RigState : public Component {
public:
    static void Describe(ClassOf<RigState>& it);

    // ---- Set by the template
    /// The floor from which poses are measured.
    Ref<SceneObject> trackingSpaceRoot;
    /// Between the eyes; its parent is the tracked head, with the camera.
    Ref<SceneObject> centerEyeAnchor;
    Ref<SceneObject> leftHandAnchor, rightHandAnchor;
    Ref<VRInteractor> LeftHand, RightHand;
    /// The body that the player sees of itself.
    Ref<SceneObject> LocalAvatar;
    // A rig may lack these.
    Ref<PlayerHUDController> HUD;
    /// The screen on the wrist.
    Ref<SceneObject> InterCom;
    /// The hand menu.
    Ref<SceneObject> contextualUI;
    Ref<UIWeaponSelectorController> weaponSelector;

    // ---- Found; each may be none
    Ref<GameControllerBase> gameController;
    Ref<ContextualUIController> contextualUIController;
    /// The player's body in a room, and what hangs on it.
    Ref<ZelvorCharacter> myCharacter;
    Ref<PersonalInventoryController> inventoryController;

    // ---- What the player may do
    /// Worked out in each frame: alive, not pointing at a panel, not positioning.
    bool fireWeaponsEnabled = true;
    bool energyShieldEnabled = true;
    bool distanceGrabEnabled = true;
    /// Off, it neither walks nor teleports.
    bool movementEnabled = true;
    bool translationEnabled = true, rotationEnabled = true, teleportEnabled = true;
    bool jetPackDisabled = false;
    bool repairEnabled = true;
    /// May build, also before the match has begun.
    bool materializerEnabled = true;
    bool canCurePlayers = true;

    // ---- What the player is doing
    /// Its pointer rests on a panel.
    bool hoveringUI = false;
    bool positioningObjects = false;
    bool contextualUIOpen = false;
    /// Flies by the jet pack.
    bool isJumping = false;
    /// Has come down where it can't walk; until the next flight, teleport or respawn.
    bool failedLanding = false;
    bool slowedDown = false;
    bool isOnVehicle = false;
    Ref<SceneObject> currentVehicle;
    /// Looks down as a giant, or works in the editor's precision mode: its hands hold on to the world.
    bool climbingEnabled = false;
    /// What its units and structures take up.
    float currentSupply = 0;

    /// Holds weapons and points at panels. On a flat screen it is the right one.
    Ref<VRInteractor> MainHand() const;
    Ref<VRInteractor> SecondaryHand() const;
    /// Left-handed players may have it so; their right stick walks then.
    bool LeftStickTurns() const;

    /// Those of `LocalAvatar`; may be none.
    Ref<AvatarVisualStatus> Looks() const;
    /// False without a character.
    bool IsDead() const;
    /// Never in the editor. A map's own rule counts, unless the default is asked for.
    bool GetJetPackDisabled(bool getDefault) const;

protected:
    /// Stands there at once; where there are ways near, on them.
    void PlaceAt(Vector3 position);
};
