#pragma once

#include <map>
#include <string>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/rooms/RoomData.h"

/// Keeps those out of a room who don't know its password. A newcomer tells it to the master alone, who has
/// the service let it in, or removes whoever says a wrong one, or none in time. Until then the newcomer hears
/// nothing of the others, and waits outside of the room's scene. All players keep track of who still has to,
/// since any of them may be the master by then. A newcomer who becomes the master first has nobody to ask,
/// and leaves.
class PasswordCheck : public Component {
public:
    static void Describe(ClassOf<PasswordCheck>& it);

    static constexpr float SecondsToProve = 5;

    /// Of the room that this player is in.
    static bool IsProtected();
    /// For the master: says who may come from now on. Without a password it lets in who is being asked for
    /// one. Those who are in stay, and learn it, since any of them may be the next master.
    void ChangeAccess(const std::string& password, bool isPrivate);

private:
    void OnCreated() override;
    void OnFrame() override;

    void OnRoomEntered();
    void OnPlayerEntered(const RoomPlayer& player);
    void OnMasterChanged();
    void Prove();
    void KeepMarker();
    void Refuse(int player);

    void CheckRoomPasswordNetworked(const std::string& password);
    void RoomPasswordAcceptedNetworked(int player);
    void RoomPasswordRefusedNetworked();
    void RoomAccessChangedNetworked(const std::string& password, bool isPrivate);

    // A check may last longer than a scene.
    /// Until when, in real time, for each player who has not proved it.
    static inline PerGame<std::map<int, double>> deadlines;
    static inline PerGame<bool> mustProve;
};
