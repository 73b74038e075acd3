/*
 * Plays small scenes through the real game loop and checks what particles, trails, tracers, decals
 * and star fields have done after a given time. Stage writes the layers and a scene as JSON, loads
 * it, and hands out components by path; It, Floor and Positions build the scene text and read
 * particles back in world space. Tests change objects inside Do and let time pass with Step or
 * Run. Expected numbers follow from speeds, times and sizes written in each scene, so a change to
 * one of those needs the other worked out again.
 */
#include <gmock/gmock.h>

#include "engine/content/Scenes.h"
#include "engine/effects/Classes.h"
#include "engine/effects/Decal.h"
#include "engine/effects/Particles.h"
#include "engine/effects/StarField.h"
#include "engine/effects/Tracer.h"
#include "engine/effects/Trail.h"
#include "engine/effects/WorldLine.h"
#include "engine/objects/Find.h"
#include "engine/physics/Classes.h"
#include "engine/testing/TestGame.h"

namespace {

/// A game with a scene of the given objects.
class Stage : public TestGame {
public:
    // The files must be written before the scene is loaded, as its objects name layers from
    // layers.json.
    explicit Stage(const std::string& objects) : TestGame(Classes()) {
        Write("layers.json", R"({"Default": 0, "Alive": 8, "Ground": 12})");
        Write("scenes/stage.json", R"({"objects": [)" + objects + "]}");
        Do([&] { Get().scenes.Load("stage"); });
    }

    // Gives an empty Ref when there is no object at the path, which tests use to see that one was
    // destroyed. It looks anew at each call.
    template <class T = Particles>
    Ref<T> At(const char* path = "/It") {
        Ref<T> found;
        Do([&] {
            if (const Ref<SceneObject> object = FindByPath(path))
                found = object->Get<T>();
        });
        return found;
    }

private:
    // Static, since it runs before the base class is constructed.
    static ClassList Classes() {
        ClassList classes;
        AddEffectClasses(classes);
        AddPhysicsClasses(classes);
        return classes;
    }
};

// `more` lands in front of the components, so it must end with a comma when it isn't empty.
std::string It(const std::string& fields, const std::string& more = "") {
    return R"({"name": "It", )" + more + R"("components": {"Particles": {)" + fields + "}}}";
}

std::vector<Vector3> Positions(const Particles& particles) {
    std::vector<Vector3> positions;
    for (const Particle& particle : particles.Alive())
        positions.push_back(particles.ToWorld().Point(particle.position));
    return positions;
}

// Its top lies at height 0 and its edges at 10 metres. The trailing comma means that another
// object has to follow it.
const std::string Floor = R"({"name": "Floor", "layer": "Ground", "position": [0, -0.5, 0],
    "components": {"BoxCollider": {"size": [20, 1, 20]}}},)";

// Two seconds are cut into 20, 180 or 500 frames, and the count must not change. Lifetime 9 keeps
// any from dying meanwhile. A rate of 10.4 gives 20.8, so 20 whole ones; rounds of 0.07 seconds
// begin 29 times, with 2 each that is 58; rounds of 0.3 begin 7 times. The burst at time 1 falls
// on the very end of its round and still counts, and the huge rate stops at `most`.
TEST(Particles, AreBornAlikeAtAnyFrameRate) {
    const std::pair<const char*, std::size_t> cases[] = {
        {R"("rate": 10.4, "loops": true)", 20},
        {R"("rate": 21, "duration": 0.5)", 10},
        {R"("bursts": [{"count": 3}, {"count": 4, "time": 1}])", 7},
        {R"("bursts": [{"count": 3}], "duration": 0)", 3},
        {R"("bursts": [{"count": 2}], "duration": 0.07, "loops": true)", 58},
        {R"("bursts": [{"count": 1}], "duration": 0.3, "loops": true)", 7},
        {R"("rate": 1e30, "loops": true, "most": 50)", 50}};
    for (const auto& [fields, count] : cases)
        for (const int frames : {20, 180, 500}) {
            Stage stage(It(std::string(fields) + R"(, "lifetime": 9)"));
            for (int i = 0; i < frames; ++i)
                stage.Step(2.0f / frames);
            EXPECT_EQ(stage.At()->Alive().size(), count) << fields << " in " << frames;
        }
}

