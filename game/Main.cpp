/*
 * Reads the command line and carries out the one task it asks for: running a scene without a
 * window, checking the content, baking walk areas, drawing a picture or playing. All but playing
 * use a TrialGame, which steps at a fixed rate and normally leaves no data behind. Tasks report
 * failure by an exit code of 1 or by an exception that main turns into 1; options that can't be
 * read give 2. Errors logged by the game also make a run without a script, a check or a picture
 * fail.
 */
#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/content/Scenes.h"
#include "engine/content/Templates.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/network/Network.h"
#include "engine/network/ViewIdCheck.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Canvas.h"
#include "engine/paths/WalkArea.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/GameScreen.h"
#include "engine/scenery/Sun.h"
#include "game/Classes.h"
#include "game/FirstScene.h"
#include "game/GameView.h"
#include "game/NameCheck.h"
#include "game/Options.h"
#include "game/Pace.h"
#include "game/Play.h"
#include "game/PlayScript.h"

namespace {

constexpr int FrameRate = 90;

/// A game whose data is gone afterwards, so that every run is the same and no player's progress is touched,
/// unless it is given a folder to go on with.
class TrialGame {
public:
    explicit TrialGame(const std::string& folder = "")
        : game(Settings(folder.empty() ? data.Path() : folder)) {}

    // Steps are of equal length however slow the machine is. Time is rounded to whole frames: 0.5
    // seconds are 45 of them, 0.001 seconds none.
    void Run(float seconds) {
        for (long frames = std::lround(seconds * FrameRate); frames > 0; --frames)
            game.Step(1.0f / FrameRate);
    }
    int Errors() const { return game.log.Count(LogLevel::Error); }

private:
    // Static, since it is called while the game is still to be constructed.
    static GameSettings Settings(const std::string& dataFolder) {
        GameSettings settings{.contentFolder = CONTENT_FOLDER, .dataFolder = dataFolder};
        settings.classes = AllClasses();
        return settings;
    }

