#pragma once

#include <optional>

#include "engine/PerGame.h"
#include "game/player/rig/RigLife.h"

struct RoomPlayer;

/// The local player's rig: a head and two hands above a place on the floor. Every scene in which the player
/// stands has one.
///
/// Each of its jobs is a class in `rig/`, from which this one has it:
///
///     RigState         its parts, its hands, and the flags of what the player may do
///     RigItems         weapons into the hand
///     RigTacticalView  the giant
///     RigMenu          the hand menu and its buttons
///     RigSelection     selected units, attack groups
///     RigLife          death, respawn, placement
///
/// Here it is set up, bound to the player's character, and told of the match and of the ways that it travels.
class ZelvorPlayerController : public RigLife {
public:
    static void Describe(ClassOf<ZelvorPlayerController>& it);

    /// A second one in a scene removes itself.
    static inline Instance<ZelvorPlayerController> instance;

    /// Off, the scene brings its own `LocalAvatar`.
    bool instantiateLocalAvatar = true;
    /// Off, the character comes without weapons.
    bool autoInitInventory = true;

    /// The rig has been bound to its character.
    Event<> CharacterMountedEvent;
    Event<> teleportCompleted;
    /// Raised by the energy pulse.
    Event<> ShieldCreated;

    /// From now on the character follows the rig, and the rig dies with it.
    void TakeControl(ZelvorCharacter& newCharacter);
    void InitializeInventory();

    // ---- Who has changed a setting calls these
    /// Takes the name of an avatar. The hands drop what they hold.
    void AvatarSetup(const std::string& avatarName);
    void CalibrateAvatar();
    /// Gives each hand its jobs: pointing, walking, turning.
    void ChangeMainHand();
    void LoadHapticsConfiguration();
    /// Nobody can hold a gun all day with controllers that are strapped to the hand, and feel an open one.
    /// True when that has changed the grip; never for who has chosen one.
    bool FitGripToStraps() const;
    /// Lifts a player who sits by the offset in the settings, whatever the argument says.
    void ActivateSeatedMode(bool active);

    // ---- Of the match and the room; in RigMatch.cpp
    void NewPlayerConnected(const RoomPlayer& player);
    void PlayerDisconnected(const RoomPlayer& player);

    // ---- Of what moves the rig; in RigMoves.cpp
    /// Where the last flight began.
    Vector3 backupJumpPosition;

    /// Boards `currentVehicle` if `isOnVehicle` says so, and else leaves it. Ends a flight.
    void OnTeleportCompleted();
    void OnSnapTurnCompleted();
    /// A flight begins, and ends.
    void Jump();
    void Land();
    /// The ground has just put the feet so much higher at once. The view follows within a moment.
    void FeelStep(float rise);
    bool IsOnStep() const { return stepLeft != 0; }
    // Both take the view of the player's character.
    void GetOnVehicle(int playerId);
    void GetOffVehicle(int playerId);

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroyed() override;

    // In RigGear.cpp.
    /// The player has put the headset on, or has gone to the screen, perhaps in the midst of a fight.
    void FitToGear();
    void KeepView();
    Ref<VRInteractableItem> EmptyHands();
    void FitGripLater();
    void FallIfInTheAir() const;

    void WearChosenSkins() const;
    void SetInterCom();
    void ChangeIntercomColor();
    void InitCharacterFailSafe();
    void StartCountingFPS();
    void PauseWithoutFocus() const;
    void PauseWithoutHeadset();

    void ListenToMatch();
    void OnWaveStarted();
    void OnWaveCleared();
    void OnGameStarted();
    /// The dead of a squad rise, and giants shrink.
    void OnGameEnded();
    void InheritMinerals(const RoomPlayer& leaver) const;
    void AdjustGameVolume() const;

    void LetSticksMove(bool may) const;
    void FollowStep();

    /// Seen from the rig, at the end of the last frame.
    struct View {
        Vector3 feet;
        Quaternion heading;
    };
    std::optional<View> view;
    /// How much lower than it should be the view still is after a step, and how fast it gets there.
    float stepLeft = 0, stepSpeed = 0;
    /// Head and hands have not come to their new places yet.
    bool isChangingGear = false;
    bool isInHeadset = false;
};