// The turn by 90 degrees points forward along x. After one second, scale 2 makes speed 3 into 6
// metres, and the fall of 9.81 / 2 into 9.81. Moving the object afterwards takes along those in
// local space and leaves those in world space at z 0.
TEST(Particles, FlyAsThrownThingsDoAndGrowWithTheirObject) {
    for (const char* space : {"World", "Local"}) {
        Stage stage(It(R"("bursts": [{"count": 1}], "speed": 3, "gravity": 1, "lifetime": 5, "space": ")" +
                           std::string(space) + '"',
                       R"("rotation": [0, 90, 40], "scale": 2,)"));
        for (int i = 0; i < 10; ++i)
            stage.Step(0.1f);
        EXPECT_LT(Distance(Positions(*stage.At()).at(0), {6, -9.81f, 0}), 0.01f) << space;
        stage.Do([&] { stage.At()->transform.SetPosition({0, 0, 5}); });
        EXPECT_NEAR(Positions(*stage.At()).at(0).z, space == std::string("Local") ? 5 : 0, 0.01f);
    }
}

// A way of 4.5 metres at one per metre gives 4, at 101 to 104. The jump to 100 leaves none,
// because the first frame has no earlier place to measure from.
TEST(Particles, LieEvenlyAlongTheWayOfAFastSource) {
    Stage stage(It(R"("ratePerMetre": 1, "loops": true)"));
    stage.Do([&] { stage.At()->transform.SetPosition({100, 0, 0}); });  // before its first frame: no way
    stage.Step();
    stage.Do([&] { stage.At()->transform.SetPosition({104.5f, 0, 0}); });
    stage.Step();
    const std::vector<Vector3> positions = Positions(*stage.At());
    ASSERT_EQ(positions.size(), 4u);
    for (int i = 0; i < 4; ++i)
        EXPECT_NEAR(positions[i].x, 101 + i, 0.001f);
}

// Without a seed, two fresh games agree on their first play, but a second play in the same game
// differs. With a seed, every play is alike. Clear comes first, as the particles already play from
// being enabled.
TEST(Particles, AreTheSameInEveryRunAndWithASeedEveryTime) {
    const std::string spray =
        R"("bursts": [{"count": 20}], "angle": [0, 30], "speed": [1, 5], "swirl": 1, "drag": 1)";
    const auto play = [](Stage& stage) {
        stage.Do([&] {
            stage.At()->Clear();
            stage.At()->Play();
        });
        stage.Run(0.3f);
        return Positions(*stage.At());
    };
    Stage one(It(spray)), other(It(spray)), seeded(It(spray + R"(, "seed": 7)"));
    const std::vector<Vector3> first = play(one);
    EXPECT_EQ(first, play(other));
    EXPECT_NE(first, play(one));
    EXPECT_EQ(play(seeded), play(seeded));
}

// The parent's particles live 0.2 seconds and the child's 1. Half a second after Stop the child's
// still fly, so the effect is playing though it no longer emits; a second later it has ended and
// hidden its object. The second round shows that enabling it again lets it end once more.
TEST(Particles, EndOnceWhenAllBelowHaveLivedTheirLives) {
    Stage stage(
        It(R"("rate": 50, "loops": true, "lifetime": 0.2, "ending": "Hide")",
           R"("children": [{"components": {"Particles": {"rate": 50, "loops": true, "lifetime": 1}}}],)"));
    const Ref<Particles> it = stage.At();
    int ends = 0;
    it->Ended.Listen([&] { ++ends; });
    for (const int round : {1, 2}) {
        stage.Run(0.5f);
        stage.Do([&] { it->Stop(); });
        stage.Run(0.5f);
        EXPECT_FALSE(it->IsEmitting());
        EXPECT_TRUE(it->IsPlaying());
        EXPECT_EQ(ends, round - 1);
        stage.Run(1);
        EXPECT_EQ(ends, round);
        EXPECT_FALSE(it->object.IsActive());
        stage.Do([&] { it->object.SetActive(true); });
    }
}

// Waiting for 2 seconds, longer than a round, must not count as having ended, or the object would
// be destroyed. Emit adds three without starting the rate. At clock scale 0 they neither move nor
// age; then 1.1 seconds outlast their default lifetime of 1.
TEST(Particles, WaitToBePlayedAndStandStillInAPause) {
    Stage stage(It(R"("rate": 50, "speed": 1, "playsWhenEnabled": false, "ending": "Destroy")"));
    stage.Run(2);
    ASSERT_TRUE(stage.At());
    EXPECT_FALSE(stage.At()->IsPlaying());
    stage.Do([&] { stage.At()->Emit(3); });
    stage.Get().clock.scale = 0;
    stage.Run(2);
    EXPECT_THAT(Positions(*stage.At()), testing::ElementsAre(Vector3(), Vector3(), Vector3()));
    stage.Get().clock.scale = 1;
    stage.Run(1.1f);
    EXPECT_FALSE(stage.At());
}

