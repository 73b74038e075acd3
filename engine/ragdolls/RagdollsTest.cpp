/*
 * Lets two differently built creatures collapse out of a walk, lie still and rise, on a real floor
 * with real physics. Each gets its own game with its model copied in. The heights and bone lengths
 * taken just after Fall, before the next step, are what the later checks compare with.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/animation/Animator.h"
#include "engine/animation/Classes.h"
#include "engine/animation/Skeleton.h"
#include "engine/content/Content.h"
#include "engine/objects/Create.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Classes.h"
#include "engine/physics/RigidBody.h"
#include "engine/ragdolls/Classes.h"
#include "engine/ragdolls/Ragdoll.h"
#include "engine/ragdolls/SolidGround.h"
#include "engine/testing/TestGame.h"

namespace {

ClassList Classes() {
    ClassList classes;
    AddAnimationClasses(classes);
    AddPhysicsClasses(classes);
    AddRagdollClasses(classes);
    return classes;
}

TEST(Ragdolls, FallAndRise) {
    for (const std::string model : {"brute", "scorpion"}) {
        SCOPED_TRACE(model);
        TestGame game(Classes());
        game.Write("layers.json", R"({"Ground": 12})");
        // Writing a file creates the folder, which copy wouldn't do by itself.
        game.Write("models/none", "");
        std::filesystem::copy(std::string(CONTENT_FOLDER) + "/models/" + model + ".glb",
                              game.Get().content.PathOf("models/" + model + ".glb"));
        Ref<SceneObject> creature;
        Ref<Skeleton> skeleton;
        Ref<Ragdoll> ragdoll;
        Ref<Ground> ground;
        game.Do([&] {
            // One metre thick with its middle at -0.5, so its top is at height 0.
            const Ref<SceneObject> floor = CreateEmpty("Floor", {.position = Vector3{0, -0.5f, 0}});
            // The number that layers.json calls "Ground".
            floor->layer = 12;
            floor->transform.SetLocalScale({100, 1, 100});
            floor->Add<BoxCollider>();
            creature = CreateEmpty("Creature", {.rotation = Quaternion::Euler(0, 40, 0)});
            skeleton = creature->Add<Skeleton>();
            skeleton->model = {model};
            creature->Add<Animator>()->Play("walk");
            ragdoll = creature->Add<Ragdoll>();
            ground = creature->Add<SolidGround>();
        });
        game.Run(0.3f);
        game.Do([&] {
            // The floor is 1 metre below this point, so a reach of 2 finds it and 0.9 doesn't. A
            // failed assertion leaves only this lambda, before the result is used and before Fall.
            ASSERT_TRUE(ground->Below({3, 1, 3}, 2));
            EXPECT_NEAR(ground->Below({3, 1, 3}, 2)->point.y, 0, 1e-3f);
            EXPECT_FALSE(ground->Below({3, 1, 3}, 0.9f));
            ragdoll->Fall();
        });
        const int bone = skeleton->Find(model == "brute" ? "chest" : "head");
        const float height = skeleton->Position(bone).y;
        const std::vector<Bone>& bones = skeleton->Model().bones;
        std::vector<float> lengths;
        // Starts at 1 because the first bone has no parent; the length of bone i is therefore at i
        // - 1.
        for (std::size_t i = 1; i < bones.size(); i++)
            lengths.push_back(Distance(skeleton->Position(int(i)), skeleton->Position(bones[i].parent)));

        float highest = 0, fastest = 0;
        // The extremes are gathered over all 720 steps, since a limb could be flung away and be
        // back by the end.
        for (int i = 0; i < 90 * 8; i++) {
            game.Step();
            for (const Ref<RigidBody>& body : ragdoll->Bodies()) {
                highest = std::max(highest, body->transform.Position().y);
                fastest = std::max(fastest, body->Velocity().Length());
            }
        }
        EXPECT_LT(skeleton->Position(bone).y, height * 0.75f) << "it lies";
        EXPECT_LT(highest, 4.5f);
        EXPECT_LT(fastest, 15) << "nothing explodes";
        for (std::size_t i = 1; i < bones.size(); i++) {
            EXPECT_GT(skeleton->Position(int(i)).y, -0.3f) << bones[i].name << " is in the ground";
            // Joints give a little under load, hence 10 centimetres of leeway.
            EXPECT_NEAR(Distance(skeleton->Position(int(i)), skeleton->Position(bones[i].parent)),
                        lengths[i - 1], 0.1f)
                << bones[i].name << " was torn off";
        }
        const Vector3 place = skeleton->Position(bone);
        game.Run(1);
        // Exact equality is meant: it holds once the bodies are frozen, whereas drag alone would
        // let them creep.
        EXPECT_EQ(skeleton->Position(bone), place) << "it lies still";

        game.Do([&] { ragdoll->Rise(); });
        game.Step();
        EXPECT_TRUE(creature->GetAllBelow<RigidBody>().empty());
        // The walk goes on from another moment than before, so the height only has to be close.
        EXPECT_NEAR(skeleton->Position(bone).y, height, 0.3f);
    }
}

}  // namespace
