/*
 * Sends log entries as UDP datagrams, one for each entry. The socket lives from enabling to
 * disabling of the component, while a separate switch subscribes the handler to the game's log.
 * Each entry passes through `WithoutSecrets` before it leaves.
 */
#include "game/foundation/log/Broadcaster.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/Game.h"
#include "engine/text/Utf8.h"
#include "game/foundation/log/WithoutSecrets.h"

void Broadcaster::Describe(ClassOf<Broadcaster>& it) {
    it.Field("broadcastPort", &Broadcaster::broadcastPort);
}

void Broadcaster::OnEnabled() {
    // Non-blocking, so that a full send buffer costs a message and not a frame.
    client = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    const int on = 1;
    // Without this option the system refuses to send to a broadcast address such as
    // 255.255.255.255.
    setsockopt(client, SOL_SOCKET, SO_BROADCAST, &on, sizeof(on));
}

void Broadcaster::OnDisabled() {
    close(client);
    client = -1;
}

void Broadcaster::EnableBroadcaster(bool enable) {
    // A repeated call must not subscribe the handler a second time or log the switch again.
    if (enable == logEnabled)
        return;
    // Listeners hear of both.
    Event<const LogEntry&>& written = Game::Current()->log.Written;
    if (enable)
        written.Add(*this, &Broadcaster::HandlelogMessageReceived);
    LogInfo(enable ? "LOG BROADCASTING -- ENABLED" : "LOG BROADCASTING -- DISABLED");
    if (!enable)
        written.Remove(*this, &Broadcaster::HandlelogMessageReceived);
    logEnabled = enable;
}

void Broadcaster::HandlelogMessageReceived(const LogEntry& entry) {
    // Built anew for each entry, so a changed port or address counts from the next one on.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<std::uint16_t>(broadcastPort));
    inet_pton(AF_INET, remoteEndPoint.c_str(), &address.sin_addr);

    const std::string type = entry.level == LogLevel::Info ? "LOG" : UpperCase(NameOf(entry.level));
    // The place of a stack trace, which this game has none of, stays.
    const std::string text = "&#91;" + type + "&#93; " + WithoutSecrets(entry.text) + "\n    ";
    // What can't be sent is lost: nobody has promised to listen.
    sendto(client, text.data(), text.size(), 0, reinterpret_cast<const sockaddr*>(&address), sizeof(address));
}
