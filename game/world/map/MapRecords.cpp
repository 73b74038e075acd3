/*
 * Turns the text of a map into records and back, and answers the questions about those records
 * that depend on more than one field. Each record's Describe ties a key of the text to a member,
 * and LoadFromJSON and ToJSON both rest on these lists. For a match, World::WavesOf asks the
 * stage's GetWaveConfig, which returns the main list, a list written for the difficulty, or a copy
 * of the main list that FitToDifficulty has changed. Difficulties are compared by name here, so
 * the strings in a map must equal what NameOf gives.
 */
#include "game/world/map/MapRecords.h"

#include <algorithm>

#include "engine/classes/ClassOf.h"
#include "engine/data/Records.h"
#include "engine/log/Log.h"

namespace {

using Difficulty = MatchSettings::Difficulty;

// Overwrites the gap and both bonuses of a wave with fixed values, whatever the map had set, but
// works out the bosses from the wave's own number. With isMainHarder that number is not
// multiplied, since it was written for a harder match already.
void FitToDifficulty(Wave& wave, Difficulty difficulty, bool isMainHarder) {
    struct Row {
        float gap, bonus;
        int timesBosses, mostBosses;
    };
    // Indexed by the value of Difficulty, so the rows must keep the order of the enum: Easy,
    // Normal, Hard, Insane. A new difficulty needs its row here in the same place.
    constexpr Row Rows[] = {{3, -0.5f, 1, 1}, {2, -0.3f, 1, 1}, {1, 0, 2, 2}, {1, 0.4f, 2, 6}};
    // Custom has no row, so the test must come before the lookup; the wave then stays as the map
    // has it.
    if (difficulty == Difficulty::Custom)
        return;
    const Row& row = Rows[std::size_t(difficulty)];
    wave.secondsBetweenEnemies = row.gap;
    wave.hpBonus = wave.damageBonus = row.bonus;
    // The number is limited before it is multiplied, so that a huge one cannot overflow, and again
    // afterwards. For Insane, 2 bosses become 4, while INT_MAX becomes 6, then 12, then 6 again. A
    // negative number becomes 0.
    const int bosses = std::clamp(wave.bossesToSpawn, 0, row.mostBosses);
    wave.bossesToSpawn = std::min(bosses * (isMainHarder ? 1 : row.timesBosses), row.mostBosses);
}

}  // namespace

// The strings are the keys by which files are read and written. Renaming one cuts off the value in
// files that have the old key, even if the member keeps its name.
void MapRecords::WorldSpawnPoint::Describe(ClassOf<WorldSpawnPoint>& it) {
    it.Field("Name", &WorldSpawnPoint::Name);
    it.Field("Tag", &WorldSpawnPoint::Tag);
    it.Field("Team", &WorldSpawnPoint::Team);
    it.Field("editorId", &WorldSpawnPoint::editorId);
    it.Field("Position", &WorldSpawnPoint::Position);
    it.Field("Rotation", &WorldSpawnPoint::Rotation);
}

void MapRecords::WorldActor::Describe(ClassOf<WorldActor>& it) {
    it.Field("UID", &WorldActor::UID);
    it.Field("AddressableId", &WorldActor::AddressableId);
    it.Field("isAddressable", &WorldActor::isAddressable);
    it.Field("Name", &WorldActor::Name);
    it.Field("Type", &WorldActor::Type);
    it.Field("SpawnParams", &WorldActor::SpawnParams);
    it.Field("Team", &WorldActor::Team);
    it.Field("isNeutral", &WorldActor::isNeutral);
    it.Field("Resources", &WorldActor::Resources);
    it.Field("Tris", &WorldActor::Tris);
    it.Field("editorId", &WorldActor::editorId);
    it.Field("groupUID", &WorldActor::groupUID);
    it.Field("prefabType", &WorldActor::prefabType);
    it.Field("Position", &WorldActor::Position);
    it.Field("Rotation", &WorldActor::Rotation);
    it.Field("Scale", &WorldActor::Scale);
}

void MapRecords::WorldAttackGroup::Describe(ClassOf<WorldAttackGroup>& it) {
    it.Field("Name", &WorldAttackGroup::Name);
    it.Field("PreferedTargetActorUID", &WorldAttackGroup::PreferedTargetActorUID);
    it.Field("EnemySpawns", &WorldAttackGroup::EnemySpawns);
}

