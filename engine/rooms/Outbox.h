#pragma once

#include <unordered_map>

#include "engine/rooms/Bundle.h"
#include "engine/rooms/Carrier.h"

/// Stands before a carrier, and bundles for each client the notices that a battle is full of. Any other
/// leaves at once, behind those: a state would be of no use before its object.
class Outbox : public Carrier {
public:
    explicit Outbox(Carrier& carrier) : carrier(carrier) {}

    void Send(std::span<const int> connections, Delivery delivery, std::string_view message) override;
    void Drop(int connection, Ending why) override;

    void Flush();
    /// What sending has cost so far, in bytes, for each receiver: a packet of its own costs as much as many.
    std::size_t Work() const { return work; }
    /// Its number may be given to another.
    void Forget(int connection) { bundles.erase(connection); }

private:
    void Flush(int connection, Bundle& bundle);

    Carrier& carrier;
    std::unordered_map<int, Bundle> bundles;
    std::size_t work = 0;
};
