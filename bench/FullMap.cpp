/*
 * Builds a desert map in memory, adds floors, then a wall with its ceilings, fills the rest with
 * rocks, and writes it as one text file among the player's own maps.
 */
#include "bench/FullMap.h"

#include "game/editor/beginning/NewMap.h"
#include "game/editor/pages/Catalogue.h"
#include "game/world/map/MapFolder.h"

std::string KeepFullMap(int ceilings, int floors) {
    MapRecords::World map = NewMap(GameType::Defense, "Full", "Desert");
    // The number in the UID is the length of the list so far, so ids differ, and depend on the
    // order of adding.
    const auto add = [&](const std::string& id, Vector3 place, Vector3 scale) {
        map.standardActors.push_back({.UID = id + std::to_string(map.standardActors.size()),
                                      .AddressableId = id,
                                      .isAddressable = true,
                                      .Type = "Prop",
                                      .Position = place,
                                      .Scale = scale});
    };
    constexpr float Height = 40.22f;
    for (int number = 0; number < floors; ++number)
        add("Station floor", {float(number % 20) * 4 - 40, 0.22f, float(number / 20) * 4 - 80}, Vector3::One);
    if (ceilings > 0)
        add("Station wall", {-40, 0, -80}, {1, 10, 1});
    for (int number = 0; number < ceilings; ++number)
        add("Station floor", {float(number % 20) * 4 - 40, Height, float(number / 20) * 4 - 80},
            Vector3::One);
    // Rocks only fill what is left, so more floors mean fewer rocks. Twenty places stay free for
    // things added later.
    for (int number = 0; std::ssize(map.standardActors) < Catalogue::MostThings - 20; ++number)
        add("Crag 2", {float(number % 30) * 2 - 30, 0, float(number / 30) * 4 - 60}, Vector3::One);
    PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
    return map.UID;
}
