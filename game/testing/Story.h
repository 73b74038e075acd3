#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <list>
#include <string>
#include <thread>

#include "engine/content/Scenes.h"
#include "engine/network/testing/TestPeers.h"
#include "game/Classes.h"
#include "game/foundation/user/CoreUser.h"
#include "game/menu/DefaultSettingsPanel.h"
#include "game/scripted/Script.h"

/// Whole games around one room service, each with a scripted player at it.
///
///     Story story;
///     Story::Player& ann = story.Alone(Story::Gear::Mouse);
///     ASSERT_TRUE(ann.Plays("walk WarpGate 8 \n expect health > 0"));
class Story {
public:
    using Gear = ScriptedPlayer::Gear;

    /// Steps from the main menu on.
    static inline const std::string IntoOwnLobby =
        "press \"Custom game\" \n press Head/Access right \n press Right/Play \n until scene is Lobby";

    class Player {
    public:
        Player(TestPeers& peers, TestGame& game) : game(game), peers(peers) {}

        TestGame& game;
        Ref<ScriptedPlayer> scripted;

        /// Lets time pass for all until the script is over.
        [[nodiscard]] testing::AssertionResult Plays(const std::string& script) {
            Begins(script);
            return Finishes();
        }
        /// For those who act at the same time.
        void Begins(const std::string& script) {
            game.Do([&] { scripted->Perform(Script(script, "The script").PlayedBy(*scripted)); });
        }
        [[nodiscard]] testing::AssertionResult Finishes() {
            // Every step ends by itself, in time or out of patience.
            peers.RunUntil(
                game, [&] { return !scripted->IsBusy(); }, 1e5f);
            if (scripted->Failure().empty())
                return testing::AssertionSuccess();
            return testing::AssertionFailure() << scripted->Failure();
        }

        /// What the work returns, with this game as the current one.
        auto Ask(const auto& work) {
            decltype(work()) answer{};
            game.Do([&] { answer = work(); });
            return answer;
        }
        /// Lets time pass for all until it holds in this game.
        [[nodiscard]] bool Sees(const std::function<bool()>& condition, float seconds = 20) {
            return peers.RunUntil(game, condition, seconds);
        }
        /// The same for what is written, which takes the machine's time and none of the game's.
        [[nodiscard]] bool SeesOnDisk(const std::function<bool()>& condition) {
            for (int tries = 0; tries < 300; ++tries) {
                if (Sees(condition, 0.1f))
                    return true;
                std::this_thread::sleep_for(std::chrono::milliseconds(2));
            }
            return false;
        }

    private:
        TestPeers& peers;
    };

    explicit Story(TestPeers::Line line = TestPeers::Line::InProcess)
        : peers(AllClasses(), CONTENT_FOLDER, line) {}

    /// Has just started the game in that scene.
    Player& Add(const std::string& name, Gear gear = Gear::Mouse, const std::string& scene = "MainMenu") {
        Player& player = players.emplace_back(peers, peers.Add());
        player.game.Do([&] {
            player.scripted = ScriptedPlayer::Seat(gear);
            player.scripted->print = [name](const std::string& line) {
                std::cout << name << ", " << line << "\n";
            };
            Game::Current()->scenes.Substitute("Desert", desert);
            if (!isFirstStart)
                DefaultSettingsPanel::Skip();
            Game::Current()->scenes.Load(scene);
            CoreUser::instance->CurrentUser.UserName = name;
        });
        return player;
    }
    /// Has started a custom game as it comes, and stands in its level with a body. The match has not begun.
    Player& Alone(Gear gear = Gear::Mouse) {
        return Arrives(Add("Ann", gear), "press \"Custom game\" \n press Right/Play");
    }
    /// The same, in a room that others can join.
    Player& Host(const std::string& name, Gear gear = Gear::Mouse) {
        return Arrives(Add(name, gear), IntoOwnLobby + "\n press Right/Play");
    }
    /// Comes into the level of that host.
    Player& Join(const std::string& name, const std::string& host, Gear gear = Gear::Mouse,
                 const std::string& level = "Desert") {
        return Arrives(Add(name, gear), "press \"Join a game\" \n press " + host, level);
    }

    TestPeers peers;
    /// Those who are added from now on are asked for terms and settings.
    bool isFirstStart = false;
    /// What is played as "Desert": a flat yard whose places stay as they are, whatever becomes of the level.
    std::string desert = "trials/outpost";

private:
    static Player& Arrives(Player& player, const std::string& way, const std::string& level = "Desert") {
        const testing::AssertionResult hasArrived =
            player.Plays(way + "\n until scene is " + level + " \n until health > 0");
        if (!hasArrived)
            throw std::runtime_error(hasArrived.message());
        return player;
    }

    std::list<Player> players;
};
