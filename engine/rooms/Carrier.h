#pragma once

#include <span>
#include <string_view>

#include "engine/rooms/Messages.h"

/// Takes the service's messages to its clients, each known by the number of its connection.
class Carrier {
public:
    virtual ~Carrier() = default;
    virtual void Send(std::span<const int> connections, Delivery delivery, std::string_view message) = 0;
    /// Ends a connection once everything before has arrived. Nothing more is heard from it.
    virtual void Drop(int connection, Ending why) = 0;
};
