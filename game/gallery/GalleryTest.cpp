#include <gtest/gtest.h>

#include "engine/content/Scenes.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Classes.h"
#include "game/gallery/Classes.h"
#include "game/gallery/Porter.h"
#include "game/gallery/Store.h"

namespace {

/// A game that has loaded a gallery scene.
struct Show {
    explicit Show(const char* scene) {
        game.log.Written.Listen([](const LogEntry& entry) {
            if (entry.level == LogLevel::Error)
                ADD_FAILURE() << entry.text;
        });
        game.Do([&] { game.scenes.Load(scene); });
    }
    static GameSettings Settings(const std::string& data) {
        GameSettings settings;
        AddScenery(settings.classes);
        AddGalleryClasses(settings.classes);
        settings.contentFolder = CONTENT_FOLDER;
        settings.dataFolder = data;
        return settings;
    }

    /// Where everything stands, exactly.
    std::string State() {
        std::string state;
        game.Do([&] {
            for (const Scene* scene : game.scenes.All())
                for (const Ref<SceneObject>& object : scene->Roots()) {
                    const Vector3 at = object->transform.Position();
                    char text[200];
                    std::snprintf(text, sizeof(text), "%s %a %a %a\n", object->Path().c_str(), at.x, at.y, at.z);
                    state += text;
                }
        });
        return state;
    }

    TemporaryFolder data;
    Game game{Settings(data.Path())};
};

TEST(Gallery, TheGroundRunsTheSameInThreeGamesAtOnce) {
    Show shows[3]{Show("gallery/ground"), Show("gallery/ground"), Show("gallery/ground")};
    for (int frame = 0; frame < 60 * 90; ++frame)
        for (Show& show : shows)
            show.game.Step(1 / 90.0f);
    shows[0].game.Do([] {
        // Two flights bring eight crates, and three porters need no more than a minute for them.
        EXPECT_GE(FindFirst<Store>()->Received(), 6);
        EXPECT_EQ(FindAll<Porter>().size(), 3u);
    });
    EXPECT_EQ(shows[0].State(), shows[1].State());
    EXPECT_EQ(shows[0].State(), shows[2].State());
}

}  // namespace