void MapRecords::WorldStage::Describe(ClassOf<WorldStage>& it) {
    it.Field("StageName", &WorldStage::StageName);
    it.Field("PlayerSpawns", &WorldStage::PlayerSpawns);
    it.Field("DropPoints", &WorldStage::DropPoints);
    it.Field("MinerWayPoints", &WorldStage::MinerWayPoints);
    it.Field("AttackGroups", &WorldStage::AttackGroups);
    it.Field("MineralSpots", &WorldStage::MineralSpots);
    it.Field("PathIndicators", &WorldStage::PathIndicators);
    it.Field("Targets", &WorldStage::Targets);
    it.Field("Waves", &WorldStage::Waves);
    it.Field("OtherDifficulties", &WorldStage::OtherDifficulties);
}

void MapRecords::WorldTerrain::Describe(ClassOf<WorldTerrain>& it) {
    it.Field("miniMapFileName", &WorldTerrain::miniMapFileName);
    it.Field("shadowMapFileNameR", &WorldTerrain::shadowMapFileNameR);
    it.Field("shadowMapFileNameL", &WorldTerrain::shadowMapFileNameL);
    it.Field("heightMapFileNameR", &WorldTerrain::heightMapFileNameR);
    it.Field("heightMapFileNameL", &WorldTerrain::heightMapFileNameL);
    it.Field("splatMapFileNameR", &WorldTerrain::splatMapFileNameR);
    it.Field("splatMapFileNameL", &WorldTerrain::splatMapFileNameL);
    it.Field("thumbnailFileName", &WorldTerrain::thumbnailFileName);
    it.Field("hasFineHeights", &WorldTerrain::hasFineHeights);
    it.Field("holesIndexL", &WorldTerrain::holesIndexL);
    it.Field("holesIndexR", &WorldTerrain::holesIndexR);
    it.Field("minimapVRCoords", &WorldTerrain::minimapVRCoords);
    it.Field("minimapVRRadarSize", &WorldTerrain::minimapVRRadarSize);
    it.Field("minimap2DCoords", &WorldTerrain::minimap2DCoords);
    it.Field("minimap2DRadarSize", &WorldTerrain::minimap2DRadarSize);
    it.Field("size", &WorldTerrain::size);
}

void MapRecords::WorldEnvironment::Describe(ClassOf<WorldEnvironment>& it) {
    it.Field("skyBoxName", &WorldEnvironment::skyBoxName);
    it.Field("biome", &WorldEnvironment::biome);
    it.Field("land", &WorldEnvironment::land);
    it.Field("LandscapeName", &WorldEnvironment::LandscapeName);
    it.Field("LandscapeScale", &WorldEnvironment::LandscapeScale);
    it.Field("fogDensity", &WorldEnvironment::fogDensity);
    it.Field("staticBatching", &WorldEnvironment::staticBatching);
    it.Field("sunShadows", &WorldEnvironment::sunShadows);
    it.Field("sunNoShadows", &WorldEnvironment::sunNoShadows);
    it.Field("ambientIntensity", &WorldEnvironment::ambientIntensity);
    it.Field("sunLightIntensity", &WorldEnvironment::sunLightIntensity);
    it.Field("ambientOcclusion", &WorldEnvironment::ambientOcclusion);
}

// A key that the text lacks leaves the member at its initialiser in the header. This matters for
// respawnLimit and jetpackDisabled, which start at -1 because 0 has a meaning of its own there.
void MapRecords::WorldGamePlayParameters::Describe(ClassOf<WorldGamePlayParameters>& it) {
    using Self = WorldGamePlayParameters;
    it.Field("maxPlayers", &Self::maxPlayers);
    it.Field("playerHealth", &Self::playerHealth);
    it.Field("initialMinerals", &Self::initialMinerals);
    it.Field("mineralRate", &Self::mineralRate);
    it.Field("allowedUnits", &Self::allowedUnits);
    it.Field("timeBetweenWaves", &Self::timeBetweenWaves);
    it.Field("respawnTime", &Self::respawnTime);
    it.Field("dropshipFrequency", &Self::dropshipFrequency);
    it.Field("maxSupply", &Self::maxSupply);
    it.Field("conquerCollectionRate", &Self::conquerCollectionRate);
    it.Field("larvaSpawnTime", &Self::larvaSpawnTime);
    it.Field("respawnLimit", &Self::respawnLimit);
    it.Field("counterAttack", &Self::counterAttack);
    it.Field("maxAttackPeriodRange", &Self::maxAttackPeriodRange);
    it.Field("minAttackPeriodRange", &Self::minAttackPeriodRange);
    it.Field("protectMode", &Self::protectMode);
    it.Field("extraInitialSpawners", &Self::extraInitialSpawners);
    it.Field("escortMinerSpeed", &Self::escortMinerSpeed);
    it.Field("payloadBombTimer", &Self::payloadBombTimer);
    it.Field("survivalExtractionTimer", &Self::survivalExtractionTimer);
    it.Field("escortCheckpointTime", &Self::escortCheckpointTime);
    it.Field("escortCheckpointAllowEnemies", &Self::escortCheckpointAllowEnemies);
    it.Field("conquerDisableCorruptors", &Self::conquerDisableCorruptors);
    it.Field("escortCalcDistanceVector3", &Self::escortCalcDistanceVector3);
    it.Field("artifactsEnabled", &Self::artifactsEnabled);
    it.Field("jetpackDisabled", &Self::jetpackDisabled);
}

