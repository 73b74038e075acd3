/*
 * Makes a new map from the JSON text kept for its mode, then puts in what is its own: id, title,
 * maker, version, biome and sky. Each mode that is passed in needs such a text.
 */
#include "game/editor/NewMap.h"

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/text/Guid.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/CoreUser.h"

MapRecords::World NewMap(GameType mode, const std::string& title, const std::string& biome) {
    std::string name(NameOf(mode));
    // The file names are in lower case: "Defense" leads to maps/new-defense.json.
    for (char& letter : name)
        letter = char(std::tolower(letter));
    const TextAsset beginning{"maps/new-" + name + ".json"};
    MapRecords::World map = MapRecords::World::LoadFromJSON(Game::Current()->content.ReadText(beginning));
    // Without this, all maps begun from the same text would share its id.
    map.UID = NewGuid();
    map.title = title;
    map.createdBy = CoreUser::instance->GetNickName();
    map.editorVersion = AppSettings::instance->CurrentVersion;
    map.environment.biome = biome;
    // Any other biome, such as "Snow", ends at the last sky.
    map.environment.skyBoxName = biome == "Space"    ? "Sky_Space_PlanetB"
                                 : biome == "Desert" ? "Sky_Titan"
                                 : biome == "Zephyr" ? "Sky_Fire"
                                                     : "Sky_Boreal";
    return map;
}
