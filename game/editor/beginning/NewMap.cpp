/*
 * Makes new maps from a beginning stored for each mode, and tells whether a map still has what it
 * began with. NewMap gives the loaded record its own id, maker and biome, with sky and music to
 * match. The two questions below load the same beginning again and compare with it, so no mark of
 * changes has to be kept in a map.
 */
#include "game/editor/beginning/NewMap.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/data/Records.h"
#include "engine/text/Guid.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/user/CoreUser.h"

namespace {

/// What each kind of land looks and sounds like at first. Music without a name is the game's own.
struct Mood {
    const char *biome, *sky, *calm, *combat;
};
constexpr Mood Moods[] = {{"Snow", "Sky_Boreal", "Frozen_Intro_Loop", "Frozen_Action_Loop_short"},
                          {"Desert", "Sky_Titan", "", ""},
                          {"Zephyr", "Sky_Fire", "Choir Loop Shorter", "Combat Loop"},
                          {"Space", "Sky_Space_PlanetB", "EdgeOfSpace", "Action_Varient_4"}};

std::size_t CountAlienStarts(const MapRecords::World& map) {
    std::size_t count = 0;
    for (const MapRecords::WorldStage& stage : map.stages)
        for (const MapRecords::WorldAttackGroup& group : stage.AttackGroups)
            count += group.EnemySpawns.size();
    return count;
}

}  // namespace

MapRecords::World NewMap(GameType mode, const std::string& title, const std::string& biome) {
    // Beginnings are found by the mode's name in small letters: one named Conquer reads
    // maps/new-conquer.json.
    std::string name(NameOf(mode));
    for (char& letter : name)
        letter = char(std::tolower(letter));
    const TextAsset beginning{"maps/new-" + name + ".json"};
    MapRecords::World map = MapRecords::World::LoadFromJSON(Game::Current()->content.ReadText(beginning));
    // Replaces the id from the beginning, which all maps of this mode would share otherwise.
    map.UID = NewGuid();
    map.title = title;
    map.createdBy = CoreUser::instance->GetNickName();
    map.editorVersion = AppSettings::instance->CurrentVersion;
    map.environment.biome = biome;
    const Mood* known = std::ranges::find(Moods, biome, &Mood::biome);
    // An unknown biome, and also an empty one, gets sky and music of the first row, yet keeps its
    // own name in the record.
    const Mood& mood = known == std::end(Moods) ? Moods[0] : *known;
    map.environment.skyBoxName = mood.sky;
    map.calmMusic = mood.calm;
    map.combatMusic = mood.combat;
    return map;
}

bool HasFirstWaves(const MapRecords::World& map) {
    const GameType mode = ValueOf<GameType>(map.mainGameMode);
    // Other modes have only copies, whose waves somebody has written.
    if (!TraitsOf(mode).hasNewMaps)
        return false;
    // Title and biome don't matter here, since only waves are compared.
    const MapRecords::World fresh = NewMap(mode, "", "");
    const auto isSame = [](const MapRecords::WorldStage& one, const MapRecords::WorldStage& other) {
        return ToJson(one.Waves) == ToJson(other.Waves);
    };
    // A different number of stages counts as a change too.
    return std::ranges::equal(map.stages, fresh.stages, isSame);
}

bool HasMoreAlienStarts(const MapRecords::World& map) {
    const GameType mode = ValueOf<GameType>(map.mainGameMode);
    // Compares the sums over all stages, so a start moved from one group to another doesn't count.
    // For modes without new maps no beginning is loaded.
    return TraitsOf(mode).hasNewMaps && CountAlienStarts(map) > CountAlienStarts(NewMap(mode, "", ""));
}
