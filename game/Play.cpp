#include "game/Play.h"

#include <chrono>
#include <random>
#include <thread>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/content/Scenes.h"
#include "engine/input/GamePadInput.h"
#include "engine/input/GameWindow.h"
#include "engine/input/Visitor.h"
#include "engine/input/WindowInput.h"
#include "engine/look/SceneView.h"
#include "engine/objects/Find.h"
#include "engine/objects/SceneObject.h"
#include "engine/pointing/DeskPointer.h"
#include "engine/scenery/Camera.h"
#include "engine/sound/Ears.h"
#include "engine/sound/Loudspeakers.h"
#include "engine/sound/Sounds.h"
#include "engine/voice/VoiceChat.h"
#include "game/Classes.h"
#include "game/GameView.h"
#include "game/Options.h"
#include "game/PlayerFolder.h"
#include "game/foundation/utilities/Dice.h"
#include "game/online/WebApi.h"

namespace {

constexpr const char* FirstScene = "SceneLoader";

/// It goes with the game that it shows.
PerGame<std::unique_ptr<SceneView>> view;

/// Tells how long each frame takes, and lets none begin too early.
class Pace {
public:
    /// Waits for the next frame, unless something else has done so.
    float Next(bool wait) {
        using Time = std::chrono::steady_clock;
        constexpr std::chrono::microseconds shortest{1'000'000 / 90};
        if (wait)
            std::this_thread::sleep_until(before + shortest);
        const Time::time_point now = Time::now();
        return std::chrono::duration<float>(now - std::exchange(before, now)).count();
    }

private:
    std::chrono::steady_clock::time_point before = std::chrono::steady_clock::now();
};

GameSettings Settings(const std::string& dataFolder) {
    GameSettings settings{
        .contentFolder = CONTENT_FOLDER, .dataFolder = dataFolder, .isPaced = true, .pinnedFrameRate = 0};
    settings.classes = AllClasses();
    return settings;
}

/// Scenes that were not made to be played in can at least be visited.
void Visit() {
    const Ref<Camera> camera = FindFirst<Camera>();
    if (FindFirst<DeskPointer>())
        return;
    if (camera && !FindFirst<Visitor>())
        camera->object.Add<Visitor>();
    if (camera && !FindFirst<Ears>())
        camera->object.Add<Ears>();
}

}  // namespace

int Play(const Options& options) {
    const PlayerFolder folder;
    const auto window = std::make_shared<GameWindow>("Keltars", options.width, options.height);
    Renderer renderer(CONTENT_FOLDER "/models", window->Handle());
    Game game(Settings(folder.Path()));

    bool isLoaded = false;
    game.Do([&] {
        *dice = Random(std::random_device()());
        *gameWindow = window;
        *WebApi::isPlayed = true;
        *view = ViewGame(renderer);
        input->sources = {std::make_shared<WindowInput>(window), std::make_shared<GamePadInput>()};
        sounds->device = OpenLoudspeakers();
        voiceChat->openMicrophone = ChooseMicrophone(options.microphone);
        game.scenes.Loaded.Listen([](const Scene&, SceneMode) { Visit(); });
        isLoaded = game.scenes.Load(options.scene.empty() ? FirstScene : options.scene);
    });

    for (Pace pace; isLoaded && !window->IsClosed();) {
        window->Update();
        game.Do([&] {
            (*view)->width = window->Width();
            (*view)->height = window->Height();
        });
        game.Step(pace.Next(true));
    }
    return isLoaded ? 0 : 1;
}
