#pragma once

#include <optional>

#include "engine/maths/Colour.h"
#include "game/actors/ZelvorActor.h"

class Collider;
class PlayerVoiceManager;
class VisualStatus;
class ZelvorPlayerController;

/// The body of a player or of a bot, as all in the room know it.
class ZelvorCharacter : public ZelvorActor {
public:
    static void Describe(ClassOf<ZelvorCharacter>& it);

    // ---- Set by the template

    /// Its head: what others aim at, and the instigator of its attacks.
    Ref<SceneObject> Avatar;
    Ref<SceneObject> leftHand, rightHand;
    Ref<Collider> bodyCollider;
    bool isBot = false;
    /// Bots have none.
    Ref<PlayerVoiceManager> voiceManager;

    // ---- Set by the game

    /// The bot's number among the room's properties, from 1.
    int BotID = 0;
    /// On this player's own character only.
    Ref<ZelvorPlayerController> myPlayerController;
    /// Flies by its jet pack.
    bool jumping = false;
    /// Its player looks down as a giant.
    bool ownerIsInTactical = false;
    /// Has no name plate yet.
    bool isJoining = false;
    /// On its player's peer, when somebody has helped it up.
    Event<> playerRevived;

    /// A moment ago it was dead, and its player looks about. Aliens, bots and their units spare it meanwhile.
    bool HasJustReturned() const;

    /// That of the view with this id; none when there is no such view or it is no character's.
    static Ref<ZelvorCharacter> Find(int viewId);
    /// This player's; none until the rig has been given one.
    static Ref<ZelvorCharacter> Local();

    /// What it starts with in this mode. The map's own number counts, unless the default is asked for.
    int GetPlayerHealth(bool getDefault = false) const;
    Vector3 GetPreferredTargetPoint() override;
    /// Where units go that follow it.
    Vector3 GetFollowPosition() const;
    /// The colour that the match has given its owner; none before that.
    std::optional<Colour> AssignedColour() const;
    /// Until one is assigned, the first of the palette that no other player has.
    Colour GetPlayerColor() const;

    // ---- The rig tells the others

    void Jump();
    void Land();
    void TeleportCompleted();
    /// It has become a giant, or small again.
    void SetClientAvatarPrecisionMode(bool active, bool isEditor);
    void PlayerScaled(Vector3 scale);
    /// Its body stays where it fell, until it respawns.
    void UnparentBody();
    /// Marks where it fell, for all.
    void InstantiateDeathBeaconBase();

    // ---- From any peer

    /// Has its player, or the master for a bot, bring it back where it fell.
    void ReviveActor();

    void ActorDeath() override;

protected:
    void OnFirstFrame() override;
    void TellNewcomer(int player) override;
    bool AcceptsHitFrom(Ref<ZelvorActor> attacker) override;
    void OnFatalBlow(float impactForce, Vector3 point, Vector3 direction) override;
    void ActorNetworkRespawn() override;

private:
    /// Its player joins a match that is on, and still sees the loading screen. Nobody who was there before
    /// can hurt it until it walks off, or has had time to look around.
    bool IsArriving();
    void EndArrival() { placeOfArrival.reset(); }

    Ref<VisualStatus> Status() const;
    void ShowGiant() const;

    // The view that these name is always this one's.
    void JumpNetworked(int viewId);
    void LandNetworked(int viewId);
    void ChangeAvatarVisibilityNetworked(int viewId, bool active, bool isEditor);
    void ScaleHandsNetworked(int viewId, Vector3 scale);
    void TeleportNetworkCompleted();
    void UnparentBodyNetworked();
    void RevivePlayer();

    std::optional<Vector3> placeOfArrival;
    double returnedAt = -1000;
    // What newcomers have to hear of.
    Vector3 playerScale = Vector3::One;
    bool isInEditor = false;
    bool hasLeftBody = false;
};
