#pragma once

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/content/Scenes.h"
#include "engine/objects/Find.h"
#include "engine/panels/Press.h"
#include "engine/panels/Text.h"
#include "engine/panels/TextField.h"
#include "engine/panels/Typing.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/menu/DefaultSettingsPanel.h"
#include "game/testing/Overflow.h"
#include "game/testing/WholeGame.h"

/// The whole game from its first scene on, with what a player can do and see in its menus.
class StartedGame : public WholeGame {
public:
    /// Starts it, also anew, and waits for the main menu.
    void Start() {
        Restart();
        Do(DefaultSettingsPanel::Skip);
        Do([] { Game::Current()->scenes.Load(CoreSceneLoader::LoaderScene); });
        ASSERT_TRUE(ArrivesIn(CoreSceneLoader::MenuScene));
    }

    /// Goes through the loading screen, and stands in this scene within so many seconds.
    bool ArrivesIn(const std::string& scene, float seconds = 3) {
        for (const double end = Get().clock.RealNow() + seconds; Get().clock.RealNow() < end;) {
            Step(Frame);
            if (Get().scenes.Active().Name() == scene && !IsLoading())
                return true;
        }
        return false;
    }
    bool IsLoading() {
        return Holds([] { return LoadingCompositorManager::instance->IsVisible(); });
    }
    /// In long frames, for long waits.
    void Pass(float seconds) {
        for (int frames = static_cast<int>(seconds / Frame + 0.5f); frames > 0; --frames)
            Step(Frame);
    }
    /// For what takes the machine's time and none of the game's, such as a web request.
    bool Awaits(const std::function<bool()>& condition) {
        using namespace std::chrono;
        for (const auto end = steady_clock::now() + seconds(30); steady_clock::now() < end; Step(0)) {
            if (Holds(condition))
                return true;
            std::this_thread::sleep_for(milliseconds(1));
        }
        return false;
    }

    void Press(const std::string& control) {
        Do([&] { ::Press(control); });
        Pass(0.25f);
    }
    /// In place of what the field holds.
    void Type(const std::string& field, const std::string& text) {
        Do([&] {
            ::Press(field);
            Typing::Current().Field()->SetText("");
            Typing::Current().Type(text);
            Typing::Current().Press(PanelKey::Enter);
        });
    }

    bool Shows(const std::string& text) {
        return Holds([&] { return IsShown(text); });
    }
    /// The paths of all that doesn't fit on a panel, one a line.
    std::string Misfits() {
        std::string paths;
        Do([&] {
            for (const Ref<Canvas>& canvas : FindAll<Canvas>())
                for (const std::string& path : ::Misfits(canvas->object))
                    paths += path + "\n";
        });
        return paths;
    }
    bool ComesToShow(const std::string& text) {
        return Awaits([&] { return IsShown(text); });
    }
    bool Holds(const std::function<bool()>& condition) {
        bool holds = false;
        Do([&] { holds = condition(); });
        return holds;
    }

private:
    static constexpr float Frame = 0.05f;

    static bool IsShown(const std::string& text) {
        return std::ranges::any_of(FindAll<Text>(),
                                   [&](const Ref<Text>& shown) { return shown->Get() == text; });
    }
};
