#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/rooms/Messages.h"

/// A client's connection to a room service. What is sent before it stands waits until then.
class Link {
public:
    virtual ~Link() = default;
    virtual void Send(Delivery delivery, std::string_view message) = 0;
    /// The next message that has arrived; false when there is none.
    virtual bool Receive(std::string& message) = 0;
    /// Why it has ended; none while it lasts. All that has arrived can still be received.
    virtual std::optional<Ending> Ended() const = 0;
    /// Begins to say goodbye. True once that is done, and destroying the link takes no time.
    virtual bool HangUp() { return true; }
};
