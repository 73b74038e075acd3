/*
 * Plays small scenes in a test game and checks by position, speed and sleep what bodies, joints,
 * colliders and the capsule mover do in them. A typical test builds its scene inside game.Do, lets
 * time pass with Run or Step, and looks at the result in another Do. The mover's tests need no
 * time to pass, since Move takes effect at once. Expected numbers follow from sizes and simple
 * mechanics, with tolerances for what the solver leaves over.
 */
#include "engine/content/Scenes.h"
#include "engine/objects/Find.h"
#include "engine/physics/BallJoint.h"
#include "engine/physics/CapsuleMover.h"
#include "engine/physics/Classes.h"
#include "engine/physics/FixedJoint.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SpringJoint.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class Bodies : public PhysicsWorld {};

TEST_F(Bodies, AStackOfCratesComesToRestAndSleeps) {
    std::vector<Ref<RigidBody>> crates;
    game.Do([&] {
        Ground();
        CreateEmpty("Land", {.position = Vector3{20, 0, -5}})->Add<MeshCollider>()->SetMesh(Field(10, 0));
        // Two stacks of six, with gaps of 5 cm: the centres start at 0.55, 1.6, 2.65 and so on,
        // and have to settle at 0.5, 1.5, 2.5.
        for (int i = 0; i < 12; ++i)
            crates.push_back(Crate({i < 6 ? 0.0f : 25.2f, 0.55f + static_cast<float>(i % 6) * 1.05f, 0}));
    });
    game.Run(6);
    game.Do([&] {
        for (std::size_t i = 0; i < crates.size(); ++i) {
            EXPECT_TRUE(crates[i]->IsAsleep()) << i;
            EXPECT_EQ(crates[i]->Velocity(), Vector3::Zero);
            EXPECT_NEAR(crates[i]->transform.Position().y, 0.5f + static_cast<float>(i % 6), 0.02f);
        }
        // What holds the stack goes, and it falls.
        crates.front()->object.Destroy();
    });
    game.Run(3);
    // This one slept at 1.5. It gets down to 0.5 only if losing its support wakes it.
    game.Do([&] { EXPECT_NEAR(crates[1]->transform.Position().y, 0.5f, 0.02f); });
}

TEST_F(Bodies, FastOnesDoNotPassThroughWalls) {
    std::vector<Ref<RigidBody>> thrown;
    game.Do([&] {
        // Without gravity they fly straight at the wall, however slow they are.
        physics->SetGravity({});
        Block({0, 0, 5}, {40, 40, 0.1f});
        for (int i = 0; i < 10; ++i) {
            // The lanes are 2 m apart, so that none hits another. The starts differ by 7 cm each,
            // so that they do not all meet the wall at the same point of a step.
            const Vector3 from{static_cast<float>(i) * 2 - 9, 0, static_cast<float>(i) * 0.07f};
            thrown.push_back(i % 2 == 0 ? Ball(from, 0.05f) : Crate(from, {0.1f, 0.3f, 0.1f}));
            // From 40 to 400 metres a second. Even in a hundredth of a second the fastest goes 4
            // m, so looking only at where a step ends would miss a wall 0.1 thick.
            thrown.back()->SetVelocity({0, 0, 40.0f * static_cast<float>(i + 1)});
        }
    });
    game.Run(1);
    game.Do([&] {
        for (const Ref<RigidBody>& body : thrown)
            EXPECT_LT(body->transform.Position().z, 5) << body->transform.Position().x;
    });
}

