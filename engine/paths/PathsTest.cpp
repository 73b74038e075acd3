/*
 * Tests path finding in a small running game: components are added to a yard, the game is stepped,
 * and the answers of Paths and the places of agents are compared with numbers that follow from the
 * yard's measures. Yard builds floor, walls, door and area anew for each test. Objects are handled
 * inside Do, while Step and Run let time pass in between; obstacles and walking need such time
 * before they can be checked. Many expected distances rest on an agent's radius of 0.5 m.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <limits>

#include "engine/content/Scenes.h"
#include "engine/maths/Random.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Classes.h"
#include "engine/paths/Obstacle.h"
#include "engine/paths/Paths.h"
#include "engine/paths/WalkArea.h"
#include "engine/paths/WalkSurface.h"
#include "engine/physics/Classes.h"
#include "engine/testing/TestGame.h"

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr float NaN = std::numeric_limits<float>::quiet_NaN();

/// A yard of 40 m with its floor at height 0. A wall along x = 0 has a door at z = 0.
class Yard : public testing::Test {
protected:
    Yard() : game(Classes()) {
        game.Do([] { Build(2); });
    }
    static ClassList Classes() {
        ClassList classes;
        // The physics classes are needed for the CapsuleCollider in Hall.
        AddPathClasses(classes);
        AddPhysicsClasses(classes);
        return classes;
    }

    // With a door of 2 m each wall is 20 - 1 = 19 m long and centred 10.5 m from the middle, so it
    // reaches from 1 to 20. It is 0.5 m thick; with the radius of an agent added, the centre of
    // one gets no nearer than x = 0.75, and passes the door between z = -0.5 and 0.5.
    static void Build(float doorWidth) {
        AddBox("Floor", {0, -0.5f, 0}, {40, 1, 40});
        const float length = 20 - doorWidth / 2;
        AddBox("Wall", {0, 2, 20 - length / 2}, {0.5f, 4, length});
        AddBox("Wall", {0, 2, length / 2 - 20}, {0.5f, 4, length});
        CreateEmpty("Area")->Add<WalkArea>();
    }
    static Ref<WalkSurface> AddBox(const char* name, Vector3 place, Vector3 size) {
        const Ref<WalkSurface> box = CreateEmpty(name, {.position = place})->Add<WalkSurface>();
        box->size = size;
        return box;
    }
    static Ref<Agent> AddAgent(Vector3 place) {
        return CreateEmpty("Unit", {.position = place})->Add<Agent>();
    }
    // For tests that change surfaces after Build, when the yard has been baked already.
    static void Bake() { FindFirst<WalkArea>()->Bake(); }

    TestGame game;
};

TEST_F(Yard, WaysLeadWhereOneCanWalk) {
    game.Do([] {
        // The two ramps, at 40 and 50 degrees, lie on either side of the steepest slope that can
        // be walked. The gentle one is 8 m long and centred at height 0, so its end rises to 4 *
        // sin 40 = 2.6 m, where the deck has its top.
        AddBox("Gentle ramp", {10, 0, 10}, {3, 0.2f, 8})->transform.SetRotation(Quaternion::Euler(-40, 0, 0));
        AddBox("Deck", {10, 2.4f, 15.4f}, {4, 0.4f, 5});
        AddBox("Steep ramp", {-10, 0, 10}, {3, 0.2f, 8})->transform.SetRotation(Quaternion::Euler(-50, 0, 0));
        AddBox("Far deck", {-10, 2.9f, 15}, {4, 0.4f, 5});
        // Eight stairs rise by 0.3 m each, from 0.3 to 2.4 m, the height of the goal below. The
        // low table is a single step of 0.6 m, which is too high.
        for (int i = 0; i < 8; ++i)
            AddBox("Stair", {10, 0.15f + static_cast<float>(i) * 0.3f, -10 - static_cast<float>(i)},
                   {3, 0.3f, 1});
        AddBox("Low table", {-10, 0.3f, -10}, {4, 0.6f, 4});
        // Their undersides are at 1.7 and 2.4 m; an agent is too tall for the first and fits under
        // the second.
        AddBox("Beam", {-15, 1.8f, 0}, {10, 0.2f, 3});
        AddBox("Bridge", {-15, 2.5f, -15}, {10, 0.2f, 3});
        AddBox("Forbidden", {15, 0, 0}, {4, 0.1f, 4})->isWalkable = false;
        Bake();

        const Vector3 start{5, 0, 5};
        const struct {
            const char* what;
            Vector3 to;
            PathStatus status;
            // Below 0 the length isn't checked. Through the door, the straight line of 10 m
            // becomes a detour: by the middle of the door it would be 14.1 m, and cutting its near
            // side makes it about 13.
            float length;
        } cases[] = {
            {"straight ahead", {5, 0, -5}, PathStatus::Complete, 10},
            {"through the door", {-5, 0, 5}, PathStatus::Complete, 13.1f},
            {"up the gentle ramp", {10, 2.6f, 15}, PathStatus::Complete, 12},
            {"up the stairs", {10, 2.4f, -17}, PathStatus::Complete, 23},
            {"not up the steep ramp", {-10, 3.1f, 16}, PathStatus::Partial, -1},
            {"not onto the table", {-10, 0.6f, -10}, PathStatus::Partial, -1},
            {"around the low beam", {-15, 0, -4}, PathStatus::Complete, -1},
            {"below the bridge", {-15, 0, -15}, PathStatus::Complete, -1},
            {"nowhere", {300, 0, 0}, PathStatus::None, 0},
        };
        for (const auto& it : cases) {
            const Path path = Paths::instance->Find(start, it.to);
            EXPECT_EQ(path.status, it.status) << it.what;
            if (it.length >= 0) {
                EXPECT_NEAR(path.Length(), it.length, 1) << it.what;
            }
            EXPECT_EQ(Paths::instance->CanReach(start, it.to), it.status == PathStatus::Complete) << it.what;
            // The free ground nearest to the goal is about 2.5 m from the middle of the table, and
            // about 3.1 m below the goal on the far deck, so 4.5 m leaves some room.
            if (it.status == PathStatus::Partial) {
                EXPECT_LT(Distance(path.corners.back(), it.to), 4.5f) << it.what;
            }
        }
        EXPECT_FALSE(Paths::instance->NearestPoint({-15, 0, 0}, 0.3f)) << "there is no room below the beam";
        EXPECT_TRUE(Paths::instance->NearestPoint({100, 0, 0}, std::numeric_limits<float>::infinity()));
        EXPECT_FALSE(Paths::instance->NearestPoint({15, 0, 0}, 0.3f)) << "nobody is to walk there";
        EXPECT_FALSE(Paths::instance->NearestPoint({0, 0, 10}, 0.2f)) << "there is no room in a wall";
    });
}

TEST_F(Yard, TheMeshLiesOnTheGround) {
    game.Do([] {
        FindByName("Floor")->Destroy();
        const Ref<WalkSurface> hills = CreateEmpty("Hills")->Add<WalkSurface>();
        hills->shape = WalkShape::Heights;
        hills->size = {40, 1, 40};
        // 41 columns over 40 m put a sample on each metre: sample 0 is at x = z = -20, sample 42
        // at x = z = -19.
        hills->columns = 41;
        // The slope is at most 3 * 0.25 = 0.75 along x and 0.4 along z, together 0.85 or about 40
        // degrees, much like the gentle ramp above.
        const auto heightAt = [](float x, float z) { return 3 * std::sin(x * 0.25f) + std::cos(z * 0.4f); };
        for (int i = 0; i < 41 * 41; ++i)
            hills->heights.push_back(
                heightAt(static_cast<float>(i % 41) - 20, static_cast<float>(i / 41) - 20));
        Bake();
        Random random(1);
        for (int i = 0; i < 500; ++i) {
            // Keeps away from the wall and from the rim of the floor, where the mesh ends 0.5 m
            // earlier.
            const Vector3 place{random.Float(2, 18), 0, random.Float(-18, 18)};
            const Vector3 ground{place.x, heightAt(place.x, place.z), place.z};
            const auto nearest = Paths::instance->NearestPoint(ground, 0.2f);
            ASSERT_TRUE(nearest) << ground.x << " " << ground.y << " " << ground.z;
            EXPECT_NEAR(nearest->y, ground.y, 0.15f);
        }
    });
}

TEST_F(Yard, EdgesAndRays) {
    game.Do([] {
        Paths& paths = *Paths::instance;
        const auto edge = paths.NearestEdge({3, 0, 10}, 10);
        ASSERT_TRUE(edge);
        // From x = 3 to the wall's face at 0.25, less the radius: 2.25 m.
        EXPECT_NEAR(edge->distance, 3 - 0.25f - 0.5f, 0.15f);
        EXPECT_GT(edge->normal.x, 0.99f);
        EXPECT_FALSE(paths.NearestEdge({10, 0, 0}, 2));

        const auto wall = paths.Ray({10, 0, 10}, {-10, 0, 10});
        ASSERT_TRUE(wall);
        // The ray is stopped 0.75 m before the middle of the wall, so it has gone 10 - 0.75 = 9.25
        // m.
        EXPECT_NEAR(wall->point.x, 0.75f, 0.15f);
        EXPECT_NEAR(wall->distance, 9.25f, 0.15f);
        EXPECT_GT(wall->normal.x, 0.99f);
        EXPECT_FALSE(paths.Ray({10, 0, 0}, {-10, 0, 0})) << "the door is open";

        // The whole mesh can be shown, and faces up.
        const WalkTriangles shape = paths.Shape();
        float area = 0;
        for (std::size_t i = 0; i < shape.corners.size(); i += 3) {
            const Vector3 a = shape.points[shape.corners[i]], b = shape.points[shape.corners[i + 1]],
                          c = shape.points[shape.corners[i + 2]];
            // Half the height of the cross product is a triangle's area on the ground plan,
            // negative if it faces down. The floor less a rim of 0.5 m has 39 * 39 = 1521 square
            // metres; the walls with 0.5 m on both sides take a strip 1.5 m wide, which leaves
            // about 1465.
            area += Cross(b - a, c - a).y / 2;
        }
        EXPECT_NEAR(area, 39 * 39 - 37 * 1.5f, 60);
    });
}

TEST_F(Yard, AnAgentWalksToItsGoal) {
    for (const bool brakes : {true, false})
        for (const float stoppingDistance : {0.0f, 2.0f}) {
            Ref<Agent> agent;
            game.Do([&] {
                agent = AddAgent({10, 0, 10});
                agent->brakes = brakes;
                agent->stoppingDistance = stoppingDistance;
                EXPECT_TRUE(agent->SetDestination({-10, 0.4f, 10}));
                // The goal is put down on the ground. The way by the door is about 28 m, while the
                // straight line is only 20.
                EXPECT_EQ(agent->Destination().y, 0);
                EXPECT_EQ(agent->Status(), PathStatus::Complete);
                EXPECT_GT(agent->RemainingDistance(), 25);
            });
            // Arriving has to be visible from outside while the agent still moves, so each frame
            // is looked at instead of running to the end at once.
            bool wasSeenArriving = false;
            for (int frame = 0; frame < 12 * 90; ++frame) {
                game.Step();
                game.Do([&] {
                    const Vector3 velocity = agent->Velocity();
                    EXPECT_LE(velocity.Length(), agent->speed + 0.001f);
                    wasSeenArriving |=
                        agent->RemainingDistance() <= stoppingDistance && velocity.Length() > 0;
                });
            }
            game.Do([&] {
                EXPECT_TRUE(wasSeenArriving) << brakes << stoppingDistance;
                EXPECT_EQ(agent->Velocity(), Vector3::Zero);
                const float left = Distance(agent->transform.Position(), {-10, 0, 10});
                // Without brakes it may come to rest up to 0.8 m off.
                EXPECT_NEAR(left, stoppingDistance, brakes ? 0.1f : 0.8f) << brakes << stoppingDistance;
                EXPECT_GT(Dot(agent->transform.Forward(), Vector3{-0.7f, 0, 0.7f}), 0.9f);
                // The next round needs an empty yard; otherwise this one would stand at the goal.
                agent->object.Destroy();
            });
        }
}

TEST_F(Yard, StoppingAndGoingOn) {
    game.Do([] { AddAgent({10, 0, 10})->SetDestination({10, 0, -10}); });
    game.Run(1);
    game.Do([] { FindFirst<Agent>()->Stop(); });
    game.Run(1);
    float left = 0;
    game.Do([&] {
        const Ref<Agent> agent = FindFirst<Agent>();
        // Stop keeps the way, so Resume can go on with it; ResetPath below drops it.
        EXPECT_EQ(agent->Velocity(), Vector3::Zero);
        EXPECT_TRUE(agent->HasPath());
        left = agent->RemainingDistance();
        agent->Resume();
    });
    game.Run(1);
    game.Do([&] {
        const Ref<Agent> agent = FindFirst<Agent>();
        EXPECT_LT(agent->RemainingDistance(), left - 2);
        agent->ResetPath();
        EXPECT_FALSE(agent->HasPath());
        EXPECT_EQ(agent->RemainingDistance(), 0);
    });
}

TEST_F(Yard, AnAgentStaysWithItsObject) {
    game.Do([] { AddAgent({10, 0, 10})->SetDestination({10, 0, -10}); });
    // The cases build on each other: each starts where the one before has left the agent, so their
    // order matters. Thrown into the air, for instance, the agent loses its way, and the next case
    // asks it to move from there.
    const struct {
        const char* what;
        std::function<void(Agent&)> act;
        Vector3 place;
        bool isOnGround, hasPath;
    } cases[] = {
        {"moved by others",
         [](Agent& it) {
             it.transform.SetPosition({5, 0, 5});
         },
         {5, 0, 5},
         true,
         true},
        {"put behind the wall",
         [](Agent& it) {
             it.transform.SetPosition({-2, 0, 5});
         },
         {-2, 0, 5},
         true,
         true},
        {"warped",
         [](Agent& it) {
             EXPECT_TRUE(it.Warp({5, 0.5f, 5}));
         },
         {5, 0, 5},
         true,
         false},
        {"not warped into the air",
         [](Agent& it) {
             EXPECT_FALSE(it.Warp({9, 9, 9}));
         },
         {5, 0, 5},
         true,
         false},
        {"thrown into the air",
         [](Agent& it) {
             it.transform.SetPosition({5, 9, 5});
         },
         {5, 9, 5},
         false,
         false},
        {"asked to go on there",
         [](Agent& it) {
             EXPECT_FALSE(it.SetDestination({0, 0, 0}));
             it.Move({1, 0, 0});
             it.Stop();
             it.Resume();
             it.ResetPath();
             EXPECT_EQ(it.RemainingDistance(), 0);
             EXPECT_THAT(it.Corners(), ElementsAre());
         },
         {5, 9, 5},
         false,
         false},
        {"landed",
         [](Agent& it) {
             it.transform.SetPosition({5, 0.3f, 5});
         },
         {5, 0, 5},
         true,
         false},
        {"floating", [](Agent& it) { it.baseOffset = 5; }, {5, 5, 5}, true, false},
    };
    for (const auto& it : cases) {
        game.Do([&] { it.act(*FindFirst<Agent>()); });
        // So short a frame that walking towards the goal stays within the tolerance of 1 cm.
        game.Step(0.001f);
        game.Do([&] {
            const Ref<Agent> agent = FindFirst<Agent>();
            EXPECT_LT(Distance(agent->transform.Position(), it.place), 0.01f) << it.what;
            EXPECT_EQ(agent->IsOnGround(), it.isOnGround) << it.what;
            EXPECT_EQ(agent->HasPath(), it.hasPath) << it.what;
        });
    }
    game.Do([] {
        // What waits hidden until it is needed is placed first and shown then.
        const Ref<Agent> agent = FindFirst<Agent>();
        agent->object.SetActive(false);
        EXPECT_FALSE(agent->SetDestination({0, 0, 0}));
        EXPECT_TRUE(agent->Warp({-5, 0, -5}));
        agent->object.SetActive(true);
        EXPECT_TRUE(agent->IsOnGround());
        // The last case has left a base offset of 5, hence the height.
        EXPECT_EQ(agent->Position(), (Vector3{-5, 5, -5}));
    });
}

TEST_F(Yard, OneOnThePlayersRigLeavesTheRigAlone) {
    game.Do([] {
        const Ref<Agent> agent = AddAgent({3, 0, 10});
        // This agent stands for the player: it neither moves nor turns its object. Three others
        // walk to the very spot on which it stands.
        agent->movesObject = agent->turnsObject = false;
        for (int i = 0; i < 3; ++i)
            AddAgent({6, 0, 9 + static_cast<float>(i)})->SetDestination({3, 0, 10});
    });
    game.Run(4);
    game.Do([] {
        const Ref<Agent> agent = FindFirst<Agent>();
        EXPECT_EQ(agent->transform.Position(), (Vector3{3, 0, 10})) << "others must not push the player";
        EXPECT_LT(Distance(agent->Position(), {3, 0, 10}), 0.01f);

        // The head is what stands on the ground; the rig is moved so that it does.
        agent->SetPosition({2, 1.7f, 10});
        EXPECT_LT(Distance(agent->Position(), {2, 0, 10}), 0.01f);
        // From x = 2 this move would end at -3, behind the wall.
        agent->Move({-5, 0, 0});
        EXPECT_NEAR(agent->Position().x, 0.75f, 0.15f) << "a wall is in the way";
        EXPECT_EQ(agent->transform.Position(), (Vector3{3, 0, 10}));
    });
    // Only its object is moved, as some do.
    game.Step();
    game.Do([] { FindFirst<Agent>()->transform.SetPosition({-10, 0, -10}); });
    game.Step();
    game.Do([] { EXPECT_LT(Distance(FindFirst<Agent>()->Position(), {-10, 0, -10}), 0.01f); });
}

TEST_F(Yard, AGateClosesAndOpens) {
    const Vector3 here{10, 0, 3}, there{-10, 0, 3};
    game.Do([&] {
        // The gate fills the door from -1 to 1 along z. It starts turned off, which is why setGate
        // has to include inactive objects in its search.
        const Ref<Obstacle> gate = CreateEmpty("Gate", {.position = Vector3{0, 1, 0}})->Add<Obstacle>();
        gate->size = {0.5f, 2, 2};
        gate->object.SetActive(false);
        AddAgent(here)->SetDestination(there);
    });
    const auto setGate = [&](bool closed) {
        game.Do([&] { FindByName("Gate", Inactive::Include)->SetActive(closed); });
        game.Run(0.05f);
    };
    game.Run(1);
    setGate(true);
    game.Do([&] {
        EXPECT_FALSE(Paths::instance->CanReach(here, there));
        // Nobody calls SetDestination again: the agent itself notices that its way has become
        // partial, and later that it is complete.
        EXPECT_EQ(FindFirst<Agent>()->Status(), PathStatus::Partial);
    });
    game.Run(8);
    game.Do([&] { EXPECT_GT(FindFirst<Agent>()->Position().x, 0.5f) << "it waits on its side"; });
    setGate(false);
    game.Do([&] { EXPECT_EQ(FindFirst<Agent>()->Status(), PathStatus::Complete); });
    game.Run(8);
    game.Do([&] { EXPECT_LT(Distance(FindFirst<Agent>()->Position(), there), 0.1f); });

    // A building that is put on top of somebody leaves him beside it, not within.
    game.Do([&] {
        // The house covers x from -11.5 to -7.5 and z from 1 to 5, with the agent at (-10, 0, 3)
        // inside. The nearest free spot for its radius is (-12, 0, 3), 2 m away.
        CreateEmpty("House", {.position = there + Vector3{0.5f, 0, 0}})->Add<Obstacle>()->size = {4, 3, 4};
    });
    game.Run(0.2f);
    game.Do([&] {
        const Ref<Agent> agent = FindFirst<Agent>();
        EXPECT_TRUE(agent->IsOnGround());
        EXPECT_GT(Distance(agent->Position(), there), 1.5f);
        EXPECT_TRUE(agent->SetDestination(here));
        EXPECT_EQ(agent->Status(), PathStatus::Complete);
    });
}

TEST_F(Yard, SomeThingsOnlyBarTheWayOfOneKind) {
    game.Do([] {
        const Ref<WalkArea> carts = CreateEmpty("For carts")->Add<WalkArea>();
        // The door leaves the centre of a cart 2 - 1.2 = 0.8 m, so carts could pass if the
        // obstacle weren't there.
        carts->kind = {.name = "cart", .radius = 0.6f};
        carts->Bake();
        const Ref<Obstacle> stairs = CreateEmpty("Stairs")->Add<Obstacle>();
        stairs->size = {0.5f, 2, 2};
        stairs->kind = "cart";
    });
    game.Run(0.1f);
    game.Do([] {
        const Vector3 here{10, 0, 3}, there{-10, 0, 3};
        EXPECT_TRUE(Paths::instance->CanReach(here, there));
        EXPECT_FALSE(Paths::instance->CanReach(here, there, "cart"));
        FindByName("Stairs")->Destroy();
    });
    game.Run(0.1f);
    game.Do([] { EXPECT_TRUE(Paths::instance->CanReach({10, 0, 3}, {-10, 0, 3}, "cart")); });
}

TEST_F(Yard, AFewWhoStandMakeRoomAndManyComeToRest) {
    const auto places = [&] {
        std::vector<Vector3> all;
        game.Do([&] {
            // The comparison below relies on getting the agents in the same order each time.
            for (const Ref<Agent>& agent : FindAll<Agent>())
                all.push_back(agent->Position());
        });
        return all;
    };
    const auto narrowest = [](const std::vector<Vector3>& all) {
        float gap = 100;
        for (std::size_t i = 0; i < all.size(); ++i)
            for (std::size_t j = 0; j < i; ++j)
                gap = std::min(gap, Distance(all[i], all[j]));
        return gap;
    };
    for (const int count : {9, 150}) {
        game.Do([&] {
            for (const Ref<Agent>& agent : FindAll<Agent>())
                agent->object.Destroy();
            // Neighbours begin 1 m apart, so that they just touch: 3 by 3 of them, or rows of 12.
            const int wide = count > 9 ? 12 : 3;
            for (int i = 0; i < count; ++i)
                AddAgent({5 + static_cast<float>(i % wide), 0, static_cast<float>(i / wide)})->elbowRoom =
                    0.35f;
        });
        game.Run(7);
        const std::vector<Vector3> before = places();
        // Two radii and two elbow rooms make 0.5 + 0.5 + 0.35 + 0.35 = 1.7 m, which nine come
        // close to. Among 150, pushes from all sides cancel out, and it is enough that none stands
        // in another.
        EXPECT_GT(narrowest(before), count > 9 ? 0.99f : 1.6f) << count;
        game.Run(1);
        // Crowd::Push makes elbow room only during the first 3 seconds of standing, so after 7 the
        // places have to be exactly equal.
        EXPECT_EQ(places(), before) << count << " go on shuffling";
    }
}

TEST_F(Yard, CrowdsPassADoorAndComeToRest) {
    game.Do([&] {
        // Both walls have the same name, so it is listed twice; the second search finds the one
        // that is left.
        for (const char* name : {"Floor", "Wall", "Wall", "Area"})
            FindByName(name)->Destroy();
        // This leaves only 0.2 m for the centre of an agent.
        Build(1.2f);
        // Two groups that have to pass each other where only one fits through.
        for (int i = 0; i < 20; ++i) {
            const float side = i % 2 == 0 ? 1 : -1;
            // Even numbers go from x = 6 to -8 and odd ones from -6 to 8, which brings ten to each
            // goal.
            AddAgent({side * 6, 0, static_cast<float>(i) - 10})->SetDestination({side * -8, 0, 0});
        }
    });
    game.Run(35);
    std::vector<Vector3> places;
    game.Do([&] {
        int i = 0;
        for (const Ref<Agent>& agent : FindAll<Agent>()) {
            const float side = i++ % 2 == 0 ? 1 : -1;
            // With ten at one goal, Crowd::IsThere lets the last one arrive within sqrt(9 * 0.25)
            // * 1.3 + 0.5 = 2.45 m, besides its stopping distance, so 4 m leaves some room.
            EXPECT_LT(Distance(agent->Position(), {side * -8, 0, 0}), 4) << "number " << i;
            for (const Vector3 other : places)
                EXPECT_GT(Distance(agent->Position(), other), 0.9f) << "number " << i << " stands in another";
            places.push_back(agent->Position());
        }
    });
    game.Run(1);
    game.Do([&] {
        for (const Ref<Agent>& agent : FindAll<Agent>())
            EXPECT_THAT(places, testing::Contains(agent->Position())) << "it fidgets";
    });
}

TEST_F(Yard, AreasMeet) {
    game.Do([] {
        AddBox("More floor", {40, -0.5f, 0}, {40, 1, 40});
        const Vector3 here{10, 0, 0}, there{50, 0, 0};
        EXPECT_FALSE(Paths::instance->NearestPoint(there, 1));
        const Ref<WalkArea> second =
            CreateEmpty("Second area", {.position = Vector3{40, 0, 0}})->Add<WalkArea>();
        // Covers x from 19.5 to 60.5 and so overlaps the first floor, which ends at 20.
        second->size = {41, 10, 50};
        second->Bake();
        EXPECT_TRUE(Paths::instance->CanReach(here, there));
        // Just the straight line from 10 to 50: the seam between the areas adds no detour.
        EXPECT_NEAR(Paths::instance->Find(here, there).Length(), 40, 0.1f);
        FindFirst<WalkArea>()->SetEnabled(false);
        EXPECT_FALSE(Paths::instance->NearestPoint(here, 1));
        EXPECT_TRUE(Paths::instance->NearestPoint(there, 1));

        // Larger ones have a mesh of their own, on which they don't fit through the door.
        const Ref<WalkArea> large = CreateEmpty("For large ones")->Add<WalkArea>();
        large->kind = {.name = "large", .radius = 1.5f, .height = 3};
        large->Bake();
        EXPECT_FALSE(Paths::instance->CanReach(here, {-10, 0, 0}, "large"));
        EXPECT_TRUE(Paths::instance->CanReach(here, {10, 0, 10}, "large"));
        // Other measures need another mesh. Paths::Replace allows that here, as this area's ground
        // is the only one of its kind.
        large->kind.radius = 2;
        EXPECT_NO_THROW(large->Bake());
    });
}

TEST_F(Yard, LayersKeepWorldsApart) {
    // A small model of the world stands in the middle of the large one.
    TestGame other(Classes());
    other.Write("layers.json", R"({"Default": 0, "Model": 7})");
    other.Do([] {
        AddBox("Floor", {0, -0.5f, 0}, {40, 1, 40});
        // The model and its gate cover the middle on layer 7, which the area takes in as well
        // until its layers are named.
        AddBox("Model", {0, 1, 0}, {8, 2, 8})->object.layer = 7;
        const Ref<SceneObject> gate = CreateEmpty("Gate of the model");
        gate->layer = 7;
        gate->Add<Obstacle>()->size = {8, 2, 8};
        const Ref<WalkArea> area = CreateEmpty("Area")->Add<WalkArea>();
        EXPECT_FALSE(Paths::instance->NearestPoint({0, 0, 0}, 1));
        area->layers = {"Default"};
        area->Bake();
        EXPECT_TRUE(Paths::instance->NearestPoint({0, 0, 0}, 0.1f));
        // A name that layers.json doesn't have is refused instead of being ignored.
        area->layers = {"Modell"};
        EXPECT_ANY_THROW(area->Bake());
    });
}

TEST_F(Yard, IsMendedWhereSomethingHasGone) {
    game.Do([] {
        const Ref<WalkArea> area = FindFirst<WalkArea>();
        const std::size_t all = area->CountBaked();
        const Ref<SceneObject> wall = FindByName("Wall");
        wall->SetActive(false);
        // Only what the wall had to do with is baked again, and once that is done nothing is left
        // to mend.
        area->Mend();
        EXPECT_TRUE(Paths::instance->NearestPoint(wall->transform.Position().Flat(), 0.2f));
        EXPECT_GT(area->CountBaked(), 0);
        EXPECT_LT(area->CountBaked(), all);
        area->Mend();
        EXPECT_EQ(area->CountBaked(), 0);
    });
}

TEST_F(Yard, BakedGroundIsKeptInFiles) {
    game.Do([] {
        const Ref<WalkArea> area = FindFirst<WalkArea>();
        const std::string bytes = area->Save();
        const Path before = Paths::instance->Find({10, 0, 10}, {-10, 0, 10});

        // Any damage is noticed, and what was there before stays.
        for (std::size_t i = 0; i < bytes.size(); i += 1 + bytes.size() / 50) {
            // About 50 places are tried, each with one bit flipped and with the file cut off
            // there; the first cut leaves nothing of it.
            std::string damaged = bytes;
            damaged[i] ^= 4;
            EXPECT_ANY_THROW(area->Load(damaged)) << i;
            EXPECT_ANY_THROW(area->Load(bytes.substr(0, i))) << i;
        }
        EXPECT_EQ(Paths::instance->Find({10, 0, 10}, {-10, 0, 10}).corners, before.corners);

        // A file that is out of date does no harm.
        const Ref<SceneObject> wall = FindByName("Wall");
        const Vector3 inWall = wall->transform.Position().Flat();
        EXPECT_FALSE(Paths::instance->NearestPoint(inWall, 0.2f));
        // The file still knows the wall, but the surfaces have changed; Load has to go by the
        // surfaces.
        wall->SetActive(false);
        area->Load(bytes);
        EXPECT_TRUE(Paths::instance->NearestPoint(inWall, 0.2f));

        wall->SetActive(true);
        area->Load(bytes);
        EXPECT_EQ(Paths::instance->Find({10, 0, 10}, {-10, 0, 10}).corners, before.corners);
        // Ground from a file heeds obstacles too: this one is 3 m wide and closes the door of 2 m.
        CreateEmpty("Gate")->Add<Obstacle>()->size = {1, 2, 3};
    });
    game.Run(0.2f);
    game.Do([] { EXPECT_FALSE(Paths::instance->CanReach({10, 0, 10}, {-10, 0, 10})); });
}

// The area names the baked file "hall" and uses colliders, which puts the post in the way. The
// floor is a square of 18 m in two triangles, with their corners in the order that faces up: for
// 0, 1, 2 the cross product has the height 18 * 18 = 324.
constexpr const char* Hall = R"({"objects": [
    {"name": "Guard", "components": {"Agent": {"speed": 2}}},
    {"name": "Area", "components": {"WalkArea": {"size": [50, 10, 50], "usesColliders": true, "baked": "hall"}}},
    {"name": "Post", "position": [-5, 0, -5], "components": {"CapsuleCollider": {"radius": 0.5, "height": 4}}},
    {"name": "Floor", "components": {"WalkSurface": {"shape": "Mesh",
        "points": [[-9, 0, -9], [-9, 0, 9], [9, 0, 9], [9, 0, -9]], "triangles": [0, 1, 2, 0, 2, 3]}}}]})";

TEST_F(Yard, ScenesNameTheirGround) {
    TestGame other(Classes());
    other.Write("scenes/hall.json", Hall);
    // The first round finds no file, bakes the ground itself and writes the file at its end; the
    // second round then reads it.
    for (const bool isBaked : {false, true})
        other.Do([&] {
            EXPECT_TRUE(other.Get().scenes.Load("hall"));
            EXPECT_EQ(other.TakeErrors().empty(), isBaked) << "a missing file is told, and does no harm";
            EXPECT_TRUE(FindFirst<Agent>()->SetDestination({5, 0, 5}));
            EXPECT_EQ(FindFirst<Agent>()->Status(), PathStatus::Complete);
            EXPECT_FALSE(Paths::instance->NearestPoint({-5, 0, -5}, 0.2f))
                << "what is solid stands in the way";
            FindFirst<WalkArea>()->BakeFile();
        });
}

TEST_F(Yard, GroundThatIsStillBeingReadMissesNothing) {
    TestGame other(Classes());
    other.Write("scenes/hall.json", Hall);
    other.Write("paths/hall.walk", "damaged");
    // CanReach settles ground that is still expected, so it can be asked in the very frame in
    // which the scene is loaded.
    const auto canCross = [] { return Paths::instance->CanReach({5, 0, 5}, {5, 0, -5}); };
    other.Do([&] {
        other.Get().scenes.Load("hall");
        EXPECT_TRUE(canCross()) << "it is baked anew";
        EXPECT_THAT(other.TakeErrors(), ElementsAre(HasSubstr("can't be used")));
        FindFirst<WalkArea>()->BakeFile();

        other.Get().scenes.Load("hall");
        // Turned off before its ground has come, the area must not bring it in any more.
        FindFirst<WalkArea>()->object.SetActive(false);
    });
    other.Run(0.2f);
    other.Do([&] {
        EXPECT_FALSE(Paths::instance->NearestPoint({5, 0, 5}, 1)) << "its area has gone before it came";
        other.Get().scenes.Load("hall");
        // Put up while the ground is still being read: Paths::Touch keeps its box with the
        // expected ground, and Settle hands it to the mesh. At 40 m it is wider than the floor,
        // and parts the two points of `canCross`.
        CreateEmpty("Gate")->Add<Obstacle>()->size = {40, 3, 1};
    });
    other.Run(0.2f);
    other.Do([&] {
        EXPECT_TRUE(Paths::instance->NearestPoint({5, 0, 5}, 1));
        EXPECT_FALSE(canCross()) << "the gate came in between";
    });
}

TEST_F(Yard, WhatIsNoNumberIsRefusedByName) {
    game.Do([] { AddAgent({5, 0, 5})->SetDestination({5, 0, 15}); });
    // Each act hands over a value that is no number; the message has to name the object, the
    // component and, for the agent, the value.
    const struct {
        std::function<void(Agent&)> act;
        const char* message;
    } cases[] = {
        {[](Agent& it) {
             it.SetDestination({NaN, 0, 0});
         },
         "/Unit:Agent: the destination"},
        {[](Agent& it) {
             it.Warp({0, NaN, 0});
         },
         "/Unit:Agent: the position"},
        {[](Agent& it) {
             it.Move({0, 0, NaN});
         },
         "/Unit:Agent: the move"},
        {[](Agent& it) { it.speed = NaN; }, "/Unit:Agent: the speed"},
        {[](Agent& it) {
             // Puts right what the case before has done, or its error could come again.
             it.speed = 3;
             AddBox("Bad floor", {0, 0, 0}, {1, NaN, 1});
             Bake();
         },
         "/Bad floor:WalkSurface: "},
        {[](Agent&) { CreateEmpty("Bad gate")->Add<Obstacle>()->size.x = NaN; }, "/Bad gate:Obstacle: "},
    };
    for (const auto& it : cases) {
        game.Do([&] { it.act(*FindFirst<Agent>()); });
        game.Run(0.1f);
        // Several frames have passed, yet the error is told just once.
        EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr(it.message)));
    }
    game.Run(6);
    // None of this has changed the first destination, and the agent still gets there.
    game.Do([] { EXPECT_LT(Distance(FindFirst<Agent>()->Position(), {5, 0, 15}), 0.1f); });
}

TEST_F(Yard, EveryRunIsTheSame) {
    TestGame second(Classes());
    std::vector<TestGame*> games{&game, &second};
    second.Do([] { Build(2); });
    for (TestGame* each : games)
        each->Do([] {
            // 120 agents are more than Crowd handles without sharing: they make eight pieces of up
            // to 16 for the workers, and finding the first ways takes several frames at 32 a
            // frame. The order in which threads finish must not show.
            Random random(1);
            for (int i = 0; i < 120; ++i)
                AddAgent({random.Float(2, 18), 0, random.Float(-18, 18)})
                    ->SetDestination({random.Float(-18, -2), 0, random.Float(-18, 18)});
        });
    std::vector<std::vector<Vector3>> places(2);
    for (int frame = 0; frame < 900; ++frame)
        for (std::size_t i = 0; i < games.size(); ++i) {
            games[i]->Step();
            games[i]->Do([&] {
                if (frame == 300)
                    CreateEmpty("House", {.position = Vector3{-8, 0, 0}})->Add<Obstacle>()->size = {5, 3, 9};
                // Nine samples of 120 places, at frames 99, 199 and so on up to 899.
                if (frame % 100 == 99)
                    for (const Ref<Agent>& agent : FindAll<Agent>())
                        places[i].push_back(agent->Position());
            });
        }
    // Compared without tolerance, so even a difference in the last digit fails.
    EXPECT_EQ(places[0], places[1]);
}

}  // namespace
