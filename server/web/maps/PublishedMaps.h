#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>

#include "server/web/maps/MapStore.h"

/// The maps that the makers publish, as the staff's picks: folders as the game has them, "ID/ID.txt" with the
/// pictures beside it. They belong to no player, and take their ids from whoever has used them before.
class PublishedMaps {
public:
    PublishedMaps(Database& database, MapStore& store, std::string folder);

    /// Takes in what has changed, but looks only every few seconds, by whatever clock. A faulty map is
    /// reported once, and its last good version stays. One that is gone leaves the lists.
    void Update(double now);

private:
    void Take(const std::string& id);

    Database& database;
    MapStore& store;
    std::filesystem::path folder;
    /// When each was changed last, sound or not.
    double nextLook = 0;
    using Times = std::map<std::string, std::filesystem::file_time_type>;
    std::optional<Times> seen;
};
