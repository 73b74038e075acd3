/*
 * Checks the pieces of a miniature made from the real content: their order, the ground's mesh and
 * the models on it, and that a place without ground gives none.
 */
#include "game/menu/campaign/Miniature.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <future>

namespace {

/// As the table has it made: on a thread that no game is on.
Miniature Made(const std::string& sceneName) {
    // Waiting for the result also brings an exception from that thread into the test.
    return std::async(
               std::launch::async,
               [=] { return Miniature::Of({.sceneName = sceneName, .contentFolder = CONTENT_FOLDER}); })
        .get();
}

TEST(Miniatures, HaveTheGroundOfTheirLevelAndWhatStandsOnIt) {
    const std::vector<Miniature::Piece> pieces = Made("Desert").pieces;
    ASSERT_FALSE(pieces.empty());
    EXPECT_FALSE(pieces[0].above);
    // A second piece without a parent fails here too, since value() throws for it.
    for (std::size_t i = 1; i < pieces.size(); ++i)
        EXPECT_LT(pieces[i].above.value(), i);
    const auto ground = std::ranges::find(pieces, "Ground", &Miniature::Piece::name);
    ASSERT_LT(ground + 1, pieces.end());
    // The parts of the ground's mesh follow right behind its own piece, before its children, so
    // the next one is the first part.
    EXPECT_FALSE(ground[1].mesh.value().corners.empty());
    EXPECT_FALSE(ground[1].dress.material.IsNone());
    EXPECT_GT(std::ranges::count_if(pieces, [](const auto& piece) { return piece.model.has_value(); }), 10);
}

TEST(Miniatures, AreEmptyForAPlaceWithoutGround) {
    EXPECT_TRUE(Made("MainMenu").pieces.empty());
}

}  // namespace
