#pragma once

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/rooms/RoomData.h"

class VRInteractor;
class ZelvorCharacter;

/// The local player's rig: a head and two hands above a place on the floor. Every scene in which the player
/// stands has one.
class ZelvorPlayerController : public Component {
public:
    static void Describe(ClassOf<ZelvorPlayerController>& it);

    static inline Instance<ZelvorPlayerController> instance;

    // Set by the template.
    /// What poses are measured from.
    Ref<SceneObject> trackingSpace;
    Ref<SceneObject> centerEyeAnchor;
    Ref<SceneObject> leftHandAnchor;
    Ref<SceneObject> rightHandAnchor;
    /// The body that the player sees of itself, if any.
    Ref<SceneObject> LocalAvatar;

    bool movementEnabled = true;

    /// The player's body in a room; none until it has been given one.
    Ref<ZelvorCharacter> myCharacter;
    void TakeControl(ZelvorCharacter& newCharacter);

    /// Stands there at once, turned that way.
    void MovePlayerTo(const Transform& place);
    /// The hands hold on to the world instead of weapons.
    bool climbingEnabled = false;

    /// Lifts a player who sits by the offset in the settings, whatever the argument says.
    void ActivateSeatedMode(bool active);
    void SetEditorClimber(bool activate) { climbingEnabled = activate; }

    // Of other players; the session launcher tells it.
    void NewPlayerConnected(const RoomPlayer& player);
    void PlayerDisconnected(const RoomPlayer& player);
    /// For what shows the news: the nick, and whether that player has come or gone.
    Event<std::string, bool> CompanyChanged;

    /// The one that the player has not chosen as the main hand.
    Ref<VRInteractor> SecondaryHand() const;
    /// Closes or opens the microphone of the player's character.
    void MutePushTalkMic(bool muted);
    /// The map button is held, or let go.
    void PushMap(bool show);
    // For the displays that show the microphone's icon and the map.
    Event<bool> MicShown, MapPushed;

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void StartCountingFPS();
};