// Five particles fly down from height 5 and meet the floor in the same frame, so there is one
// touch with five points. `height` is the side on which they must end, more than 10 metres away: 1
// above after a bounce, -1 below when their layers don't include the floor.
TEST(Particles, TellWhatTheyHitAndBounceOrDie) {
    struct Case {
        const char* fields;
        int touches;
        std::size_t left;
        float height;
    };
    for (const Case& c : {Case{R"("meets": ["Ground"], "bounce": 0.5)", 1, 5, 1},
                          Case{R"("meets": ["Ground"], "bounce": 0.5, "space": "Local")", 1, 5, 1},
                          Case{R"("meets": ["Ground"], "diesOnContact": true)", 1, 0, 0},
                          Case{R"("meets": ["Alive"])", 0, 5, -1}}) {
        Stage stage(Floor + It(R"("bursts": [{"count": 5}], "speed": 300, )" + std::string(c.fields),
                               R"("position": [1, 5, 0], "rotation": [90, 0, 0],)"));
        int touches = 0;
        stage.At()->Touched.Listen([&](const ParticleTouch& touch) {
            ++touches;
            EXPECT_EQ(touch.object->Name(), "Floor");
            ASSERT_EQ(touch.points.size(), 5u);
            EXPECT_LT(Distance(touch.points[0].position, {1, 0, 0}), 0.01f);
            EXPECT_GT(touch.points[0].normal.y, 0.99f);
        });
        stage.Run(0.2f);
        EXPECT_EQ(touches, c.touches) << c.fields;
        EXPECT_EQ(stage.At()->Alive().size(), c.left) << c.fields;
        for (const Vector3 position : Positions(*stage.At()))
            EXPECT_GT(position.y * c.height, 10) << c.fields;
    }
}

// Other lies in the way but isn't watched, and Aside is watched but lies off it, so Player alone
// is entered. At speed 900 a step leaps about 10 metres, right over the sphere, which is why the
// whole way has to be tested.
TEST(Particles, EnterEachWatchedColliderOnceHoweverFast) {
    for (const char* speed : {"10", "900"}) {
        Stage stage(
            R"({"name": "Player", "position": [0, 0, 4], "components": {"SphereCollider": {"trigger": true}}},
                       {"name": "Other", "position": [0, 0, 2], "components": {"SphereCollider": {}}},
                       {"name": "Aside", "position": [3, 0, 2], "components": {"SphereCollider": {}}},)" +
            It(R"("bursts": [{"count": 3}], "watched": ["/Aside", "/Player"], "speed": )" +
               std::string(speed)));
        // An empty reference among the watched must be passed over.
        stage.At()->watched.emplace_back();
        std::vector<std::pair<std::string, std::size_t>> entries;
        stage.At()->Entered.Listen([&](const ParticleEntry& entry) {
            entries.emplace_back(entry.collider->object.Name(), entry.positions.size());
        });
        stage.Run(0.9f);
        EXPECT_THAT(entries, testing::ElementsAre(std::pair("Player", 3))) << speed;
    }
}

// The listener destroys the object in the middle of its own event. With 500 born a second more
// touches would follow, so a count of 1 shows that nothing is told afterwards.
TEST(Particles, MayBeDestroyedByWhoHearsOfThem) {
    Stage stage(Floor +
                It(R"("rate": 500, "speed": 50, "meets": ["Ground"], "ending": "Hide", "startsFull": true)",
                   R"("position": [0, 1, 0], "rotation": [90, 0, 0],)"));
    int touches = 0;
    stage.At()->Touched.Listen([&](const ParticleTouch&) {
        ++touches;
        stage.At()->object.Destroy();
    });
    stage.Run(0.2f);
    EXPECT_EQ(touches, 1);
}

// A ninth of a metre per step is 10 metres a second, so half a second reaches 5 metres back,
// filled after 45 steps; the check waits for 60. The first place is already 1/9, which leaves 179
// steps travelled. At rest the trail shrinks to less than one `step`.
TEST(Trails, ReachBackAsFarAsTheirTime) {
    Stage stage(R"({"name": "It", "components": {"Trail": {"seconds": 0.5, "step": 1}}})");
    const Ref<Trail> trail = stage.At<Trail>();
    for (int frame = 1; frame <= 180; ++frame) {
        stage.Do([&] { trail->transform.SetPosition({frame / 9.0f, 0, 0}); });
        stage.Step();
        if (frame > 60)
            ASSERT_NEAR(trail->Points().back().x, frame / 9.0f - 5, 0.01f);
    }
    EXPECT_LE(trail->Points().size(), 7u);
    EXPECT_NEAR(trail->Travelled(), 179 / 9.0, 0.01);
    stage.Run(1);
    EXPECT_LT(Distance(trail->Points().back(), trail->transform.Position()), 1);
}

