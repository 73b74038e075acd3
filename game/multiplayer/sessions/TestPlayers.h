/*
 * Lets a test run several whole games side by side and work each through its menu, as players
 * would. `TestPlayers` owns the peers and the list of players; a `Player` pairs one game with
 * those peers. Whatever touches a game runs inside its `Do`, which makes it the current one, and
 * between steps the peers run so that messages can travel. Actions such as `Host` and `Join`
 * return before their outcome is known, so a test follows them with `ComesTo`, `IsTold` or `Sees`.
 * The static functions at the end read the current game and must be called from within one.
 */
#pragma once

#include <gmock/gmock.h>

#include <list>
#include <string>
#include <vector>

#include "engine/content/Scenes.h"
#include "engine/content/Templates.h"
#include "engine/input/Input.h"
#include "engine/input/ScriptedInput.h"
#include "engine/network/Network.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/Press.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Typing.h"
#include "game/Classes.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/foundation/user/CoreUser.h"
#include "game/menu/DefaultSettingsPanel.h"
#include "game/multiplayer/sessions/CoreCustomServerButtonController.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"

/// The launcher's, in the lobby.
inline constexpr int LauncherView = 2;

/// For tests: whole games around one room service, each worked through its menu as a player does.
class TestPlayers {
public:
    class Player {
    public:
        Player(TestPeers& peers, TestGame& game) : game(game), peers(peers) {}

        TestGame& game;

        /// What the work returns, with this game as the current one.
        auto Ask(const auto& work) {
            // The work runs inside `Do` and its result is carried out through this variable, so
            // its type must be default-constructible and assignable.
            decltype(work()) answer{};
            game.Do([&] { answer = work(); });
            return answer;
        }
        // Runs the games until the condition holds in this one, and returns false if it does not
        // within the limit of 15.
        bool Sees(const std::function<bool()>& condition) { return peers.RunUntil(game, condition, 15); }

        // Fails with an exception when the control cannot be pressed. The short run afterwards
        // gives the press time to take effect here and in the other games.
        void Press(const std::string& control) {
            game.Do([&] { ::Press(control); });
            peers.Run(0.25f);
        }
        void Type(const std::string& field, const std::string& text) {
            game.Do([&] {
                ::Press(field);
                // Emptied first, so the text replaces what the field held instead of being added
                // to it. The global `Press` is used above because this already runs inside `Do`.
                Typing::Current().Field()->SetText("");
                Typing::Current().Type(text);
            });
        }

        /// In a level, where the ways out are on that page of the hand menu.
        void OpenGamePage() {
            const auto keys = std::make_shared<ScriptedInput>();
            keys->Do({.hold = {Key::Escape}});
            // Replaces all input of this game, so from here on it gets nothing but the held Escape
            // key.
            game.Do([&] { input->sources = {keys}; });
            peers.Run(0.5f);
        }

        /// The scene is there, and the loading screen gone.
        bool ComesTo(const std::string& scene) {
            const bool isThere = Sees([&] { return Game::Current()->scenes.Active().Name() == scene; });
            // The scene becomes active while the loading screen still covers it, so this is a
            // second wait, with a limit of its own.
            return isThere && Sees([] { return !LoadingCompositorManager::instance->IsVisible(); });
        }
        /// Title and text of the open dialogs.
        std::string Dialogs() {
            return Ask([] { return OpenDialogs(); });
        }
        bool IsTold(const std::string& words) {
            // A part of the text is enough: "Wrong password" is found wherever it stands in any
            // open dialog.
            const bool isTold = Sees([&] { return OpenDialogs().find(words) != std::string::npos; });
            peers.Run(0.25f);
            return isTold;
        }
        std::vector<std::string> Nicks() {
            return Ask([] {
                std::vector<std::string> nicks;
                for (const auto& [number, player] : network->Room().Players())
                    nicks.push_back(player.nick);
                return nicks;
            });
        }
        ValueTable RoomProperties() {
            return Ask([] { return network->Room().Options().properties; });
        }

