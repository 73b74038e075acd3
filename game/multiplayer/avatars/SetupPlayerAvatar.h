#pragma once

#include "engine/rooms/RoomData.h"
#include "game/multiplayer/avatars/AvatarSetupBase.h"

/// Sets a player's avatar up: for that player it goes to the rig and is not seen; for the others it gets the
/// body, name, colour and rank of its owner.
class SetupPlayerAvatar : public AvatarSetupBase {
public:
    static void Describe(ClassOf<SetupPlayerAvatar>& it);

    /// Of a player who has the cheat.
    static constexpr int InvincibleHealth = 100000000;

    /// In a running match of players against players: all learn who is on which side.
    void AssignTeamsDelayed();

private:
    void OnFirstFrame() override;

    void MakeUpForLastMaster();
    void SetUpOwn(const RoomPlayer& owner);
    void SetUpOther(const RoomPlayer& owner);
    void ShowOwner(const RoomPlayer& owner);
    void FollowProperties(int player);
    void SetPlayerColorMidGame(int id);

    Ref<AvatarModel> model;
    Looks worn;
};
