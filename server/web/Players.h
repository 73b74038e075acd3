#pragma once

#include <optional>
#include <string>

#include "server/web/Database.h"
#include "server/web/Endpoint.h"
#include "server/web/Quota.h"

/// Whose name is whose. A name belongs to the installation that first used it, and to all that have since
/// given the identifier which its player chose. Questions name the player by "gameid" and "u". An
/// installation may have several names, one after the other.
class Players {
public:
    explicit Players(Database& database);

    /// By which other tables know a player.
    using Id = std::string;

    /// Many have it, so it can be nobody's.
    static bool IsShared(const std::string& name) { return name.empty() || name == "Anonymous"; }
    /// The game of installations without a name. In it, each is named by its key, as `HashToFind`.
    static constexpr const char* Nameless = "nameless";
    /// It has a key, a game and a name of sensible lengths.
    static bool IsWellFormed(const Question& question);

    /// None when the name is free.
    std::optional<Id> Find(const Question& question);
    bool IsOwner(const Id& player, const Question& question);
    /// Gives a free name to who asks. None when its address has taken too many.
    std::optional<Id> Claim(const Question& question);

    /// By its `HashOfPhrase`.
    void SetIdentifier(const Id& player, const std::string& hash);
    enum class Guess { Right, Wrong, TooMany };
    /// With the right identifier, who asks is an owner from now on.
    Guess Admit(const Id& player, const Question& question, const std::string& identifier);

private:
    void AddKey(const Id& player, const std::string& key);

    Database& database;
    /// A school class may come for the first time.
    Quota claimsOfAddress{100, Quota::Day};
    Quota guessesOfAddress{20, Quota::Hour};
    /// Of each address: the owner must get the name back whatever others try.
    Quota guessesAtPlayer{5, Quota::Hour};
};
