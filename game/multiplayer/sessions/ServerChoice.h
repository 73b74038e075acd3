#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/PerGame.h"
#include "engine/network/Network.h"

/// Which room service the player turns to: that of a region, or one by its address. It is kept for the next
/// run.
class ServerChoice {
public:
    /// The region whose address the player types.
    static constexpr const char* SelfHosted = "Self-Hosted";

    /// Those that have a server, and last `SelfHosted`. They are also keys of texts.
    static std::vector<std::string> Names();

    /// Until the player chooses it is the settings' default, or the first if that has no server.
    static std::string Chosen();
    static void Choose(const std::string& region);
    static std::string TypedAddress();
    static void SetTypedAddress(const std::string& address);

    /// Of the chosen one; none when what was typed is no address.
    static std::optional<ServiceAddress> Address();
    /// Where opponents meet, in place of the chosen one until the player is back in the menu. The choice
    /// stays as it was.
    static inline PerGame<std::optional<ServiceAddress>> visited;
    /// The chosen one has let this player in before, so it is worth waiting for.
    static bool HasAnswered();
    static void NoteAnswer();
    /// The room this player was in last, also before the game was started anew. It may keep their place,
    /// though the list says that it is full.
    static bool WasLastIn(const std::string& room);
    static void NoteRoom(const std::string& room);
    /// By which the rooms of the chosen one know this player again. No other service is told.
    static std::string Pass();
    /// "example.org" or "192.168.1.20:5056".
    static std::optional<ServiceAddress> ReadAddress(std::string_view text);
};