TEST_F(Bodies, PushesAddUpAsTheyAreMeasured) {
    const struct {
        Push push;
        float heavy;  // speed of two kilograms after a push of 10
    } cases[] = {
        {Push::Force, 0.1f}, {Push::Acceleration, 0.2f}, {Push::Impulse, 5}, {Push::VelocityChange, 10}};
    for (const auto& [push, heavy] : cases) {
        Ref<RigidBody> body;
        game.Do([&] {
            physics->SetGravity({});
            body = Crate({});
            body->SetMass(2);
            // Drag would take away some of the turn that is measured below.
            body->turnDrag = 0;
            body->AddForce({10, 0, 0}, push);
            body->AddTorque({0, 10, 0}, push);
        });
        game.Step(0.02f);
        // A second step shows that the first used the push up. If it stayed, a force would have
        // given 0.2 by now instead of 0.1.
        game.Step(0.02f);
        game.Do([&] {
            EXPECT_NEAR(body->Velocity().x, heavy, 1e-4f) << NameOf(push);
            // A cube of a metre turns as if a sixth of its mass were a metre away.
            const bool byMass = push == Push::Force || push == Push::Impulse;
            // The inertia is 2 / 6, so a torque of 10 for 0.02 s gives 0.2 / (2 / 6) = 0.6, six
            // times the 0.1 of the straight push. Pushes that ignore mass ignore inertia as well,
            // and keep the factor 1.
            EXPECT_NEAR(body->TurnVelocity().y, heavy * (byMass ? 6 : 1), 0.02f) << NameOf(push);
            body->object.Destroy();
        });
    }
}

TEST_F(Bodies, ForcesAtAPointAndExplosionsTurnThings) {
    Ref<RigidBody> pushed, near, far, beyond;
    game.Do([&] {
        physics->SetGravity({});
        pushed = Crate({});
        // The push meets the crate half a metre to the side. That gives a turn of 0.5 * 1 over an
        // inertia of 1 / 6, about 3 radians a second, and negative as it takes x to z.
        pushed->AddForceAt({0.5f, 0, 0}, {0, 0, 1}, Push::Impulse);
        // At 2, 4 and 8 m from a blast that reaches 6: one is hit hard, one less so and from the
        // other side, one not at all.
        near = Crate({10, 0, 2}), far = Crate({10, 0, -4}), beyond = Crate({10, 0, 8});
        for (const Ref<RigidBody>& body : {near, far, beyond})
            body->AddExplosion(10, {10, 0, 0}, 6, 1, Push::Impulse);
    });
    game.Step(0.02f);
    game.Do([&] {
        EXPECT_NEAR(pushed->Velocity().z, 1, 1e-3f);
        EXPECT_LT(pushed->TurnVelocity().y, -1);  // a positive turn takes z to x
        EXPECT_GT(near->Velocity().z, -far->Velocity().z);
        EXPECT_LT(far->Velocity().z, -1);
        // The blast is level with the crate, so a push straight away from it would give no speed
        // upward.
        EXPECT_GT(near->Velocity().y, 1);
        EXPECT_EQ(beyond->Velocity(), Vector3::Zero);
    });
}

TEST_F(Bodies, LimitsAndDragHoldThemBack) {
    Ref<RigidBody> limited, dragged, held;
    game.Do([&] {
        limited = Crate({0, 100, 0}), dragged = Crate({5, 100, 0}), held = Crate({10, 100, 0});
        limited->maxSpeed = 3;
        limited->maxTurnSpeed = 2;
        limited->SetTurnVelocity({0, 50, 0});
        dragged->drag = 10;
        // Free along x and z but not along y, and with no axis to turn about. The speeds set below
        // along the locked axes must come to nothing.
        held->moves = {1, 0, 1};
        held->turns = {};
        held->SetVelocity({1, 1, 0});
        held->SetTurnVelocity({1, 1, 1});
    });
    game.Run(2);
    game.Do([&] {
        EXPECT_NEAR(limited->Velocity().y, -3, 1e-3f);
        EXPECT_LE(limited->TurnVelocity().y, 2.001f);
        // Speed levels off where drag balances gravity: with about 9.8 and a drag of 10, a little
        // under 1.
        EXPECT_NEAR(dragged->Velocity().y, -0.8f, 0.1f);
        EXPECT_NEAR(held->transform.Position().y, 100, 1e-4f);
        // From 10, at 1 metre a second for two seconds.
        EXPECT_NEAR(held->transform.Position().x, 12, 0.05f);
        EXPECT_TRUE(IsNear(held->transform.Rotation(), Quaternion::Identity));
        // It has to be still before it can fall asleep, and nothing else slows it along x.
        held->SetVelocity({});
    });
    game.Run(3);
    game.Do([&] {
        EXPECT_TRUE(held->IsAsleep());
        // Freeing the axes has to wake it. It then falls nearly 5 m in a second, well past 97.
        held->moves = Vector3::One;
    });
    game.Run(1);
    game.Do([&] { EXPECT_LT(held->transform.Position().y, 97); });
}

