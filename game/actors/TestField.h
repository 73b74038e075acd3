#pragma once

#include <gmock/gmock.h>

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Find.h"
#include "game/Classes.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"

/// For tests: players with bodies on a flat, empty level, 100 ms from each other.
class TestField : public testing::Test {
protected:
    TestField() {
        namespace fs = std::filesystem;
        for (const fs::directory_entry& entry : fs::directory_iterator(CONTENT_FOLDER))
            if (entry.path().filename() != "scenes")
                fs::create_symlink(entry.path(), fs::path(content.Path()) / entry.path().filename());
        fs::create_directory(content.Path() + "/scenes");
        std::ofstream(content.Path() + "/scenes/Field.json") << R"({"objects": [
            {"name": "Managers", "template": "Managers"},
            {"name": "Floor", "layer": "Ground", "position": [0, -0.5, 0],
             "components": {"BoxCollider": {"size": [400, 1, 400]}}},
            {"name": "Rig", "template": "Player rig"},
            {"name": "Players", "template": "Player manager", "components": {"NetworkView": {"id": 101}}},
            {"name": "Start", "tag": "Respawn", "position": [0, 0, -100]},
            {"name": "Hub", "components": {
                "NetworkView": {"id": 100}, "WaveManager": {},
                "GameControllerBase": {"waveManager": ".", "playerSpawnLocationsA": ["/Start"],
                                       "playerSpawnLocationsB": ["/Start"]}}}]})";
        peers.Weather() = {.delay = 0.05f};
    }

    /// The first one opens the room.
    TestGame& Join(const std::string& nick) {
        TestGame& game = *games.emplace_back(&peers.Add());
        game.Do([&] {
            Game::Current()->scenes.Loaded.Listen([this](const Scene&, SceneMode) {
                AppSettings::instance->GameMode = AppSettings::GameNetWorkModeTypes::MultiPlayer;
                prepare(*AppSettings::instance);
            });
            network->Client().SetNick(nick);
            network->Connect({}, "test");
        });
        peers.RunUntil(game, [] { return network->Client().IsConnected(); });
        if (std::exchange(hasRoom, true)) {
            game.Do([] { network->Client().JoinRoom("room"); });
        } else {
            Act(game, [] { network->Client().CreateRoom("room", {}); });
            game.Do([] { network->LoadScene("Field"); });
        }
        EXPECT_TRUE(peers.RunUntil(game, [] { return bool(ZelvorCharacter::Local()); }));
        peers.Run(0.4f);
        return game;
    }
    /// One does something, and all have seen it when this returns.
    void Act(TestGame& game, const std::function<void()>& work) {
        game.Do(work);
        peers.Run(0.3f);
    }
    static auto Ask(TestGame& game, const auto& work) {
        decltype(work()) answer{};
        game.Do([&] { answer = work(); });
        return answer;
    }

    /// Returns its view. Only what is built for team 0 is activated. Another team's needs a mode in which
    /// players fight each other, or the master as its builder.
    int Build(TestGame& builder, const std::string& name, Vector3 place, int team = 0) {
        int id = 0;
        Act(builder, [&] {
            const Ref<ZelvorStructure> made = network->Create(name, place, {})->Get<ZelvorStructure>();
            id = made->id;
            made->teamId = team;
            made->ShareState();
        });
        if (team == 0)
            Everywhere([&] { Actor<ZelvorStructure>(id).ActivateStructure(); });
        return id;
    }
    /// No aliens come.
    void StartMatch(TestGame& master) {
        Everywhere([] { GameControllerBase::instance->waveManager->gameStartCoolDown = 1000; });
        Act(master, [] { GameControllerBase::instance->StartGameBase(); });
    }
    /// In every game that is still there.
    void Everywhere(const std::function<void()>& work) {
        for (TestGame* game : games)
            game->Do(work);
    }
    void Leave(TestGame& game) {
        std::erase(games, &game);
        peers.Remove(game);
        peers.Run(0.3f);
    }

    // Within a game.
    template <class T = ZelvorActor>
    static T& Actor(int id) {
        return *ZelvorActor::Find(id)->object.Get<T>();
    }
    /// By somebody who is on no side.
    static void Hurt(int id, int amount) {
        Actor(id).TakeDamage(amount, DamageType::Bullet, 0, FindByName("Floor"), nullptr);
    }

    /// Runs on every peer between the loading of the level and its first frame.
    std::function<void(AppSettings&)> prepare = [](AppSettings&) {};
    TemporaryFolder content;
    TestPeers peers{AllClasses(), content.Path()};

private:
    std::vector<TestGame*> games;
    bool hasRoom = false;
};