// The flight takes 0.07 seconds: many short frames, or less than one long one that would
// overshoot. The tolerance allows x from 0 to 7, the two ends. The tracer is gone once it has
// arrived, which ends the loop.
TEST(Tracers, ArriveOnceAndNeverShowBeyondTheirEnds) {
    for (const float frame : {0.004f, 0.1f}) {
        Stage stage(
            R"({"name": "It", "components": {"Tracer": {"speed": 100, "length": 3}, "WorldLine": {}}})");
        const Ref<Tracer> tracer = stage.At<Tracer>();
        std::vector<Vector3> arrivals;
        tracer->Arrived.Listen([&] { arrivals.push_back(tracer->transform.Position()); });
        stage.Do([&] { tracer->FlyTo({7, 0, 0}); });
        for (int i = 0; i < 40 && tracer; ++i) {
            for (const Vector3 point : stage.At<WorldLine>()->points)
                EXPECT_NEAR(point.x, 3.5f, 3.501f);
            stage.Step(frame);
        }
        EXPECT_FALSE(tracer);
        ASSERT_EQ(arrivals.size(), 1u);
        EXPECT_LT(Distance(arrivals[0], {7, 0, 0}), 0.001f);
    }
}

// Size 1 at scale 2 puts the corners at x 8.8, 9.8 and 10.8, and the last column hangs over the
// floor's edge at 10, so it stays at the object's height of 0.3. At 1.5 of 2 seconds half the fade
// is left; at 2.1 the object is destroyed.
TEST(Decals, LieOnWhatIsBehindThemEndAtItsEdgeAndFade) {
    Stage stage(Floor + R"({"name": "It", "position": [9.8, 0.3, 0], "rotation": [-90, 0, 0], "scale": 2,
        "components": {"Decal": {"squares": 2, "lifetime": 2, "fade": 1}}})");
    const Ref<Decal> decal = stage.At<Decal>();
    stage.Run(1.5f);
    ASSERT_EQ(decal->Corners().size(), 9u);
    for (const Decal::Corner& corner : decal->Corners()) {
        const Vector3 at = decal->transform.PointToWorld(corner.position);
        EXPECT_EQ(corner.isOnSurface, at.x < 10);
        EXPECT_NEAR(at.y, corner.isOnSurface ? 0 : 0.3f, 0.01f);
    }
    EXPECT_NEAR(decal->LookNow().colour.a, 0.5f, 0.02f);
    stage.Run(0.6f);
    EXPECT_FALSE(decal);
}

// The object sinks by 0.2 metres. A kept shape sinks with it to -0.2, and a following one is found
// again at 0.
TEST(Decals, FollowTheGroundWhereToldTo) {
    for (const bool follows : {false, true}) {
        Stage stage(Floor + R"({"name": "It", "position": [0, 0.3, 0], "rotation": [-90, 0, 0],
            "components": {"Decal": {"follows": )" +
                    (follows ? "true" : "false") + "}}}");
        const Ref<Decal> decal = stage.At<Decal>();
        stage.Run(0.1f);
        stage.Do([&] { decal->transform.SetPosition({0, 0.1f, 0}); });
        stage.Run(0.1f);
        for (const Decal::Corner& corner : decal->Corners())
            EXPECT_NEAR(decal->transform.PointToWorld(corner.position).y, follows ? 0 : -0.2f, 0.01f);
    }
}

// Unit directions spread evenly would put a fifth, about 20000, within 0.2 of the middle plane;
// the band must hold more than half.
TEST(StarFields, CrowdIntoABandAndHaveFewBrightStars) {
    Stage stage(R"({"name": "It", "components": {"StarField": {}}})");
    const std::vector<Star>& stars = *stage.At<StarField>()->Stars();
    ASSERT_EQ(stars.size(), 100000u);
    EXPECT_GT(std::ranges::count_if(stars, [](Star star) { return std::abs(star.place.y) < 0.2f; }), 50000);
    EXPECT_THAT(std::ranges::count_if(stars, [](Star star) { return star.colour.a > 1; }),
                testing::AllOf(testing::Gt(100), testing::Lt(1000)));
}

}  // namespace