// The order of these calls is the order of the keys in the written text; a test expects UID,
// title, description and mainGameMode to open it.
void MapRecords::World::Describe(ClassOf<World>& it) {
    it.Field("UID", &World::UID);
    it.Field("title", &World::title);
    it.Field("description", &World::description);
    it.Field("mainGameMode", &World::mainGameMode);
    it.Field("mainDifficulty", &World::mainDifficulty);
    it.Field("supportsMultipleDifficulties", &World::supportsMultipleDifficulties);
    it.Field("autoDifficulties", &World::autoDifficulties);
    it.Field("isProcedural", &World::isProcedural);
    it.Field("dungeonProcedural", &World::dungeonProcedural);
    it.Field("isLocalLevel", &World::isLocalLevel);
    it.Field("status", &World::status);
    it.Field("createdBy", &World::createdBy);
    it.Field("version", &World::version);
    it.Field("editorVersion", &World::editorVersion);
    it.Field("worldScale", &World::worldScale);
    it.Field("startPoint", &World::startPoint);
    it.Field("editorPlatform", &World::editorPlatform);
    it.Field("networkActors", &World::networkActors);
    it.Field("standardActors", &World::standardActors);
    it.Field("stages", &World::stages);
    it.Field("allowedWeapons", &World::allowedWeapons);
    it.Field("terrain", &World::terrain);
    it.Field("environment", &World::environment);
    it.Field("gameplayParameters", &World::gameplayParameters);
    it.Field("sceneAssetBundle", &World::sceneAssetBundle);
    it.Field("leaderBoardId", &World::leaderBoardId);
    it.Field("leaderBoardKey", &World::leaderBoardKey);
    it.Field("calmMusic", &World::calmMusic);
    it.Field("combatMusic", &World::combatMusic);
}

// Tries the sources in a fixed order: the main list if that difficulty is asked for, then a
// derived one, then a written one, and last the main list again or, for the editor, nothing.
// Without editor the result therefore holds a value on every path, which WavesOf relies on.
std::optional<WaveManagerConfig> MapRecords::WorldStage::GetWaveConfig(Difficulty difficulty,
                                                                       const std::string& mainDifficulty,
                                                                       bool autoWaves, bool editor) const {
    const std::string name(NameOf(difficulty));
    if (name == mainDifficulty)
        return Waves;
    if (autoWaves && !editor) {
        // Works on a copy, as the method is const and the main list must serve the next difficulty
        // unchanged. Written lists are not looked at on this path, even if the stage has one for
        // this difficulty.
        WaveManagerConfig derived = Waves;
        for (Wave& wave : derived.waves)
            FitToDifficulty(wave, difficulty, IsDefaultDifficultyGreater(name, mainDifficulty));
        return derived;
    }
    const auto written = std::ranges::find(OtherDifficulties, name, &WaveManagerConfig::Difficulty);
    // The editor gets a written list even when it is empty, so that it can go on with it; in a
    // match an empty one counts as not written and the main list is played.
    if (written != OtherDifficulties.end() && (editor || !written->waves.empty()))
        return *written;
    return editor ? std::nullopt : std::optional(Waves);
}

// Files the waves under the name in difficulty, not under the one that newWaves carries. The main
// list is replaced as a whole, label included; of an entry already there only the waves change, so
// a difficulty gets no second entry through this method.
void MapRecords::WorldStage::SetWaveConfig(const WaveManagerConfig& newWaves, const std::string& difficulty,
                                           const std::string& mainDifficulty) {
    // The iterator is used before push_back, which may move the entries and make it invalid.
    const auto written = std::ranges::find(OtherDifficulties, difficulty, &WaveManagerConfig::Difficulty);
    if (difficulty == mainDifficulty)
        Waves = newWaves;
    else if (written != OtherDifficulties.end())
        written->waves = newWaves.waves;
    else
        OtherDifficulties.push_back({newWaves.waves, difficulty});
}

