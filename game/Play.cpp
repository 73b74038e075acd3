#include "game/Play.h"

#include <chrono>
#include <random>
#include <thread>

#include "engine/content/Scenes.h"
#include "engine/voice/VoiceChat.h"
#include "game/Classes.h"
#include "game/Options.h"
#include "game/PlayerFolder.h"
#include "game/Station.h"
#include "game/foundation/utilities/Dice.h"
#include "game/online/WebApi.h"

namespace {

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

}  // namespace

int Play(const Options& options) {
    const PlayerFolder folder;
    const GameSettings settings{.classes = AllClasses(),
                                .contentFolder = CONTENT_FOLDER,
                                .dataFolder = folder.Path(),
                                .isPaced = true};
    Station station(settings, options.width, options.height);

    bool isLoaded = false;
    station.game.Do([&] {
        *dice = Random(std::random_device()());
        *WebApi::isPlayed = true;
        voiceChat->openMicrophone = ChooseMicrophone(options.microphone);
        isLoaded = station.game.scenes.Load(options.scene);
    });
    for (Pace pace; isLoaded && !station.IsClosed();) {
        const bool hasWaited = station.AwaitFrame();
        station.Step(pace.Next(!hasWaited));
    }
    return isLoaded ? 0 : 1;
}
