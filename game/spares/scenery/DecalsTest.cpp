/*
 * Tests CreateDecalMesh on two boxes that form a ledge at x = 0. AddDecal sets up a marker 5 units
 * up that casts straight down, and SquaresOf counts what its decal shows. A full decal has 11 by
 * 11 squares, 121; one torn along the ledge loses a column and has 110.
 */
#include <gtest/gtest.h>

#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/physics/BoxCollider.h"
#include "game/spares/scenery/CreateDecalMesh.h"
#include "game/testing/WholeGame.h"

namespace {

/// Ground at height 0 left of the middle, and 1.5 m lower to the right.
class Ledge : public testing::Test {
protected:
    Ledge() {
        game.Do([] {
            // The boxes are 10 high, so their tops lie at -5 + 5 = 0 and -6.5 + 5 = -1.5.
            for (const Vector3 middle : {Vector3{-10, -5, 0}, Vector3{10, -6.5f, 0}}) {
                const Ref<SceneObject> ground = CreateEmpty("Ground", {.position = middle});
                ground->transform.SetLocalScale({20, 10, 20});
                ground->Add<BoxCollider>();
            }
        });
    }

    static Ref<CreateDecalMesh> AddDecal(float x, const std::function<void(CreateDecalMesh&)>& set) {
        // The fields are set in prepare because the decal is laid as soon as it is enabled, and
        // needs possibleDecals then.
        const auto prepare = [&](SceneObject& object) {
            CreateDecalMesh& decal = *object.Add<CreateDecalMesh>();
            decal.possibleDecals = {Template("Soot mark")->Get<Decal>()};
            decal.raycastingOptions.castDirection = -Vector3::Up;
            decal.justSpawnOnce = false;
            set(decal);
        };
        return CreateEmpty("Marker", {.position = Vector3{x, 5, 0}, .prepare = prepare})
            ->Get<CreateDecalMesh>();
    }

    static int SquaresOf(const Decal& decal) {
        int shown = 0;
        // One index walks the grid row by row: with 11 squares a side, 13 is column 2 of row 1. A
        // decal without corners counts as 0.
        for (int square = 0; square < decal.squares * decal.squares && !decal.Corners().empty(); ++square)
            shown += decal.ShowsSquare(square % decal.squares, square / decal.squares);
        return shown;
    }

    WholeGame game;
};

TEST_F(Ledge, ADecalTearsAtAHighStepOrStaysAway) {
    using enum RaycastingOptions::UnplacedTriangleModes;
    // At -0.1 the corners reach from -0.6 to 0.4, so one column of squares spans the ledge, and
    // its step of 1.5 exceeds the default maxVariance of 1. With a reach of 1 the mode decides
    // what becomes of the corners over the lower ground.
    const std::tuple<float, RaycastingOptions::UnplacedTriangleModes, float, int> cases[] = {
        {-5, removeTriangle, 12, 121},
        {-0.1f, removeTriangle, 12, 110},
        {-0.1f, hideEntireDecal, 1, 0},
        {-0.1f, hoverAtMidDistance, 1, 121},
        {-0.1f, hoverAtUpDistance, 1, 110}};
    game.Do([&] {
        for (const auto& [x, mode, reach, squares] : cases) {
            const Ref<CreateDecalMesh> decal = AddDecal(x, [&](CreateDecalMesh& it) {
                it.raycastingOptions.unplacedTriangleMode = mode;
                it.raycastingOptions.decalMaxRange = reach;
            });
            EXPECT_EQ(SquaresOf(*decal->meshObject), squares) << x << " " << int(mode);
        }
    });
}

TEST_F(Ledge, PooledDecalsTakeANewShapeAtEachPlaceAndExpire) {
    Ref<CreateDecalMesh> caster;
    game.Do([&] {
        caster = AddDecal(-0.1f, [](CreateDecalMesh& it) {
            it.mode = CreateDecalMesh::Modes::decalCaster;
            it.decalCasterOptions = {
                .limitSpawns = true, .spawnNum = 2, .despawnWithTime = true, .duration = 1};
        });
        // Called directly, castDecal does not wait for the interval between throws.
        caster->castDecal(true, -Vector3::Up);
        EXPECT_EQ(SquaresOf(*caster->spawnList[0]->meshObject), 110);
        caster->transform.SetPosition({5, 5, 0});
        caster->castDecal(true, -Vector3::Up);
        // The second cast fills the pool of two, so this third one takes the first decal again and
        // lays it on flat ground.
        caster->castDecal(true, -Vector3::Up);
        ASSERT_EQ(caster->spawnList.size(), 2u);
        const Decal& first = *caster->spawnList[0]->meshObject;
        EXPECT_EQ(SquaresOf(first), 121);
        // A corner of a decal 1 by 1 lies about 0.707 from its middle, just within 0.72.
        EXPECT_LT(Distance(first.transform.PointToWorld(first.Corners()[0].position), {5, -1.5f, 0}), 0.72f);
    });
    // Longer than the duration of 1 second, so both decals have switched themselves off and are no
    // longer found.
    game.Run(1.1f);
    game.Do([] { EXPECT_TRUE(FindAll<Decal>().empty()); });
}

}  // namespace