TEST_F(Bodies, KinematicOnesCarryAndPushButObeyOnlyTheirTransform) {
    Ref<RigidBody> lift, crate;
    game.Do([&] {
        lift = Block({0, 0, 0}, {4, 0.4f, 4}, "Lift")->Add<RigidBody>();
        lift->SetKinematic(true);
        // Must have no effect: a lift that took this impulse would not be at 1.8 in the end.
        lift->AddForce({0, 1000, 0}, Push::Impulse);
        // The lift's top is at 0.2, so a crate of one metre rests with its centre at 0.7.
        crate = Crate({0, 0.7f, 0});
    });
    game.Run(4);
    game.Do([&] { EXPECT_TRUE(crate->IsAsleep()); });
    for (int i = 0; i < 180; ++i) {
        // 180 times 0.01 makes 1.8 along x and as much along y.
        game.Do([&] { lift->transform.SetPosition(lift->transform.Position() + Vector3{0.01f, 0.01f, 0}); });
        game.Step();
    }
    game.Run(1);
    game.Do([&] {
        EXPECT_TRUE(IsNear(lift->transform.Rotation(), Quaternion::Identity));
        EXPECT_NEAR(crate->transform.Position().y, 1.8f + 0.7f, 0.05f);
        // Only friction takes the crate along sideways, so it may slip a good deal.
        EXPECT_NEAR(crate->transform.Position().x, 1.8f, 0.5f);
    });
    game.Run(4);
    game.Do([&] {
        EXPECT_TRUE(crate->IsAsleep());
        // The sleeping crate must notice that its floor is gone. From 2.5 it falls about 1.2 m in
        // half a second, which brings it below 2.
        lift->transform.SetPosition({100, 0, 0});
    });
    game.Run(0.5f);
    EXPECT_LT(crate->transform.Position().y, 2);
}

TEST_F(Bodies, AHeldThingKeepsItsHoldWhenTheRigTeleportsTurnsAndGrows) {
    Ref<SceneObject> rig, hand;
    Ref<RigidBody> held;
    game.Do([&] {
        rig = CreateEmpty("Rig");
        hand = CreateEmpty("Hand", {.parent = rig, .position = Vector3{0, 1, 1}});
        hand->Add<RigidBody>()->SetKinematic(true);
        held = Crate({0, 1, 1}, Vector3::One * 0.2f);
        // Hand and crate now both hang on the rig, and the spring between them has to hold while
        // the rig carries them off.
        held->object.SetParent(rig);
        const Ref<SpringJoint> grip = held->object.Add<SpringJoint>();
        grip->other = hand->Get<RigidBody>();
        grip->spring = 3000;
        grip->damper = 100;
    });
    game.Run(1);
    const auto slip = [&] { return Distance(held->transform.Position(), hand->transform.Position()); };
    game.Do([&] {
        EXPECT_LT(slip(), 0.02f);
        rig->transform.SetPlace({500, 20, -300}, Quaternion::Euler(0, 120, 0));
        rig->transform.SetLocalScale(Vector3::One * 3);
        // Before any step: the transforms of both have followed the rig already, and its scale has
        // tripled whatever gap there was.
        EXPECT_LT(slip(), 0.05f);
    });
    for (int i = 0; i < 30; ++i) {
        game.Step();
        // Looked at after each step, because a body left behind, or one flung about by a spring
        // stretched over 500 m, might be back in place by the end.
        game.Do([&] { ASSERT_LT(slip(), 0.1f) << i; });
    }
    game.Do([&] {
        // 0.2 times the rig's scale of 3. A cube tilted by 45 degrees has bounds of 0.6 * 1.41 =
        // 0.85, which the tolerance still allows.
        EXPECT_NEAR(held->object.Get<Collider>()->WorldBounds().Size().y, 0.6f, 0.25f);
        rig->transform.SetLocalScale(Vector3::One);
    });
    game.Run(1);
    game.Do([&] { EXPECT_LT(slip(), 0.02f); });
}

