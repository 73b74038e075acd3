#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/rooms/Allowance.h"
#include "engine/rooms/RoomClient.h"

/// Keeps a game in the scene of its room. A scene comes in within one frame, so the old one never acts in a
/// room that has moved on; the connection's own thread holds what arrives meanwhile.
class SceneFollower {
public:
    explicit SceneFollower(RoomClient& client) : client(client) {}

    bool isOn = true;

    /// As the master. False for others, or when there is no such scene.
    bool Ask(const std::string& name);
    bool IsLoading() const {
        return isChanging || IsResting() || (asked > 0 && askedIn == client.Room().Visit());
    }
    /// The old scene is on its way out: what it still does is nothing to the room, where the same ids may
    /// already be those of the next.
    bool IsClosing() const { return isClosing; }

    /// Before the room's door; `FollowIntoRoom` is to be called again.
    bool IsOutside() const { return isOutside; }
    /// Others have had this game load one scene after the other. It stays in the old one for a while, so that
    /// its player can leave; `FollowIntoRoom` is to be called again.
    bool IsResting() const { return restingIn != 0 && restingIn == client.Room().Visit(); }

    /// Stays where the game is if the room has no scene, or this one and no other room has played in it.
    void FollowIntoRoom();
    /// The room has changed its scene. `farewell` runs while the old one is still there.
    void FollowChange(const std::function<void()>& farewell);
    /// A scene has taken the place of the last one, with or without the room.
    void NoteNewScene() { isClosing = isUsed = false; }
    /// How long the last frame took, in seconds.
    void NoteFrame(float seconds);

private:
    void Load();
    void Arrive();

    RoomClient& client;
    /// Scenes that this player has asked for and the room has not announced yet, and in which visit.
    int asked = 0, askedIn = 0;
    bool isOutside = false;
    bool isChanging = false;
    bool isClosing = false;
    /// Calls of a room have changed the scene's objects, and must not meet them again.
    bool isUsed = false;
    bool hasLoaded = false;
    int restingIn = 0;
    /// When the last journey began. It may take two scenes, of which the first only leads to the other.
    double setOutAt = -1000;
    /// In seconds: half of this player's time, and twenty in a rush, which slow games need for a level or
    /// two.
    Allowance loading{0.5, 40, 0};
};
