#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "server/web/Database.h"

/// The lists of maps that players browse, as JSON texts.
class MapLists {
public:
    /// `MapStore` makes the tables first.
    explicit MapLists(Database& database);

    /// A map has one.
    static bool IsMode(const std::string& name);
    /// "coop" and "pvp" stand for all modes of their kind, and nothing for all; else it is the name of one.
    using Kind = std::string;

    // Published maps only.
    /// Another selection each day, in another order, so that every map is seen.
    std::string All(const Kind& kind, std::int64_t day);
    /// What the makers publish.
    std::string Picked(const Kind& kind);
    /// Few ratings weigh lightly: they stand beside five of three stars.
    std::string Top(const Kind& kind);
    /// The best that grow on such a ground, but for those with these ids.
    std::string TopOfBiome(const Kind& kind, const std::string& biome, const std::vector<std::string>& but);
    std::string New(const Kind& kind);
    /// Those that others may copy.
    std::string Free(const Kind& kind);
    std::string Named(const std::string& title);
    /// The maps of a player and those of the makers that name such an author.
    std::string OfAuthor(const std::string& player, const std::string& name);
    /// In that order. Of more than 100 it is the last ones, which a player has chosen most recently.
    std::string Chosen(const Kind& kind, const std::vector<std::string>& ids);

    /// All that belong to whoever has this key, private ones too. It is given as `HashToFind`.
    std::string OfInstallation(const std::string& key);

    /// "1" to "5" for what many like; empty for the others.
    static std::string Badge(int ratings, double mean);

private:
    Database& database;
};