TEST_F(Bodies, JointsHoldWithinTheirLimits) {
    Ref<RigidBody> door, lamp, glued, arm;
    game.Do([&] {
        door = Crate({1, 5, 0}, {2, 2, 0.1f}, "Door");
        door->useGravity = false;
        const Ref<HingeJoint> hinge = door->object.Add<HingeJoint>();
        // The door's edge, at {0, 5, 0} in the world. With no other body named, that point has to
        // stay where it is.
        hinge->anchor = {-1, 0, 0};
        hinge->highest = 60;
        door->SetTurnVelocity({0, 5, 0});

        lamp = Crate({0, 3, 5}, Vector3::One * 0.2f, "Lamp");
        lamp->object.Add<FixedJoint>()->other = (glued = Crate({0, 3, 6}, Vector3::One * 0.2f, "Glued"));
        lamp->useGravity = glued->useGravity = false;
        // Glued together the two must turn as a pair, with their centres still 1 m apart.
        lamp->SetTurnVelocity({0, 3, 0});

        arm = Crate({10, 5, 0}, {0.2f, 1, 0.2f}, "Arm");
        const Ref<BallJoint> shoulder = arm->object.Add<BallJoint>();
        // The joint is at the lower end, so the arm stands on it and tips over until the swing
        // limit catches it. The check below allows 40 degrees for a limit of 30, as it gives a
        // little.
        shoulder->anchor = {0, -0.5f, 0};
        shoulder->swing = 30;
        arm->SetTurnVelocity({2, 0, 0});
    });
    float widest = 0;
    for (int i = 0; i < 270; ++i) {
        game.Step();
        game.Do([&] {
            // The door may swing back from its limit, so its widest angle is kept rather than its
            // last.
            widest = std::max(widest, Angle(door->transform.Right(), Vector3::Right));
            ASSERT_LT(Distance(door->transform.PointToWorld({-1, 0, 0}), {0, 5, 0}), 0.05f);
            ASSERT_NEAR(Distance(lamp->transform.Position(), glued->transform.Position()), 1, 0.02f);
            ASSERT_LT(Angle(arm->transform.Up(), Vector3::Up), 40);
        });
    }
    EXPECT_NEAR(widest, 60, 5);
    game.Do([&] {
        EXPECT_GT(door->transform.Position().x, 0);
        // A hinge turns to positive angles only: from x toward -z.
        EXPECT_LE(door->transform.Right().z, 0.05f);
        // A joint that loses its other body must let go. From 3 the lamp then falls nearly 5 m in
        // a second, to well below 1.
        glued->object.Destroy();
        lamp->useGravity = true;
        door->object.Get<HingeJoint>()->Destroy();
        door->useGravity = true;
    });
    game.Run(1);
    game.Do([&] {
        EXPECT_LT(lamp->transform.Position().y, 1);
        EXPECT_LT(door->transform.Position().y, 2);
    });
}

