#pragma once

#include <string>
#include <vector>

#include "game/world/map/MapRecords.h"

/// One of the numbers that a map may set for its matches. What it leaves is the game's own.
struct MapRule {
    enum class Form { Number, Minerals, Seconds, Percent, Lives, Players, MetresASecond, Allows, Forbids };

    /// Among the `gameplayParameters` of a map.
    const char* field;
    /// The key of its name, which is one short word. With "Tip" behind it, that of a sentence about it.
    const char* name;
    /// The icon before it.
    const char* sign;
    Form form;
    /// That of matches on maps, as things are chosen now.
    float (*gamesOwn)();
    float most = 100'000;
    /// Stands in a map that leaves it.
    float unset = 0;

    /// It is allowed or not; the others are numbers.
    bool IsSwitch() const { return form == Form::Allows || form == Form::Forbids; }
    bool IsSet(const MapRecords::World& map) const { return Stored(map) != unset; }
    /// What counts in a match.
    float Value(const MapRecords::World& map) const { return IsSet(map) ? Stored(map) : gamesOwn(); }
    /// With its unit, for the player.
    std::string Text(float value) const;
    /// What a player may type, with its unit: "1–1000 s".
    std::string Range() const;

    // In the `MapDraft`, for all who edit it.
    /// The nearest that it can be; what is less than any changes nothing. Returns what counts then.
    float Set(float value) const;
    void Reset() const;

    /// Those of every match.
    static const std::vector<MapRule> OfMatch;
    /// How many may play together.
    static MapRule OfCrowd();
    /// What else is allowed or not.
    static std::vector<MapRule> OfPlayers();
    /// Those that only the mode of this map has.
    static std::vector<MapRule> OfMode(const MapRecords::World& map);

private:
    float Stored(const MapRecords::World& map) const;
    float Least() const;
    void Write(float value) const;
};

/// What the rules of a map change, as the lists of the web service tell it: "Player health, Army limit".
std::string ModifiersOf(const MapRecords::World& map);
/// The same in the player's language, by the names that the page of rules has for them. What no rule is
/// called stays as it is.
std::string ModifiersOnPage(const std::string& told);
