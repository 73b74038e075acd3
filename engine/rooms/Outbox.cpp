#include "engine/rooms/Outbox.h"

namespace {

bool MayWait(std::string_view notice) {
    return IsOfKind<Notice, Called, ObjectCreated, ObjectsDestroyed, OwnerChanged, PropertiesChanged>(notice);
}

}  // namespace

void Outbox::Send(std::span<const int> connections, Delivery delivery, std::string_view message) {
    bytesSent += message.size() * connections.size();
    if (delivery == Delivery::Voice)
        return carrier.Send(connections, delivery, message);
    const bool mayWait = delivery == Delivery::Reliable && MayWait(message);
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