TEST_F(Bodies, LimbsBelowLimbsFallAsOneBody) {
    std::vector<Ref<RigidBody>> limbs;
    game.Do([&] {
        Ground();
        for (int i = 0; i < 5; ++i) {
            const Ref<RigidBody> limb =
                Crate({static_cast<float>(i) * 0.5f, 3, 0}, {0.4f, 0.2f, 0.2f}, "Limb");
            if (i > 0) {
                // Each limb is a child of the one before, down to the fifth. If placing a body
                // also shifted the bodies below it, they would move twice and be torn from their
                // joints.
                limb->object.SetParent(limbs.back()->object);
                const Ref<BallJoint> joint = limb->object.Add<BallJoint>();
                joint->other = limbs.back();
                // Limbs 0.4 long stand 0.5 apart, so this is the middle of the gap: 0.25 before
                // this centre and 0.25 behind the last one.
                joint->anchor = {-0.25f, 0, 0};
                joint->axis = Vector3::Right;
            }
            limbs.push_back(limb);
        }
        limbs.front()->SetTurnVelocity({0, 0, 3});
    });
    for (int i = 0; i < 540; ++i) {
        game.Step();
        game.Do([&] {
            // Both points are the same joint, seen from either limb. They must stay together
            // through the fall and the landing, not just at rest.
            for (std::size_t limb = 1; limb < limbs.size(); ++limb)
                ASSERT_LT(Distance(limbs[limb]->transform.PointToWorld({-0.25f, 0, 0}),
                                   limbs[limb - 1]->transform.PointToWorld({0.25f, 0, 0})),
                          0.06f);
        });
    }
    for (const Ref<RigidBody>& limb : limbs) {
        // Lying flat, a limb 0.2 thick has its centre at 0.1.
        EXPECT_NEAR(limb->transform.Position().y, 0.1f, 0.05f);
        EXPECT_TRUE(limb->IsAsleep());
    }
}

TEST_F(Bodies, NumbersThatAreNoneStopAtTheBorder) {
    const float none = std::numeric_limits<float>::quiet_NaN();
    game.Do([&] {
        const Ref<RigidBody> body = Crate({}, Vector3::One, "Vase");
        const Ref<BoxCollider> box = body->object.Get<BoxCollider>();
        // Each must throw at the call itself, with the path of the object in the message, so that
        // the mistake can be found where it was made.
        const std::function<void()> mistakes[] = {[&] { body->SetVelocity({none, 0, 0}); },
                                                  [&] { body->SetTurnVelocity({0, none, 0}); },
                                                  [&] { body->AddForce({0, 0, none}); },
                                                  [&] { body->AddTorque({none, 0, 0}); },
                                                  [&] { body->AddForceAt({none, 0, 0}, {}); },
                                                  [&] { body->AddExplosion(1, {none, 0, 0}, 5); },
                                                  [&] { body->SetMass(none); },
                                                  [&] { box->SetSize({1, none, 1}); },
                                                  [&] { box->SetCentre({none, 0, 0}); }};
        for (const auto& mistake : mistakes)
            EXPECT_THAT(mistake, testing::ThrowsMessage<std::invalid_argument>(HasSubstr("/Vase")));
        EXPECT_THROW(physics->Ray({none, 0, 0}, Vector3::Up, 1), std::invalid_argument);
        EXPECT_THROW(physics->InSphere({}, none), std::invalid_argument);
        // Too much of what is allowed.
        body->AddForce({3e38f, 0, 0});
        // Both pass, being below the largest float of about 3.4e38, but their sum is infinite. So
        // it is the next step that must report it, once.
        body->AddForce({3e38f, 0, 0});
    });
    game.Step(0.02f);
    EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("/Vase")));
    game.Step(0.02f);
    // The body must still be near the origin, at a place made of real numbers; front() relies on
    // its being found.
    game.Do([&] { EXPECT_TRUE(physics->InSphere({}, 2).front()->transform.Position().IsFinite()); });
}

