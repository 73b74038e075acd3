#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/rooms/RoomData.h"

/// Sees to it that every player in a level has one avatar, and creates those of bots. Players create their
/// own, at the master's word. A level has one, from the template "Player manager", with a view id of its own.
class VS_PlayerManager : public Component {
public:
    static void Describe(ClassOf<VS_PlayerManager>& it);

    // Set by the template or the scene.
    /// A template.
    Ref<SceneObject> playerAvatar;
    /// The objects tagged "Respawn" don't count.
    bool forceSpawnSameLocation = true;
    bool skipCreateOnStart = false;
    /// The master creates one bot too.
    bool instantiateBot = false;
    /// Where to stand, seen from a spawn point, so that those who share it don't stand in each other.
    std::vector<Vector3> standingPlaces;

    /// Creates this player's avatar, unless it has one or is in no room.
    void NewPlayer(int idx);
    /// The same, for a rig that has waited in vain.
    void CreateNewPlayer(int idx);
    /// As the master. `idx` is how many players and bots there are so far.
    void NewBot(int idx);

    /// An object at the origin where there are no spawn points.
    Ref<SceneObject> GetSpawnTransform(int playerIndex);

private:
    void OnCreated() override;
    void OnFirstFrame() override;

    void StartInEnteredRoom();
    void Greet(const RoomPlayer& newcomer);
    void TakeOverInviting();
    void InviteAll();
    void Invite(int player);
    void AddFirstBot();

    bool UsesSpawnPoints() const { return !forceSpawnSameLocation && !networkSpawns.empty(); }

    std::vector<Ref<SceneObject>> networkSpawns;
    Ref<SceneObject> origin;
    Ref<SceneObject> ownAvatar;
    Ref<SceneObject> newestBot;
};
