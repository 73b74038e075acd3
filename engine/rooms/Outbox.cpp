/*
 * Passes messages on to the carrier, but holds back some reliable notices in one bundle per
 * connection. A state or any other reliable message first pushes out the bundles of its receivers,
 * which keeps the order; voice goes past them. What is held leaves with `Flush`, or before its
 * connection is dropped.
 */
#include "engine/rooms/Outbox.h"

namespace {

/// In bytes: what a packet takes of the service and of the line beside its message, and what a notice does
/// that travels with others.
constexpr std::size_t CostOfPacket = 128, CostOfNotice = 16;

bool MayWait(std::string_view notice) {
    return IsOfKind<Notice, Called, ObjectCreated, ObjectsDestroyed, OwnerChanged, PropertiesChanged,
                    NickChanged>(notice);
}

}  // namespace

void Outbox::Send(std::span<const int> connections, Delivery delivery, std::string_view message) {
    const bool mayWait = delivery == Delivery::Reliable && MayWait(message);
    // For two receivers, 100 bytes cost (100 + 16) * 2 = 232 if they may wait, else (100 + 128) *
    // 2 = 456.
    work += (message.size() + (mayWait ? CostOfNotice : CostOfPacket)) * connections.size();
    if (delivery == Delivery::Voice)
        return carrier.Send(connections, delivery, message);
    for (const int connection : connections) {
        Bundle& bundle = bundles[connection];
        if (!mayWait || bundle.IsTooFullFor(message))
            Flush(connection, bundle);
        if (mayWait)
            bundle.Add(message);
    }
    if (!mayWait)
        carrier.Send(connections, delivery, message);
}

void Outbox::Drop(int connection, Ending why) {
    // Comes first, since `Forget` erases the bundle.
    Flush(connection, bundles[connection]);
    Forget(connection);
    carrier.Drop(connection, why);
}

void Outbox::Flush() {
    for (auto& [connection, bundle] : bundles)
        Flush(connection, bundle);
}

void Outbox::Flush(int connection, Bundle& bundle) {
    if (const std::optional<std::string> message = bundle.Take())
        carrier.Send({&connection, 1}, Delivery::Reliable, *message);
}