        /// In the lobby of a new room; with a password, or private with a name.
        void Host(const std::string& password = "", const std::string& privateName = "") {
            Press("Custom game");
            // The index in the selector: `Host("sesame")` gives 2, `Host("", "Den")` gives 3 and
            // `Host()` gives 1. If both are given, the password wins and the name is not typed.
            const int access = !password.empty() ? 2 : !privateName.empty() ? 3 : 1;
            game.Do([&] { Cast<Selector>(*FindControl("Head/Access"))->SetIndex(access); });
            if (access == 2)
                Type("Online/Password", password);
            if (access == 3)
                Type("Online/Room name", privateName);
            Press("Right/Play");
        }
        void Browse() {
            Press("Join a game");
            // The list of rooms is only of use once the launcher is in the lobby of the service,
            // so this waits for it.
            EXPECT_TRUE(Sees([] { return CorePhotonLauncher::instance->isInLobby; }));
        }
        /// The listed room that this player has created.
        void Choose(const std::string& creator) {
            // Rooms are listed with some delay, hence the wait. The title of a row is the
            // creator's name, which also serves to press it.
            EXPECT_TRUE(Sees([&] { return std::ranges::count(Titles(), creator) > 0; })) << creator;
            Press(creator);
        }
        void Join(const std::string& creator, const std::string& password = "") {
            Browse();
            Choose(creator);
            // Rooms without a password are joined by the press alone; the dialog for it is not
            // expected.
            if (password.empty())
                return;
            Type("Ask password/Password", password);
            Press("Ask password/Join");
        }

    private:
        TestPeers& peers;
    };

    explicit TestPlayers(TestPeers::Line line = TestPeers::Line::InProcess)
        : peers(AllClasses(), CONTENT_FOLDER, line) {}

    /// In the main menu.
    Player& Add(const std::string& name) {
        // Adds the game to the peers and loads its main menu with the settings panel skipped. The
        // name is set before the peers run on, so the others meet this player under it.
        Player& player = players.emplace_back(peers, peers.Add());
        player.game.Do([&] {
            DefaultSettingsPanel::Skip();
            Game::Current()->scenes.Load("MainMenu");
            CoreUser::instance->CurrentUser.UserName = name;
        });
        peers.Run(0.05f);
        return player;
    }
    Player& AddHost(const std::string& name, const std::string& password = "") {
        Player& player = Add(name);
        player.Host(password);
        EXPECT_TRUE(player.ComesTo("Lobby"));
        return player;
    }
    // Waits for the lobby, so it suits rooms whose level has not begun. For a later arrival use
    // `Add` and `Join`, then wait for the level.
    Player& AddGuest(const std::string& name, const std::string& creator, const std::string& password = "") {
        Player& player = Add(name);
        player.Join(creator, password);
        EXPECT_TRUE(player.ComesTo("Lobby"));
        return player;
    }
    /// A program that speaks to the service, but plays by no rule of the game.
    Player& AddStranger() {
        Player& player = players.emplace_back(peers, peers.Add());
        player.game.Do([] {
            // Only the managers are created and no menu is loaded, so a test has to drive this
            // game through `network` itself.
            Create(*Template("Managers"));
            network->FollowScenes(false);
            // The version has to be put together as the game does it to meet the same rooms;
            // protocol 7 and version 2.3 would give "1.7 2.3".
            network->Connect(
                {}, "1." + std::to_string(ProtocolVersion) + " " + AppSettings::instance->CurrentVersion);
        });
        EXPECT_TRUE(player.Sees([] { return network->Client().IsOnline(); }));
        return player;
    }

    // Within a game.

    /// Of the list of rooms, from the top.
    static std::vector<Ref<CoreCustomServerButtonController>> Rows() {
        return FindByPath("/Menu/Join")->GetAllBelow<CoreCustomServerButtonController>();
    }
    static std::vector<std::string> Titles() {
        std::vector<std::string> titles;
        for (const auto& row : Rows())
            titles.push_back(row->Title->Get());
        return titles;
    }
    // Each text ends with a line break, so words from two neighbouring texts do not run together
    // in a search.
    static std::string OpenDialogs() {
        std::string words;
        for (const Ref<Dialog>& dialog : FindAll<Dialog>())
            if (dialog->IsOpen())
                for (const Ref<Text>& text : dialog->object.GetAllBelow<Text>())
                    words += text->Get() + "\n";
        return words;
    }

    // Declared before `players`, so it is built first and destroyed last; each player keeps a
    // reference to it.
    TestPeers peers;

private:
    // A list, because `Add` hands out references that must stay valid when further players join; a
    // vector would move its elements as it grows.
    std::list<Player> players;
};
