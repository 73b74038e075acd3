/*
 * Loads the scene "gallery/bodies" and checks, at chosen moments of one continuous run, that each
 * of its shows takes place. The times add up: the first looks come after 2.9, 3.9, 5.5 and 8.5
 * seconds, then 20 looks follow within 5 seconds, and the last comes 20 seconds later. To change
 * one `Run` is therefore to shift every check after it.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/animation/Skeleton.h"
#include "engine/content/Scenes.h"
#include "engine/objects/Find.h"
#include "engine/physics/RigidBody.h"
#include "game/gallery/bodies/Rounds.h"
#include "game/testing/WholeGame.h"

namespace {

Vector3 PlaceOf(const char* name) {
    return FindByName(name)->transform.Position();
}

Vector3 BoneOf(const char* name, const char* bone) {
    const Ref<Skeleton> skeleton = FindByName(name)->Get<Skeleton>();
    return skeleton->Position(skeleton->Find(bone));
}

TEST(GalleryOfBodies, AllThatItShowsHappens) {
    WholeGame game;
    game.Do([&] { game.Get().scenes.Load("gallery/bodies"); });

    game.Run(2.9f);
    game.Do([] { EXPECT_GT(BoneOf("Falling droid(Clone)", "Head").y, 2.8f); });
    game.Run(1);
    game.Do([] {
        EXPECT_TRUE(FindByName("Crate 3a")->Get<RigidBody>()->IsAsleep());
        EXPECT_NEAR(PlaceOf("Crate 3a").y, 1.5f, 0.1f);
    });
    game.Run(1.6f);
    game.Do([] {
        EXPECT_NEAR(PlaceOf("Load").y, 2.6f, 0.1f);
        EXPECT_LT(Distance(BoneOf("Walker", "Hand.L"), PlaceOf("Handle")), 0.05f);
    });
    game.Run(3);
    game.Do([] {
        // The crate lay asleep at about 1.5 before, so a height below 1.3 shows that it has left
        // its place.
        EXPECT_LT(PlaceOf("Crate 3a").y, 1.3f);
        EXPECT_NEAR(BoneOf("Falling droid(Clone)", "Head").y, 0.3f, 0.3f);
        EXPECT_GE(FindByName("Walker")->Get<Rounds>()->Arrivals(), 2);
    });

    // The gate has closed by now, on the last of the herd.
    int around = 0;
    // Places are taken in the space of the wall. Within 0.3 across and 6.9 along, a runner would
    // be inside it; within 1 across but beyond 6.9, it is passing an end.
    for (int look = 0; look < 20; ++look) {
        game.Run(0.25f);
        game.Do([&] {
            for (const Ref<Rounds>& runner : FindAll<Rounds>()) {
                const Vector3 place =
                    FindByName("Wall")->transform.PointToLocal(runner->transform.Position());
                EXPECT_FALSE(std::abs(place.x) < 0.3f && std::abs(place.z) < 6.9f) << "in the wall";
                around +=
                    std::abs(place.x) < 1 && std::abs(place.z) > 6.9f && runner->object.Name() != "Walker";
            }
        });
    }
    // These are sightings, not creatures: one that is at the end during three looks counts three
    // times.
    EXPECT_GT(around, 20);

    game.Run(20);
    game.Do([] {
        const auto hasCrossed = [](const Ref<Rounds>& runner) { return runner->Arrivals() > 0; };
        // A herd of 10 by 10 and the walker make 101, each with at least one stop reached.
        EXPECT_EQ(std::ranges::count_if(FindAll<Rounds>(), hasCrossed), 101);
    });
}

}  // namespace