TEST(BodiesInContent, AreMadeOfNamedParts) {
    ClassList classes;
    AddPhysicsClasses(classes);
    TestGame game(classes);
    // The sign's anchor, 1 m to the left of x = 1, lies on the post. The fruit carries the
    // remaining components just to show that their names are known and that they get along.
    game.Write("scenes/yard.json", R"({"objects": [
        {"name": "Post", "components": {"CapsuleCollider": {"radius": 0.1, "height": 3}, "RigidBody": {"kinematic": true}}},
        {"name": "Sign", "position": [1, 0, 0], "components": {
            "BoxCollider": {"size": [1, 0.5, 0.1], "friction": 0.2}, "RigidBody": {"mass": 4, "turns": [0, 1, 0]},
            "HingeJoint": {"other": "/Post", "anchor": [-1, 0, 0]}}},
        {"name": "Fruit", "position": [0, 0, 5], "components": {
            "SphereCollider": {"radius": 0.1, "bounce": 0.5}, "MeshCollider": {"convex": true}, "RigidBody": {},
            "SpringJoint": {"spring": 1000}, "BallJoint": {}, "FixedJoint": {}, "CapsuleMover": {}}}]})");
    game.Do([&] { EXPECT_TRUE(game.Get().scenes.Load("yard")); });
    game.Run(1);
    game.Do([&] {
        const Ref<SceneObject> sign = FindByName("Sign"), copy = Create(*sign);
        // After a second of gravity it still hangs at its height, so the hinge has found the post
        // by its path.
        EXPECT_NEAR(sign->transform.Position().y, 0, 0.02f);
        EXPECT_EQ(copy->Get<RigidBody>()->Mass(), 4);
        EXPECT_EQ(copy->Get<BoxCollider>()->Size().y, 0.5f);
    });
}

TEST_F(Bodies, EveryRunIsTheSame) {
    const auto run = [](TestGame& one, std::vector<Ref<RigidBody>>& crates) {
        one.Do([&] {
            Ground();
            // Crates of a metre, only 0.8 apart in height and shifted by remainders of 3 and 5,
            // start inside one another. They burst into a disorderly heap, in which a tiny
            // difference would soon grow.
            for (int i = 0; i < 40; ++i)
                crates.push_back(Crate({static_cast<float>(i % 3) * 0.4f, 1 + static_cast<float>(i) * 0.8f,
                                        static_cast<float>(i % 5) * 0.3f}));
        });
    };
    TestGame other;
    std::vector<Ref<RigidBody>> here, there;
    run(game, here);
    run(other, there);
    // Side by side, in turns.
    for (int i = 0; i < 270; ++i) {
        // Taking turns within one process would show any state that the two games share.
        game.Step();
        other.Step();
    }
    // Compared without tolerance: the same steps must give the very same numbers.
    for (std::size_t i = 0; i < here.size(); ++i)
        EXPECT_EQ(here[i]->transform.World(), there[i]->transform.World()) << i;
}

