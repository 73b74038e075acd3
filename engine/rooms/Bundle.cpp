/*
 * Packs messages into one string, a mark and then size and bytes of each, and cuts it apart again.
 * `Add` and `Take` share a buffer and a count; a lone message leaves without mark or size.
 */
#include "engine/rooms/Bundle.h"

#include <utility>

#include "engine/rooms/Messages.h"

namespace {

/// In place of a message's kind.
constexpr char Mark = 0x7E;

}  // namespace

bool Bundle::IsTooFullFor(std::string_view message) const {
    // An empty bundle takes even a message larger than a packet.
    return count > 0 && bytes.size() + message.size() > PacketSize;
}

void Bundle::Add(std::string_view message) {
    // Assigning also discards what the last `Take` left behind.
    if (count++ == 0)
        bytes = Mark;
    WireWriter(bytes).Write(static_cast<int>(message.size()));
    bytes += message;
}

std::optional<std::string> Bundle::Take() {
    const int taken = std::exchange(count, 0);
    if (taken == 0)
        return {};
    return taken == 1 ? std::string(Open(bytes).front()) : std::move(bytes);
}

bool Bundle::IsOne(std::string_view message) {
    return message.starts_with(Mark);
}

std::vector<std::string_view> Bundle::Open(std::string_view message) {
    if (!IsOne(message))
        return {message};
    std::vector<std::string_view> messages;
    WireReader wire(message.substr(1));
    do {
        int size = 0;
        wire(size);
        messages.push_back(wire.Take(size));
    } while (!wire.IsAtEnd());
    return messages;
}
