/*
 * Checks that options outlive the component that set them. One editor object sets and is
 * destroyed, then a second one is created in the same game and must load equal values.
 */
#include "game/editor/things/EditorOptions.h"

#include <gtest/gtest.h>

#include "game/testing/ManagedGame.h"

namespace {

TEST(EditorOptions, AreTheSameOnTheNextMap) {
    // Not one is as it was at first, but for the lock of all things, which ends with the work on a map.
    constexpr EditorOptions::Record Wanted{.gridVisible = true,
                                           .snapToGrid = true,
                                           .gridSize = 0.05f,
                                           .snapRotate = true,
                                           .snapDegrees = 11.25f,
                                           .snapObjects = false,
                                           .uniformScaling = false,
                                           .fastClone = true,
                                           .usesGravity = false,
                                           .occlusionsLocked = true,
                                           .autoSave = false,
                                           .autoBakeLights = false,
                                           .slowWalk = false,
                                           .addedHeight = 0.25f,
                                           .showPlatform = true,
                                           .showWalkable = true,
                                           .advancedMode = false};
    ManagedGame game;
    game.Start();
    game.Do([&] {
        const Ref<SceneObject> editor = CreateEmpty("Editor");
        // Set writes only fields that differ from the record. A new option should be given a value
        // here that isn't its default, or the test would pass without its being stored.
        editor->Add<EditorOptions>()->Set(Wanted);
        editor->Destroy();
    });
    game.Step();
    // The comparison is exact for numbers too, so 0.05 must come back unchanged. The lock is left
    // at false in Wanted.
    game.Do([&] { EXPECT_EQ(CreateEmpty("Editor")->Add<EditorOptions>()->Now(), Wanted); });
}

}  // namespace
