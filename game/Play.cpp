/*
 * Opens the player's folder, builds the station with its game, adds a script if one is named,
 * loads the first scene and steps frames until the window closes or the script is over. The locals
 * are destroyed in reverse: the script before the station whose game it refers to, and the folder
 * last, so its lock outlasts the game.
 */
#include "game/Play.h"

#include <optional>
#include <random>

#include "engine/paths/Paths.h"
#include "engine/scenery/GameScreen.h"
#include "engine/voice/VoiceChat.h"
#include "game/Classes.h"
#include "game/FirstScene.h"
#include "game/Options.h"
#include "game/PlayScript.h"
#include "game/PlayerFolder.h"
#include "game/Station.h"
#include "game/foundation/travel/TitleScreen.h"
#include "game/foundation/utilities/Dice.h"
#include "game/online/opponents/NotificationsController.h"
#include "game/online/service/WebApi.h"
#include "game/player/flat/FlatKeys.h"

int Play(const Options& options) {
    const PlayerFolder folder;
    const GameSettings settings{.classes = AllClasses(),
                                .contentFolder = CONTENT_FOLDER,
                                .dataFolder = folder.Path(),
                                .isPaced = true};
    Station station(settings, options.width, options.height);

    std::optional<PlayScript> script;
    if (!options.script.empty())
        script.emplace(station.game, options);

    bool isLoaded = false;
    // All of this is set before LoadFirstScene, so that the first scene already finds it. With a
    // script, the three flags that share a line become false.
    station.game.Do([&] {
        *dice = Random(std::random_device()());
        *WebApi::isPlayed = true;
        *FlatKeys::pausesUnattended = *TitleScreen::awaitsKey = *NotificationsController::isWanted = !script;
        Paths::instance->waitsForTiles = false;
        gameScreen->spreadsLoading = true;
        voiceChat->openMicrophone = ChooseMicrophone(options.microphone);
        isLoaded = LoadFirstScene(options.scene);
    });
    while (isLoaded && !station.IsClosed() && !(script && script->IsOver())) {
        station.AwaitFrame();
        station.Step();
    }
    // Without a first scene no frame is run, and a script gets no say in the exit code.
    if (!isLoaded)
        return 1;
    return script ? script->ExitCode() : 0;
}
