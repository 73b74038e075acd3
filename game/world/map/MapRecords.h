#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/maths/Vector.h"
#include "game/foundation/settings/MatchSettings.h"
#include "game/match/waves/Wave.h"

/// A map, as its file holds it: the names of the fields are the keys of that text. Positions are metres of
/// the played world, rotations Euler angles. Code knows the records by their builder, as
/// `WorldBuilder::World`.
struct MapRecords {
    struct WorldSpawnPoint {
        std::string Name;
        /// Which enemies may appear there, as `SpawnPointRestrictions` names them; empty is all.
        std::string Tag;
        /// Of a starting place: 0 is the first side, all else the second.
        int Team = 0;
        int editorId = 0;
        Vector3 Position, Rotation;

        static void Describe(ClassOf<WorldSpawnPoint>& it);
    };

    /// A placed object.
    struct WorldActor {
        /// It is the name of the object in the game.
        std::string UID;
        /// Which template it is made of: by its name if `isAddressable`, else one of the builder's own.
        std::string AddressableId;
        bool isAddressable = false;
        std::string Name;
        /// "WarpGate", "Prop", "LootBox" and so on.
        std::string Type;
        /// What its maker has set: the rewards of a crate, the seconds of a door.
        std::string SpawnParams;
        int Team = 0;
        bool isNeutral = false;
        // For the editor.
        int Resources = 0, Tris = 0, editorId = 0;
        std::string groupUID, prefabType;
        Vector3 Position, Rotation, Scale;

        static void Describe(ClassOf<WorldActor>& it);
    };

    struct WorldAttackGroup {
        std::string Name, PreferedTargetActorUID;
        std::vector<WorldSpawnPoint> EnemySpawns;

        static void Describe(ClassOf<WorldAttackGroup>& it);
    };

    struct WorldStage {
        std::string StageName;
        std::vector<WorldSpawnPoint> PlayerSpawns, DropPoints, MinerWayPoints;
        std::vector<WorldAttackGroup> AttackGroups;
        std::vector<WorldActor> MineralSpots, PathIndicators;
        /// Gates or, in Survival, beacons.
        std::vector<WorldActor> Targets;
        /// For the map's main difficulty.
        WaveManagerConfig Waves;
        std::vector<WaveManagerConfig> OtherDifficulties;

        bool HasWaves() const { return !Waves.waves.empty(); }
        void InitializeWaves() { Waves = {}; }
        bool HasAdditionalDifficultiesConfigured() const { return !OtherDifficulties.empty(); }
        /// What is played. With `autoWaves` it is derived from the main list, which stays as it is. The
        /// editor gets only what was written for that difficulty, and else none.
        std::optional<WaveManagerConfig> GetWaveConfig(MatchSettings::Difficulty difficulty,
                                                       const std::string& mainDifficulty, bool autoWaves,
                                                       bool editor) const;
        void SetWaveConfig(const WaveManagerConfig& newWaves, const std::string& difficulty,
                           const std::string& mainDifficulty);
        static bool IsDefaultDifficultyGreater(const std::string& currentDifficulty,
                                               const std::string& mainDifficulty);

        static void Describe(ClassOf<WorldStage>& it);
    };

    struct WorldTerrain {
        // In the map's folder; for the right and the left half.
        std::string miniMapFileName, shadowMapFileNameR, shadowMapFileNameL, heightMapFileNameR,
            heightMapFileNameL, splatMapFileNameR, splatMapFileNameL, thumbnailFileName;
        /// Green tells the steps between two of red.
        bool hasFineHeights = false;
        std::vector<int> holesIndexL, holesIndexR;
        Vector3 minimapVRCoords, minimap2DCoords;
        float minimapVRRadarSize = 0, minimap2DRadarSize = 0;
        /// From 1 to 5.
        int size = 0;

        /// Half of its width along x and z, in metres.
        Vector2 Limits() const;

        static void Describe(ClassOf<WorldTerrain>& it);
    };

