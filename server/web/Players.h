#pragma once

#include <optional>
#include <string>
#include <vector>

#include "server/web/Database.h"
#include "server/web/Endpoint.h"
#include "server/web/Quota.h"

/// Whose name is whose. A name belongs to the installation that first used it, and to all that have since
/// given the identifier which its player chose. Questions name the player by "gameid" and "u". An
/// installation may have several names, one after the other. Names are kept as rooms show them (`CleanName`),
/// so that no two look the same.
class Players {
public:
    explicit Players(Database& database);

    /// By which other tables know a player.
    using Id = std::string;

    /// Many have it, so it can be nobody's.
    static bool IsShared(const std::string& name);
    /// The game of installations without a name. In it, each is named by its key, as `HashToFind`.
    static constexpr const char* Nameless = "nameless";
    /// It has a key, a game and a name of sensible lengths.
    static bool IsWellFormed(const Question& question);

    /// None when the name is free. One that mixes Latin, Greek and Cyrillic letters in a word never is, nor
    /// one of which nothing can be seen, unless it was taken long ago.
    std::optional<Id> Find(const Question& question);
    /// Those who have one of these names, as far as there are any. Of a very long list it is the first
    /// thousand.
    std::vector<Id> FindAll(const std::vector<std::string>& names, const std::string& game);
    bool IsOwner(const Id& player, const Question& question);
    /// Gives a free name to who asks. None when its address has taken too many.
    std::optional<Id> Claim(const Question& question);

    /// By its `HashOfPhrase`.
    void SetIdentifier(const Id& player, const std::string& hash);
    bool HasIdentifier(const Id& player);
    enum class Guess { Right, Wrong, TooMany };
    /// With the right identifier, who asks is an owner from now on.
    Guess Admit(const Id& player, const Question& question, const std::string& identifier);

private:
    /// Has all the names that nobody may take.
    static constexpr const char* NobodyEver = "-1";

    /// Older databases give a removed player's number to the next newcomer.
    void NumberForGood();
    void AddKey(const Id& player, const std::string& key);

    Database& database;
    /// A school class may come for the first time.
    Quota claimsOfAddress{100, Quota::Day};
    Quota guessesOfAddress{20, Quota::Hour};
    /// Of each address: the owner must get the name back whatever others try.
    Quota guessesAtPlayer{5, Quota::Hour};
};
