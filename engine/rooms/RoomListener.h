#pragma once

#include <optional>
#include <string_view>

#include "engine/rooms/RoomData.h"

/// A remote call that has arrived. Check `sender` against who may make this call before it runs.
struct RoomCall {
    Sender sender;
    int view = 0;
    std::string method;
    ValueList arguments;
};

/// Hears of all that happens to a `RoomClient`; each call comes from its `Update`, with the client already in
/// the new state. Override what matters.
class RoomListener {
public:
    virtual ~RoomListener() = default;

    virtual void OnConnected() {}
    /// Also when no connection has come about.
    virtual void OnDisconnected(Ending) {}
    virtual void OnRoomListChanged() {}

    virtual void OnRoomEntered() {}
    /// No room was created, or none could be entered.
    virtual void OnEntryRefused(Refusal) {}
    virtual void OnRoomLeft(Ending) {}
    /// Its maximum, or whether it is open or visible.
    virtual void OnRoomChanged() {}
    /// Of a player, or of the room when `player` is 0. The writer hears it too. Without changes it was the
    /// player's nick that changed.
    virtual void OnPropertiesChanged(int /*player*/, const ValueTable& /*changes*/) {}

    virtual void OnPlayerEntered(const RoomPlayer&) {}
    /// What it owned is gone or the room's by now.
    virtual void OnPlayerLeft(const RoomPlayer&, Ending) {}
    virtual void OnMasterChanged() {}

    /// Load the room's scene, then call `SceneIsReady`. The networked objects of the last one are gone.
    virtual void OnSceneChanged() {}
    virtual void OnPlayerInScene(int /*player*/) {}

    // These wait until the scene is ready, but for calls to views that are in every scene.

    /// Creates an object as another player has done; without data it was given none.
    virtual void OnObjectCreated(const RoomObject&, const std::optional<ValueList>& /*data*/) {}
    virtual void OnObjectDestroyed(int /*view*/) {}
    /// By somebody else, or because its owner has left.
    virtual void OnOwnerChanged(int /*view*/) {}
    virtual void OnCalled(const RoomCall&) {}
    /// What the owner of a view has sent by `SendState`, and when, on the shared clock. Some never arrive,
    /// but none comes after a newer one.
    virtual void OnState(int /*view*/, double /*time*/, const ValueList&) {}

    virtual void OnVoice(int /*player*/, std::string_view /*sound*/) {}
};
