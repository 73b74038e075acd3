/*
 * Turns requests and notices into bytes and back. The first byte is the index of the kind in its
 * variant, and the fields follow in the order in which `Fields` names them. The states of views
 * have no such byte: they lie one behind the other, and are read off the front one at a time.
 */
#include "engine/rooms/Messages.h"

#include <utility>

namespace {

template <class Message>
std::string PackAny(const Message& message) {
    std::string bytes(1, static_cast<char>(message.index()));
    WireWriter wire(bytes);
    std::visit([&](const auto& content) { wire(content); }, message);
    return bytes;
}

template <class Message, std::size_t... Kinds>
Message Unpack(std::string_view bytes, std::index_sequence<Kinds...>) {
    WireReader wire(bytes);
    const auto kind = static_cast<std::size_t>(wire.Take(1)[0]);
    Message message;
    // Only the matching index is emplaced and read; the comma then yields true and ends the fold.
    // A kind beyond the last matches nothing.
    const bool isKnown = ((kind == Kinds && (wire(message.template emplace<Kinds>()), true)) || ...);
    if (!isKnown || !wire.IsAtEnd())
        throw BadMessage("a message of an unknown kind or with something behind it");
    return message;
}

}  // namespace

std::string Pack(const Request& request) {
    return PackAny(request);
}

std::string Pack(const Notice& notice) {
    return PackAny(notice);
}

Request UnpackRequest(std::string_view message) {
    return Unpack<Request>(message, std::make_index_sequence<std::variant_size_v<Request>>());
}

Notice UnpackNotice(std::string_view message) {
    return Unpack<Notice>(message, std::make_index_sequence<std::variant_size_v<Notice>>());
}

void AddState(std::string& states, const ViewState& state) {
    WireWriter wire(states);
    wire(state.view, static_cast<int>(state.values.size()));
    states += state.values;
}

ViewState NextState(std::string_view& states) {
    WireReader wire(states);
    ViewState state;
    int size = 0;
    wire(state.view, size);
    state.values = wire.Take(size);
    // `values` points into `states`, so the distance to its end covers id, size and values
    // together.
    states.remove_prefix(static_cast<std::size_t>(state.values.data() + size - states.data()));
    return state;
}
