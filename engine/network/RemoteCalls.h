#pragma once

#include <optional>
#include <string_view>

#include "engine/network/NetworkView.h"
#include "engine/network/SceneFollower.h"
#include "engine/rooms/RoomClient.h"

/// Takes calls to the players that they are for, and runs those whose sender may make them.
class RemoteCalls {
public:
    RemoteCalls(RoomClient& client, const SceneFollower& follower) : client(client), follower(follower) {}

    /// Puts it on the wire, then runs it here if this player is among the receivers.
    void Send(NetworkView& view, const Receivers& to, const std::string& method, const ValueList& arguments);
    /// On every component of the view's object that has it. False when none has run it.
    bool Run(NetworkView& view, Sender sender, std::string_view method, const ValueList& arguments);

    /// This player, as the service would stamp a call to this view.
    Sender Me(const NetworkView& view) const;
    /// Of the call that is running.
    Sender Caller() const;

private:
    void Transmit(int view, const Receivers& to, const std::string& method, const ValueList& arguments,
                  Kept kept);
    bool IsForMe(const NetworkView& view, const Receivers& to) const;

    RoomClient& client;
    const SceneFollower& follower;
    std::optional<Sender> caller;
};