TEST_F(Bodies, AMoverWalksUpStepsAlongWallsAndFalls) {
    Ref<CapsuleMover> walker;
    game.Do([&] {
        Ground();
        Block({0, 0.1f, 3}, {4, 0.2f, 2});                                                    // a step
        Block({0, 1, 8}, {20, 4, 1});                                                         // a wall
        Block({0, 1, -4}, {4, 0.2f, 6})->transform.SetRotation(Quaternion::Euler(60, 0, 0));  // too steep
        const Ref<SceneObject> object = CreateEmpty("Walker", {.position = Vector3{0, 0.5f, 0}});
        // The mover must not be stopped by a collider on its own object.
        object->Add<BoxCollider>();
        walker = object->Add<CapsuleMover>();
    });
    const auto walk = [&](Vector3 way, int times) {
        game.Do([&] {
            for (int i = 0; i < times; ++i)
                walker->Move(way);
        });
        return walker->transform.Position();
    };
    // Twenty times 0.05 would go down 1 m, but the ground is met after half of that.
    EXPECT_NEAR(walk({0, -0.05f, 0}, 20).y, 0, 0.03f);
    EXPECT_TRUE(walker->IsGrounded());
    // 60 times 0.05 brings it to z = 3, upon the step that begins at z = 2 and is 0.2 high.
    Vector3 at = walk({0, -0.05f, 0.05f}, 60);
    EXPECT_NEAR(at.z, 3, 0.05f);
    EXPECT_NEAR(at.y, 0.2f, 0.03f);
    // Freely it would reach z = 10, but the wall's face is at 7.5 and the capsule's radius keeps
    // it 0.3 away. Along x it loses nothing: 140 * 0.05 = 7. It leaves the step on the way, so it
    // is back at height 0.
    at = walk({0.05f, -0.05f, 0.05f}, 140);
    EXPECT_NEAR(at.z, 7.2f, 0.03f);
    EXPECT_NEAR(at.x, 7, 0.3f);
    EXPECT_NEAR(at.y, 0, 0.03f);
    EXPECT_TRUE(walker->IsGrounded());
    walk({0, 0.5f, 0}, 1);
    EXPECT_FALSE(walker->IsGrounded());
    walker->transform.SetPosition({0, 0, 1});
    // On open ground this would end at z = -9. The slope's face comes out of the ground at about
    // -3.3, and the walker must stop there without climbing.
    at = walk({0, -0.05f, -0.05f}, 200);
    EXPECT_NEAR(at.y, 0, 0.03f);
    EXPECT_NEAR(at.z, -3, 0.3f);
    walker->collides = false;
    EXPECT_NEAR(walk({0, -100, 0}, 1).y, -100, 1);
}

TEST_F(Bodies, AMoverIsNotPressedIntoTheGround) {
    struct Case {
        const char* endsUp;
        bool hasWalls;
        Vector3 end;
    };
    for (const Case& one : {Case{"beside the ship", false, {-2.22f, 0, 0}}, Case{"on it", true, {0, 1, 0}}}) {
        SCOPED_TRACE(one.endsUp);
        game.Do([&] {
            // Terrain is hollow: who is pressed through it falls.
            std::vector<Ref<SceneObject>> all{CreateEmpty("Land", {.position = Vector3{-5, 0, -5}})};
            all.front()->Add<MeshCollider>()->SetMesh(Field(10, 0));
            for (const float side : {-1.5f, 1.5f})
                if (one.hasWalls) {
                    // The walls leave a shaft from -1.25 to 1.25 each way, so the ship cannot push
                    // the walker out sideways.
                    all.push_back(Block({side, 1, 0}, {0.5f, 4, 3.5f}));
                    all.push_back(Block({0, 1, side}, {3.5f, 4, 0.5f}));
                }
            // Being 4 wide and off centre by 0.1, the ship has its nearer side at -1.9. With the
            // capsule's radius of 0.3 that puts the walker at about -2.2. Between walls the way
            // out is up, onto the deck at 0.5 + 0.5 = 1.
            const Ref<SceneObject> ship = all.emplace_back(Block({0.1f, 4, 0}, {4, 1, 6}));
            ship->Add<RigidBody>()->SetKinematic(true);
            const Ref<SceneObject> walker = all.emplace_back(CreateEmpty("Walker"));
            const Ref<CapsuleMover> mover = walker->Add<CapsuleMover>();
            // The ship's underside sinks from 3.5 to the ground, 5 cm at a time, and the mover has
            // to give way within its own moves.
            for (float height = 4; height >= 0.5f; height -= 0.05f) {
                ship->transform.SetPosition({0.1f, height, 0});
                mover->Move({0, -0.03f, 0});
                EXPECT_GT(walker->transform.Position().y, -0.01f);
            }
            for (int i = 0; i < 40; ++i)
                mover->Move({0, -0.03f, 0});
            EXPECT_LT(Distance(walker->transform.Position(), one.end), 0.1f);
            // Both cases share one game, so the next must find it empty.
            for (const Ref<SceneObject>& each : all)
                each->Destroy();
        });
    }
}

}  // namespace
