/*
 * Checks that guns, launchers and tools lie close to the palm of the hand that holds them, and
 * that a gun goes back to its old place in the first hand once the second lets go. The gap is
 * measured from the middle of the body's hand to the triangles of the weapon's mesh, as its bones
 * place them at that moment. Each weapon gets a Range of its own, which plays scripted moves of
 * the hands. Readings are taken inside the game through Do or Ask, as they go by the player's rig
 * there.
 */
#include <algorithm>
#include <limits>

#include "engine/animation/Skeleton.h"
#include "engine/models/ModelFile.h"
#include "game/weapons/TestCatalogue.h"
#include "game/weapons/parts/VRSecondHeld.h"

namespace {

/// From the middle between wrist and knuckles to the skin of the palm.
constexpr float HalfHand = 0.011f;
// With HalfHand added, the middle of the hand has to be between 0.011 and 0.031 metres from the
// gun.
constexpr float WidestGap = 0.02f;

/// Metres from a point to the skin of a model, as that is bent now.
float DistanceTo(Skeleton& model, Vector3 point) {
    // Points tried on a triangle are less than this apart along its sides, so the result can
    // exceed the true distance by less than 3 mm and is never below it.
    constexpr float Spacing = 0.003f;
    const Mesh mesh = ReadModelFile(std::string(CONTENT_FOLDER) + "/" + model.model.File(), 1);
    const std::vector<Matrix> places = model.MeshPlaces();
    const auto corner = [&](std::size_t i) {
        const std::uint32_t place = mesh.corners[i];
        // A mesh without holds is rigid and follows its first place. Otherwise a point follows the
        // first bone listed for it, with no blending of several.
        const int bone = mesh.holds.empty() ? 0 : mesh.holds[place].bones[0];
        return model.transform.PointToWorld(places[bone].Point(mesh.positions[place]));
    };
    // With no triangles this value is returned as it is, and the caller's upper limit fails.
    float nearest = std::numeric_limits<float>::max();
    for (std::size_t i = 0; i < mesh.corners.size(); i += 3) {
        const Vector3 first = corner(i), along = corner(i + 1) - first, across = corner(i + 2) - first;
        // The longest side sets the steps: 10 mm gives 1 + 3 = 4, so points 2.5 mm apart. The
        // added 1 also keeps a triangle without size from dividing by zero.
        const int steps =
            1 + int(std::max({along.Length(), across.Length(), (along - across).Length()}) / Spacing);
        // Since a and b together never exceed steps, the points stay on the triangle, its corners
        // and sides included. Four steps make 15 points.
        for (int a = 0; a <= steps; ++a)
            for (int b = 0; b <= steps - a; ++b)
                nearest = std::min(nearest, Distance(point, first + along * (float(a) / float(steps)) +
                                                                across * (float(b) / float(steps))));
    }
    return nearest;
}

/// Between the palm of a hand of the player's body and that gun.
float GapOfPalm(VRInteractableItem& gun, const std::string& side) {
    Skeleton& body = *ZelvorPlayerController::instance->LocalAvatar->Get<Skeleton>();
    const Vector3 middle =
        Blend(body.Position(body.Find("Hand" + side)), body.Position(body.Find("Middle1" + side)), 0.5f);
    // Negative if the middle of the hand is nearer to the gun than the hand is thick: 8 mm away
    // gives -3 mm, and the palm counts as sunk into the gun.
    return DistanceTo(*gun.object.Get<Skeleton>(), middle) - HalfHand;
}

}  // namespace

TEST(HeldGuns, LieInThePalmsOfAllHandsThatHoldThem) {
    for (const auto& weapon : WeaponsOfTypes({"Gun", "Launcher", "Tool"})) {
        const std::string& id = weapon.id;
        Range range(Story::Gear::Headset, id);
        // The first argument names the hand whose item is measured, the second the palm to measure
        // from. They differ while the left hand merely supports a gun that belongs to the right.
        const auto expectInPalm = [&](bool isLeftHolding, const std::string& side) {
            range.player.game.Do([&] {
                const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
                const Ref<VRInteractableItem> gun = (isLeftHolding ? rig.LeftHand : rig.RightHand)->heldItem;
                // A failure here leaves the inner function before the null gun is used; the moves
                // that follow are still played.
                ASSERT_TRUE(gun) << id << side;
                const float gap = GapOfPalm(*gun, side);
                EXPECT_GT(gap, 0) << id << side;
                EXPECT_LT(gap, WidestGap) << id << side;
            });
        };
        ASSERT_TRUE(range.Draws());
        ASSERT_TRUE(range.Plays("wait 0.3"));
        expectInPalm(false, ".R");
        if (weapon.type == "Tool")
            continue;

        // On the pistol it lies around the first hand.
        if (id != "AK5") {
            // Where the second hand goes depends on the weapon, so the name of the grip is asked
            // of the gun itself.
            const std::string grip =
                range.player.Ask([] { return Range::Held()->secondHeld->object.Name(); });
            ASSERT_TRUE(range.Plays(range.LeftHandAt(grip) + "hold LeftGrip \n wait 0.4"));
            EXPECT_TRUE(range.player.Ask([] { return Range::Held()->usingSecondHeld; })) << id;
            expectInPalm(false, ".L");
            ASSERT_TRUE(range.Plays("release LeftGrip"));
        }
        // The right hand gives the gun up and the left takes it from "Right bottom". Should that
        // fail, heldItem of the left hand is null and the next check reports it.
        ASSERT_TRUE(range.Plays(R"(tap RightGrip
                                   hand right 0.4,-0.2,0.3
                                   wait 1
                                   reach "Right bottom" left
                                   tap LeftGrip
                                   hand left -0.15,-0.2,0.3
                                   wait 0.4)"));
        expectInPalm(true, ".L");
    }
}

TEST(HeldGuns, StayWithTheFirstHandWhenTheSecondLetsGo) {
    for (const auto& weapon : WeaponsOfTypes({"Gun", "Launcher"})) {
        SCOPED_TRACE(weapon.id);
        Range range(Story::Gear::Headset, weapon.id);
        ASSERT_TRUE(range.Draws());
        ASSERT_TRUE(range.Plays("wait 0.3"));
        // Place and turn of the gun as seen from the right hand, so that moving the hand as a
        // whole changes neither.
        const auto inFirstHand = [&] {
            return range.player.Ask([] {
                const Transform& hand = ZelvorPlayerController::instance->RightHand->transform;
                const Transform& gun = Range::Held()->item->transform;
                return std::pair(hand.PointToLocal(gun.Position()),
                                 hand.Rotation().Inverse() * gun.Rotation());
            });
        };
        const auto [place, turn] = inFirstHand();
        const std::string grip = range.player.Ask([] { return Range::Held()->secondHeld->object.Name(); });
        ASSERT_TRUE(range.Plays(range.LeftHandAt(grip) + "hold LeftGrip \n wait 0.2"));
        // Without this the test would also pass if the left hand had never taken hold.
        ASSERT_TRUE(range.player.Ask([] { return Range::Held()->usingSecondHeld; }));
        // The left hand moves before it lets go, so the gun is first drawn out of its old
        // direction and has something to return from.
        ASSERT_TRUE(range.Plays(
            "hand left -0.1,-0.3,0.5 \n release LeftGrip \n hand left -0.3,-0.4,0.3 \n wait 0.4"));
        EXPECT_FALSE(range.player.Ask([] { return Range::Held()->usingSecondHeld; }));
        const auto [after, turned] = inFirstHand();
        EXPECT_LT(Distance(after, place), 0.005f);
        EXPECT_LT(Angle(turned, turn), 1);
    }
}