    struct WorldEnvironment {
        /// A name, several with commas between them, or "Random".
        std::string skyBoxName;
        /// "Desert", "Snow", "Zephyr", or "Space", which has no terrain.
        std::string biome;
        /// One of the biome's, with its own ground and weather. A generated world that names none draws one.
        std::string land;
        std::string LandscapeName;
        Vector3 LandscapeScale = Vector3::One;
        /// 0 leaves the sky's.
        float fogDensity = 0;
        bool staticBatching = true, sunShadows = false, sunNoShadows = false;
        /// Below 0 they leave the scene's.
        float ambientIntensity = -1, sunLightIntensity = -1;
        bool ambientOcclusion = false;

        static void Describe(ClassOf<WorldEnvironment>& it);
    };

    /// What a map has its own rules for; 0 leaves the game's. Times are seconds.
    struct WorldGamePlayParameters {
        int maxPlayers = 0, playerHealth = 0, initialMinerals = 0;
        /// Minerals a second.
        int mineralRate = 0;
        /// What may be built, by name; with none all may.
        std::vector<std::string> allowedUnits;
        int timeBetweenWaves = 0, respawnTime = 0, dropshipFrequency = 0;
        float maxSupply = 0;
        /// Here it is -1 that leaves the game's.
        int respawnLimit = -1;
        /// 1 forbids it and 0 allows it; only below 0 is it left to the game.
        int jetpackDisabled = -1;
        /// One of the placed artifacts is there.
        bool artifactsEnabled = false;

        // Of the `Overmind`. Only for its extra nests 0 means 0; the counter-attack is in percent.
        int extraInitialSpawners = 0, larvaSpawnTime = 0, conquerCollectionRate = 0;
        int minAttackPeriodRange = 0, maxAttackPeriodRange = 0;
        float counterAttack = 0;
        bool conquerDisableCorruptors = false;

        /// "Escort", "Payload", or anything else for a collector that stays where it is.
        std::string protectMode;
        int escortMinerSpeed = 0, payloadBombTimer = 0, survivalExtractionTimer = 0, escortCheckpointTime = 0;
        bool escortCheckpointAllowEnemies = false;
        /// The nearest way point is that in a straight line, not that by the shortest way.
        bool escortCalcDistanceVector3 = false;

        /// The key of what players call a match in that mode here: an escort has a name of its own.
        std::string NameOfMode(const std::string& mode) const;
        /// The key of what players do there.
        std::string MissionOfMode(const std::string& mode) const;
        bool AllowsUnit(const std::string& unit) const;

        static void Describe(ClassOf<WorldGamePlayParameters>& it);
    };

    struct World {
        std::string UID, title, description, mainGameMode, mainDifficulty;
        bool supportsMultipleDifficulties = true, autoDifficulties = true;
        /// Its land, or its rooms, are generated from the room's seed.
        bool isProcedural = false, dungeonProcedural = false;
        /// It comes with the game, as a scene.
        bool isLocalLevel = false;
        /// From 1 on it is published.
        int status = 0;
        std::string createdBy;
        int version = 0;
        std::string editorVersion;
        float worldScale = 0;
        /// Where the menu stands until the match begins.
        WorldSpawnPoint startPoint;
        Vector3 editorPlatform;
        /// The master creates the first for the room; each peer creates the second for itself.
        std::vector<WorldActor> networkActors, standardActors;
        std::vector<WorldStage> stages;
        /// By id; with none all are.
        std::vector<std::string> allowedWeapons;
        WorldTerrain terrain;
        WorldEnvironment environment;
        WorldGamePlayParameters gameplayParameters;
        /// The address of a file with its scenery, which takes the place of `standardActors`.
        std::string sceneAssetBundle;
        std::string leaderBoardId, leaderBoardKey, calmMusic, combatMusic;

        /// What that file is called in the map's folder.
        std::string SceneAssetBundleFile() const;
        void InitWaveStages();
        bool HasMultiDifficultiesDefined() const;
        /// What a stage of this map plays.
        WaveManagerConfig WavesOf(const WorldStage& stage, MatchSettings::Difficulty difficulty) const;

        /// Throws when the text is malformed.
        static World LoadFromJSON(const std::string& text);
        static std::string ToJSON(const World& config);
        static void Describe(ClassOf<World>& it);
    };
};
