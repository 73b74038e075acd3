#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Physics.h"
#include "engine/time/Routine.h"

struct ArcPath;
class ArcLook;
class Bar;
class JetPack;
class TeleportSnapPoint;
class VRInteractableItem;
class VRInteractor;
class ZelvorPlayerController;

/// The arc with which its hand aims at a place, and the teleport there. Players who teleport reach any ground
/// nearby, for energy. Those who walk reach only snap points with it, and aim their jet pack along it.
class ArcTeleporter : public Component {
public:
    static void Describe(ClassOf<ArcTeleporter>& it);

    enum class ControlScheme {
        TWO_BUTTON_MODE,    // "SHOW" aims, "TELEPORT" goes
        PRESS_AND_RELEASE,  // "TELEPORT" aims, and goes when it is let go
    };
    /// A line, or a thrown object that marks the spot.
    enum class FiringMode { ARC, PROJECTILE };
    /// A line that bends down by a degree a step, or the path of a throw.
    enum class ArcImplementation { FIXED_ARC, PHYSICS_ARC };
    /// How the player gets to a projectile; for arcs the player's settings say it.
    enum class Transition { INSTANT, FADE, DASH };

    // Set by the template.
    ControlScheme controlScheme = ControlScheme::PRESS_AND_RELEASE;
    FiringMode firingMode = FiringMode::ARC;
    ArcImplementation arcImplementation = ArcImplementation::FIXED_ARC;
    Transition transition = Transition::INSTANT;
    Ref<ArcLook> look;
    /// How much of its reach the energy allows; may be none.
    Ref<Bar> energyGauge;
    /// Where the arc starts instead of at the hand.
    Ref<SceneObject> offsetTrans;
    Ref<SceneObject> teleportProjectilePrefab;
    /// Shown to all in the room.
    Ref<SceneObject> teleportArrivalEffectPrefab;

    /// The reach of a fixed arc; for players who teleport it follows their energy.
    float maxDistance = 5;
    // Of a physics arc.
    float gravity = 9, initialVelMagnitude = 10, timeStep = 0.1f;
    /// The layers that it meets or, with the flag, those that it doesn't; all when none is named.
    std::vector<std::string> raycastLayer;
    bool ignoreRaycastLayers = false;

    bool onlyLandOnFlat = true;
    float slopeLimit = 20;
    bool onlyLandOnTag = false;
    std::vector<std::string> tags;
    /// A good spot can still be reached for half a second after the arc has slipped off it.
    bool useLastGoodSpot = true;
    bool highLightTeleportSnaps = false;
    bool canPickupItems = false;
    bool hideWhenHoldingItem = true;
    /// Otherwise the stick chooses which way the player will face.
    bool disableRoomRotationWithTrackpad = false;

    float dashSpeed = 20;
    float fadeDuration = 0.5f;
    float teleportCooldown = 0;

    // Of the last fixed arc: the way that it set off, and what it met. One that met nothing has only its end.
    Vector3 ArcDirection;
    Hit ArcHit;
    bool dashActive = false;

    bool teleportActive() const { return isOpen; }
    bool canTeleport() const { return isGoodSpot || graceLeft > 0; }
    /// What an arc from the hand as it is now would lock onto; may be none.
    Ref<TeleportSnapPoint> SnapPointAhead() const;

    /// The turning stick, pushed forward, does what the button does. Who changes magazines by hand has no
    /// other way.
    static bool AimsByStick();
    /// Who changes magazines by hand needs the button for that.
    static bool WorksMagazines();

    /// To be called when the player has asked for a way that there isn't.
    void TellWhyNot() const;

    /// To be called when the player has chosen the other way of getting about.
    void ChangeLocomotionType();

    void InputReceived(const std::string& action);
    void TELEPORT();
    void TELEPORTReleased();
    // The arc opens and closes.
    void EnableTeleport();
    void DisableTeleport();
    /// Goes where the arc ends, if one may.
    void Teleport();

private:
    /// `maxDistance` with all energy, and for players who walk.
    static constexpr float FullReach = 50;

    /// Where the player's feet go, and how the rig is turned there.
    struct Landing {
        Vector3 point;
        Quaternion rotation;
    };

    void OnFirstFrame() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisabled() override { DisableTeleport(); }

    /// The one whose stick turns the player.
    VRInteractor& TurningHand() const;
    bool MayMove() const;
    bool MayAim() const;
    /// By the payload: then the arc stays shut, and whoever asks for it learns why.
    bool IsHeldDown() const;
    bool IsHandFull() const;
    void FollowStick();
    /// As the player lets go of it.
    bool HasLedNowhere() const;
    void LightSnapPoints(bool on) const;
    void Launch();
    void Board();
    /// The key of what to tell who points at a tank or mech of the own army, on which nobody can get, or at
    /// the ground beside it. Null elsewhere.
    const char* WhyNotAboard() const;
    /// The key of why neither a teleport nor a flight leads along it. Null when one does.
    const char* WhyNot() const;

    // ArcAiming.cpp
    void Aim();
    ArcPath CalculateArc() const;
    const Transform& Origin() const;
    void Show(const ArcPath& path);
    ArcPath CheckProjectilePoint() const;
    LayerMask Layers() const;
    /// Of a teleport, with the energy that is left.
    bool IsInReach(Vector3 point) const;
    bool IsGoodSpot(const Hit& hit) const;
    void Judge(const std::optional<Hit>& hit);
    void Snap(Ref<TeleportSnapPoint> point);
    Quaternion Facing() const;
    void Foretell();
    void CountStuckOpening();

    // ArcMoves.cpp
    void SpendEnergy();
    Routine RegenTeleportEnergy();
    void MoveToTarget(const Landing& to);
    Routine dashTransition(Landing to);
    Routine fadeTransition(Landing to);
    void ShowArrival(Vector3 way) const;
    void Arrive(Vector3 point);
    void Face(Quaternion rotation) const;

    Ref<VRInteractor> hand;
    Ref<ZelvorPlayerController> rig;
    Ref<JetPack> jetPack;

    bool isOpen = false;
    /// Since it opened.
    bool hasFlown = false;
    /// The stick is pushed forward, perhaps to scroll a list.
    bool stickLeans = false;
    /// Then the arc starts from the hand with that stick, and else from that with the button.
    bool stickAims = false;
    bool isGoodSpot = false;
    /// The hand has felt that it is.
    bool wasGoodSpot = false;
    float graceLeft = 0;
    /// The last good one.
    Landing landing;
    Ref<TeleportSnapPoint> teleportPoint;
    Ref<VRInteractableItem> hoverItem;
    Ref<SceneObject> projectile;
    /// Where the jet pack would take the feet; empty when it wouldn't fly.
    std::vector<Vector3> flight;
    /// Of the arc, as that was foretold.
    Vector3 foretoldDirection;
    double nextForetelling = 0;

    /// Openings of the arc since the player got stuck, and whether this one has been counted.
    int resetPositionCounter = 0;
    bool isOpeningCounted = false;

    double nextTeleportTime = 0;
    bool transitioning = false;
    RoutineHandle dash, teleportEnergyRegen;
};