// Tells whether the main difficulty ranks above the current one, in the order Easy, Normal, Hard,
// Insane. Among these four the answer changes the result of FitToDifficulty just for Hard derived
// from Insane, as the rows of Easy and Normal multiply by 1 anyway: 1 boss stays 1 there, where a
// Normal map would give 2.
bool MapRecords::WorldStage::IsDefaultDifficultyGreater(const std::string& currentDifficulty,
                                                        const std::string& mainDifficulty) {
    // Any other name counts as harder than Easy, also an empty one or one outside the four.
    if (currentDifficulty == "Easy")
        return mainDifficulty != "Easy";
    if (currentDifficulty == "Normal")
        return mainDifficulty == "Hard" || mainDifficulty == "Insane";
    // For Insane, and for names that are not in the order, this is false.
    return currentDifficulty == "Hard" && mainDifficulty == "Insane";
}

Vector2 MapRecords::WorldTerrain::Limits() const {
    constexpr Vector2 BySize[] = {{45, 90}, {90, 90}, {90, 180}, {180, 180}, {180, 360}};
    // Sizes count from 1 and the table from 0: size 4 reads entry 3, which is 180 by 180. A size
    // outside 1 to 5, such as the 0 of a map that gives none, gets the smallest field.
    return BySize[size >= 1 && size <= 5 ? size - 1 : 0];
}

// Payload keeps the name "Protect" here, although MissionOfMode gives it a key of its own.
std::string MapRecords::WorldGamePlayParameters::NameOfMode(const std::string& mode) const {
    return mode == "Protect" && protectMode == "Escort" ? protectMode : mode;
}

// Protect has three keys: "EscortMission", "PayloadMission" and, for any other protectMode,
// "BasesMission". These strings must match the keys of the texts shown to players.
std::string MapRecords::WorldGamePlayParameters::MissionOfMode(const std::string& mode) const {
    if (mode == "Protect")
        return protectMode == "Escort" || protectMode == "Payload" ? protectMode + "Mission" : "BasesMission";
    return mode == "Defense" && !AllowsUnit("Turret") ? "DefenseWithoutTurrets" : mode + "Description";
}

// Names are compared exactly, case included. An empty list allows everything, so taking the last
// name out of a list lifts the restriction instead of forbidding all units.
bool MapRecords::WorldGamePlayParameters::AllowsUnit(const std::string& unit) const {
    return allowedUnits.empty() || std::ranges::count(allowedUnits, unit) > 0;
}

std::string MapRecords::World::SceneAssetBundleFile() const {
    std::string name = sceneAssetBundle;
    if (name.find("://") != std::string::npos) {
        name = name.substr(0, name.find_first_of("?#"));
        name = name.substr(name.rfind('/') + 1);
    }
    return name + "-win64";
}

// Resets the whole main config of stages without waves, its label too; their other difficulties
// stay.
void MapRecords::World::InitWaveStages() {
    for (WorldStage& stage : stages)
        if (!stage.HasWaves())
            stage.InitializeWaves();
}

bool MapRecords::World::HasMultiDifficultiesDefined() const {
    return std::ranges::any_of(stages, &WorldStage::HasAdditionalDifficultiesConfigured);
}

WaveManagerConfig MapRecords::World::WavesOf(const WorldStage& stage, Difficulty difficulty) const {
    // The dereference needs editor to be false, as GetWaveConfig can return nothing just for the
    // editor. A map without several difficulties plays its main list whatever was chosen.
    return supportsMultipleDifficulties
               ? *stage.GetWaveConfig(difficulty, mainDifficulty, autoDifficulties, false)
               : stage.Waves;
}

MapRecords::World MapRecords::World::LoadFromJSON(const std::string& text) {
    World world;
    // Values that do not fit are reported in the list and left out, and the rest of the map is
    // still used; malformed text throws instead. Only the first problem is logged in words, with
    // the number of all of them.
    const std::vector<std::string> problems = FromJson(world, text, "The record of a map");
    if (!problems.empty())
        LogWarning(problems.front() + "; values left out: " + std::to_string(problems.size()));
    return world;
}

std::string MapRecords::World::ToJSON(const World& config) {
    return ToJson(config);
}
