#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Material.h"
#include "engine/sound/Sound.h"
#include "game/world/map/MapRecords.h"

class Random;
class TerrainGenerator;

/// The part of `WorldBuilder` that gives a map its ground, sky, horizon and music.
class MapPresentation : public Component, public MapRecords {
public:
    static void Describe(ClassOf<MapPresentation>& it);

    struct Biome {
        /// Props that generated worlds strew, so many on 1,000 square metres.
        struct Strewn {
            Ref<SceneObject> prop;
            float density = 1;
            Vector2 scale{0.8f, 1.3f};
            /// Up to so many smaller ones grow or lie around each.
            int company = 0;

            static void Describe(ClassOf<Strewn>& it);
        };

        /// A kind of generated world: its shape, and what one remembers of it.
        struct Land {
            /// By which a map asks for it.
            std::string name;
            /// Instead of the biome's, if it has its own.
            MaterialAsset ground;
            /// Templates: more weather than the biome's.
            std::vector<Ref<SceneObject>> weather;
            /// A template in the middle of the players' camp, which faces ahead; and one on a rise of its
            /// own, which one sees from there.
            Ref<SceneObject> camp, monument;
            /// More than the biome's.
            std::vector<Strewn> strewn;

            /// Metres that a terrace is high, and that its wall takes; and how many lie one upon the other.
            float terraceHeight = 6, cliffWidth = 2.5f;
            int terraces = 2;
            /// Metres by which valleys widen where they are not narrow.
            float valleyWidth = 12;
            /// Numbers of the ground's layers: on terraces, on the ways of maps that players begin, and where
            /// it is steep.
            int terraceLayer = 3, valleyLayer = 1, footLayer = 2;
            /// The same in generated valleys: on the road, and in patches beside it.
            int roadLayer = 1, patchLayer = 3;
            /// Rocks that face forward, their height, and metres from one to the next.
            std::vector<Ref<SceneObject>> cliffs;
            float cliffRockHeight = 8, cliffSpacing = 3.6f;
            /// One of them stands in each world.
            std::vector<Strewn> landmarks;
            /// What towers beyond its rim, or that would be an even line all around: so many of each, which are
            /// some 80 m wide at their foot.
            std::vector<Strewn> horizon;

            static void Describe(ClassOf<Land>& it);
        };

        std::string name;
        MaterialAsset ground;
        /// Templates: wind, snow.
        std::vector<Ref<SceneObject>> weather;
        /// The two rocks of generated worlds: some 4 m wide and 8 m high.
        Ref<SceneObject> rock, otherRock;
        std::vector<Strewn> strewn;
        /// At least one. Maps that players begin are shaped as the first.
        std::vector<Land> lands;

        static void Describe(ClassOf<Biome>& it);
    };
    struct Music {
        std::string name;
        Sound track;

        static void Describe(ClassOf<Music>& it);
    };

    World currentWorld;

    // ---- Set by the scene

    /// The scene has its own ground, sky and props.
    bool localLevel = false;
    /// The halves of the ground, north and south of the middle.
    Ref<TerrainGenerator> terrainL, terrainR;
    /// Level land around them, where a map has no landscape; and what holds a landscape.
    Ref<SceneObject> terrainBackground, parentLandscape;
    /// The first is that of maps which name none of them.
    std::vector<Biome> biomes;
    /// Names of templates. The second sky is that of maps which name none of them.
    std::vector<std::string> skies, landscapes;
    std::vector<Music> music;
    std::string defaultCalmMusic = "DesolationDriveFull", defaultCombatMusic = "CyberpunkShort";

    // ---- From `currentWorld`

    int GetBiomeIndex() const;
    const Biome& GetBiome() const { return biomes.at(std::size_t(GetBiomeIndex())); }
    /// The one that the map names; most maps name none.
    const Biome::Land* FindLand() const;
    const MaterialAsset& Ground() const;
    bool HasTerrain() const {
        return currentWorld.environment.biome != "Space" && !currentWorld.dungeonProcedural;
    }
    /// Lays the halves out for the map's size, and cuts its holes.
    void ActivateTerrain();
    void SetLandscapeScale();
    void SetFogDensity() { ShowFog(currentWorld.environment.fogDensity); }

    /// A name, several with commas between them, or "Random".
    void SetSkybox(const std::string& skyboxAddress);
    /// "Empty" shows nothing around the map, and any name that is no landscape level land.
    void SetLandscape(const std::string& landscape);
    // Empty is the default; a name that is unknown changes nothing.
    void SetCalmMusic(const std::string& name);
    void SetCombatMusic(const std::string& name);

    /// From the list if there is one, else, or for "Random", from those that suit the biome.
    static std::string GetRandomSkyboxName(const std::string& biome, const std::string& randList,
                                           Random& chance);
    std::string GetRandomBiomeName(Random& chance) const;
    std::string GetRandomLandscapeName(Random& chance) const;

    /// None before it has one.
    Ref<SceneObject> Sky() const { return sky; }

protected:
    /// Throws `MapRefused` when one of its pictures is damaged. A generated world has its heights already.
    void ShowTerrain(bool isGenerated);
    void ShowSurroundings();

private:
    void ShowFog(float density);
    bool SetTrack(std::size_t index, const std::string& name);

    Ref<SceneObject> sky, lastTerrain;
};