    // Must stay above the game. Members are constructed in this order and destroyed in reverse, so
    // the folder is there before the game asks for its path and goes only after the game has
    // closed.
    TemporaryFolder data;

public:
    Game game;
};

int RunHeadless(const Options& options) {
    TrialGame trial;
    Game& game = trial.game;
    bool isLoaded = false;
    game.Do([&] { isLoaded = LoadFirstScene(options.scene); });
    if (!isLoaded)
        return 1;

    const auto start = std::chrono::steady_clock::now();
    trial.Run(options.seconds);
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    std::printf("%.1f game seconds in %.2f s, %d frames, %d errors\n", game.clock.RealNow(), taken.count(),
                game.clock.Frame(), trial.Errors());
    // A run that reached its end still fails if anything was logged as an error.
    return trial.Errors() > 0;
}

// Unlike the other trials it can go on with a given data folder, and the script decides the exit
// code.
int RunScriptHeadless(const Options& options) {
    TrialGame trial(options.data);
    Game& game = trial.game;
    game.Do([&] {
        gameScreen->width = options.width;
        gameScreen->height = options.height;
    });
    // It tells the panels how large that is.
    const PlayScript script(game, options);
    bool isLoaded = false;
    game.Do([&] { isLoaded = LoadFirstScene(options.scene); });
    if (!isLoaded)
        return 1;

    // Alone, each step is 1/90 second whatever the clock says, so a script repeats exactly and can
    // run faster than real time. Online, or while connecting, it waits for its turn and steps by
    // the measured seconds.
    for (Pace pace; !script.IsOver();) {
        // Other players live by the clock.
        bool isAlone = true;
        game.Do([&] { isAlone = !network->Client().IsOnline() && !network->Client().IsConnecting(); });
        if (!isAlone)
            pace.Await(FrameRate);
        const float seconds = pace.Begin();
        game.Step(isAlone ? 1.0f / FrameRate : seconds);
    }
    return script.ExitCode();
}

// Nothing here looks at single results: whatever is wrong is logged, and the number of errors
// decides in the end.
int CheckContent() {
    TrialGame trial;
    Game& game = trial.game;
    game.Do([&] {
        for (const auto& [name, file] : game.content.Templates())
            game.templates.Find(name);
        // One checker goes through all scenes, so it can compare them with each other.
        ViewIdCheck viewIds;
        for (const auto& [name, file] : game.content.Scenes())
            viewIds.Check(name, game.scenes.Check(name));
        const NameCheck names(game.content);
        names.CheckContent();
        // The sources have to lie beside the content folder for this.
        names.CheckCode(CONTENT_FOLDER "/../game");
    });
    std::printf("%zu scenes and %zu templates, %d errors\n", game.content.Scenes().size(),
                game.content.Templates().size(), trial.Errors());
    return trial.Errors() > 0;
}

int BakeWays(const Options& options) {
    TrialGame trial;
    int count = 0;
    trial.game.Do([&] {
        if (!trial.game.scenes.Load(options.scene))
            throw std::runtime_error("Nothing was baked.");
        // Areas that name no file are passed over. If that leaves none at all it is an error, so
        // that a forgotten field doesn't look like success.
        for (const Ref<WalkArea>& area : FindAll<WalkArea>())
            if (!area->baked.IsNone()) {
                area->BakeFile();
                std::printf("Wrote content/%s\n", area->baked.File().c_str());
                ++count;
            }
    });
    if (count == 0)
        throw std::runtime_error("No WalkArea in " + options.scene + " names a file in its field \"baked\".");
    return 0;
}

/// Shows a template by itself, in the light of a clear day.
void Exhibit(const std::string& name) {
    // DrawPicture has already found that the name is no scene, so the message can rule out both.
    const Ref<SceneObject> original = Template(name);
    if (!original)
        throw std::runtime_error("There is no scene and no template called \"" + name + "\".");
    // Panels have keys for texts.
    Create(*Template("Languages"));
    Create(*original);
    CreateEmpty("Sun", {.rotation = Quaternion::Euler(40, 150, 0)})->Add<Sun>();
}

/// Of a template: the whole front of a panel, all else from a corner.
Options::View BestView(const SceneObject& original) {
    const Ref<Canvas> panel = original.Get<Canvas>();
    if (!panel)
        return {.from = {3, 2.5f, 6}, .at = {0, 1, 0}};
    // Steps back by the longer side in world units: a panel of 1920 by 1080 at a scale of 0.001 is
    // seen from z -1.92.
    const float units = std::max(panel->size.x, panel->size.y);
    return {.from = {0, 0, -units * original.transform.LocalScale().z}, .at = {}};
}

Ref<Camera> PlaceCamera(const Options::View& view) {
    const Ref<Camera> camera = CreateEmpty("Camera", {.position = view.from})->Add<Camera>();
    camera->transform.LookAt(view.at);
    return camera;
}

/// Two abreast. It tells how many triangles each of them sees.
Image DrawSheet(SceneView& view, const Options& options) {
    // A path that leads nowhere gives an empty list, and so the same error as an object without
    // cameras.
    const Ref<SceneObject> holder = FindByPath(options.cameras);
    const std::vector<Ref<Camera>> cameras =
        holder ? holder->GetAllBelow<Camera>() : std::vector<Ref<Camera>>();
    if (cameras.empty())
        throw std::runtime_error(options.scene + " has no cameras at " + options.cameras + ".");
    // Three cameras need 2 columns and 2 rows, a single one 1 and 1.
    const int count = static_cast<int>(cameras.size()), columns = std::min(count, 2), rows = (count + 1) / 2;
    Image sheet(columns * options.width, rows * options.height);
    for (int i = 0; i < count; ++i) {
        const Camera& camera = *cameras[static_cast<std::size_t>(i)];
        const Image picture = view.Picture(camera, options.width, options.height);
        // The first pair gets the rows with the highest y. With three pictures 360 high, the first
        // two start at y 360 and the third at 0.
        for (int y = 0; y < options.height; ++y)
            for (int x = 0; x < options.width; ++x)
                sheet.At(i % 2 * options.width + x, (rows - 1 - i / 2) * options.height + y) =
                    picture.At(x, y);
        std::printf("%s: %zu triangles\n", camera.object.Name().c_str(),
                    view.CountTriangles(camera, options.width, options.height));
    }
    return sheet;
}

int DrawPicture(const Options& options) {
    TrialGame trial;
    Game& game = trial.game;
    bool isScene = false;
    game.Do([&] {
        isScene = IsFirstScene(options.scene);
        if (isScene)
            LoadFirstScene(options.scene);
        else
            Exhibit(options.scene);
    });
    // The first frame completes what has been created.
    trial.Run(options.seconds + 1.0f / FrameRate);

    game.Do([&] {
        // A view from the command line goes first, then the scene's own camera, then one that
        // suits the template. It may stay empty when a sheet is asked for, since that has cameras
        // of its own.
        Ref<Camera> camera;
        if (options.view)
            camera = PlaceCamera(*options.view);
        else if (isScene)
            camera = FindFirst<Camera>();
        else
            camera = PlaceCamera(BestView(*Template(options.scene)));
        if (!camera && options.cameras.empty())
            throw std::runtime_error(options.scene +
                                     " has no camera. Say where to look with --from and --at.");

        // Declared before the view, and so destroyed after it.
        Renderer renderer;
        renderer.SetPlain(options.isPlain);
        const std::unique_ptr<SceneView> view = ViewGame(renderer);
        const Image picture = options.cameras.empty() ? view->Picture(*camera, options.width, options.height)
                                                      : DrawSheet(*view, options);
        std::ofstream file(options.picture, std::ios::binary);
        file << (options.picture.ends_with(".jpg") ? picture.ToJpeg(85) : picture.ToPng());
        // Flushing brings a full disk to light here, and a file that couldn't be opened fails this
        // too.
        if (!file.flush())
            throw std::runtime_error("The picture " + options.picture + " can't be written.");
    });
    return trial.Errors() > 0;
}

// If a text is missing or empty, inserting its buffer marks the output as failed, and so the exit
// code becomes 1.
int Explain() {
    for (const char* part : {"options", "steps"})
        std::cout << std::ifstream(std::string(CONTENT_FOLDER "/scripts/") + part + ".txt").rdbuf();
    return std::cout.flush() ? 0 : 1;
}

int Run(const Options& options) {
    // There is no default, so compilers can warn when a new task has no case.
    switch (options.task) {
        case Options::Task::Headless:
            return options.script.empty() ? RunHeadless(options) : RunScriptHeadless(options);
        case Options::Task::Check:
            return CheckContent();
        case Options::Task::Bake:
            return BakeWays(options);
        case Options::Task::Look:
            return DrawPicture(options);
        case Options::Task::Play:
            return Play(options);
    }
    return 1;
}

}  // namespace

int main(int count, char** arguments) {
    // Looked for before the options are read, so help comes even when other words are wrong.
    if (std::any_of(arguments + 1, arguments + count,
                    [](std::string_view word) { return word == "--help" || word == "-h"; }))
        return Explain();
    Options options;
    try {
        options = ReadOptions({arguments + 1, arguments + count});
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "%s ./play --help tells more.\n", error.what());
        // Tells a wrong command line apart from a task that failed.
        return 2;
    }
    try {
        return Run(options);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
