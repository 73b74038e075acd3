#pragma once

#include "engine/data/DataFolder.h"
#include "engine/network/Network.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/testing/Story.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapFolder.h"

/// Twenty seeds and a thousand damaged maps take minutes, so they are only tried with KELTARS_MANY_WORLDS=1.
inline bool AskedForMany() {
    return std::getenv("KELTARS_MANY_WORLDS");
}

inline constexpr int SampleMaps = 11;

inline const bool hasTestMaps = [] {
    MapFolders().emplace_back("test-maps");
    return true;
}();

/// The id of a map in `content/test-maps`.
inline std::string SampleMap(int number) {
    return "5a3b1e00-0000-4000-8000-0000000000" + std::string(number < 10 ? "0" : "") +
           std::to_string(number);
}

/// What the menu does for each player before a level.
inline void PrepareForWorld(const std::string& scene, GameType mode) {
    AppSettings& settings = *AppSettings::instance;
    settings.SetGameConfig(std::string(NameOf(mode)));
    settings.gameState = GameState::WaitingToStart;
    settings.fillPvPWithBots = false;
    settings.CompanionUnits.clear();
    settings.currentLevel =
        settings.GetLevel(scene) ? *settings.GetLevel(scene) : AppSettings::LevelsData{.sceneName = scene};
}

/// As the master of the current game: the whole room goes to that scene, with that map and seed.
inline void GoToWorld(const std::string& scene, GameType mode, const std::string& uid, int seed = 0) {
    PrepareForWorld(scene, mode);
    ValueTable properties = SessionProperties({scene, uid, "A map"}, false);
    properties[RoomKeys::Seed.name] = seed;
    network->Client().SetRoomProperties(properties);
    network->LoadScene(scene);
}

inline bool IsWorldLoaded() {
    return !network->IsLoadingScene() && WorldBuilder::instance && WorldBuilder::instance->worldLoaded;
}

/// In the hangar, with a room of its own.
inline Story::Player& ReadyForWorlds(Story& story) {
    Story::Player& player = story.Add("Ann");
    EXPECT_TRUE(player.Sees([] { return network->Room().IsMaster(); }));
    return player;
}

[[nodiscard]] inline testing::AssertionResult EntersWorld(Story::Player& player, const std::string& scene,
                                                          GameType mode, const std::string& uid,
                                                          int seed = 0) {
    player.game.Do([&] { GoToWorld(scene, mode, uid, seed); });
    if (!player.Sees(IsWorldLoaded))
        return testing::AssertionFailure() << "The world was not built";
    return player.Plays("until health > 0");
}

/// Into the data of the current game, with the terrain of the first sample.
inline void WriteMap(const MapRecords::World& map, const std::string& uid) {
    Game::Current()->files.Write(uid + "/" + uid + ".txt", MapRecords::World::ToJSON(map));
    for (const char* name : {"heights-L.png", "heights-R.png", "weights-L.png", "weights-R.png"})
        Game::Current()->files.Write(uid + "/" + name,
                                     *ReadMapFile(SampleMap(1), name, MapLimits::PictureBytes));
}
