/*
 * Loads each scene whose file mentions baked ways into a game of its own, and expects its walk
 * areas to have used what was stored rather than baked anew.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <iterator>

#include "engine/content/Content.h"
#include "engine/objects/Find.h"
#include "engine/content/Scenes.h"
#include "engine/paths/WalkArea.h"
#include "game/testing/WholeGame.h"

namespace {

TEST(Ways, AreReadAndNotBakedAsALevelBegins) {
    WholeGame any;
    const Content& content = any.Get().content;
    for (const auto& [name, file] : content.Scenes()) {
        std::ifstream text(file);
        // Searching the text first spares starting a game for scenes that have nothing stored.
        if (std::string(std::istreambuf_iterator<char>(text), {}).find("\"baked\"") == std::string::npos)
            continue;
        // A new game each time keeps out areas of earlier scenes.
        WholeGame game;
        game.Do([&] {
            ASSERT_TRUE(Game::Current()->scenes.Load(name));
            for (const Ref<WalkArea>& area : FindAll<WalkArea>())
                if (!area->baked.IsNone())
                    EXPECT_EQ(area->CountBaked(), 0)
                        << "Something solid in " << name << " has changed. To mend it: ./play --bake " << name;
        });
    }
}

}  // namespace
