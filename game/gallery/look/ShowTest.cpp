#include <gmock/gmock.h>

#include "engine/animation/Animator.h"
#include "engine/content/Content.h"
#include "engine/content/Scenes.h"
#include "engine/content/Templates.h"
#include "engine/effects/Decal.h"
#include "engine/effects/Particles.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "game/gallery/look/Circuit.h"
#include "game/gallery/look/Floor.h"
#include "game/gallery/look/Raider.h"
#include "game/gallery/look/Sentry.h"
#include "game/testing/WholeGame.h"

namespace {

void RunSecond(WholeGame& game) {
    for (int frame = 0; frame < 20; ++frame)
        game.Step(0.05f);
}

TEST(Show, TheDesertBattleGoesOnWithoutEndAndWithoutGrowing) {
    WholeGame game;
    game.Do([&] { game.Get().scenes.Load("gallery/look"); });
    std::map<std::string, std::set<std::uint64_t>> dead;
    std::set<std::string> states;
    for (int second = 0; second < 90; ++second) {
        RunSecond(game);
        game.Do([&] {
            int inSight = 0;
            for (const Ref<Raider>& raider : FindAll<Raider>()) {
                const Vector3 at = raider->transform.Position();
                states.insert(raider->object.Get<Animator>()->State());
                inSight += raider->IsAlive() && at.z < 90;
                if (!raider->IsAlive())
                    dead[raider->object.Name()].insert(raider->object.Number());
                ASSERT_GT(at.y, FloorAt(at).value().point.y - 0.1f) << raider->Path();
            }
            EXPECT_GE(inSight, 6) << "after " << second;
            EXPECT_LT(FindAll<Particles>().size(), 400u);
            EXPECT_LT(FindAll<Decal>().size(), 80u);
        });
    }
    EXPECT_THAT(states, testing::IsSupersetOf({"Walk", "Fly", "Attack", "Death"}));
    EXPECT_EQ(dead.size(), 4u) << "kinds of raiders that were shot";
    EXPECT_GT(dead["Show runner(Clone)"].size(), 16u) << "more than there were at first";
    game.Do([] {
        for (const Ref<Sentry>& sentry : FindAll<Sentry>())
            EXPECT_GT(sentry->ShotsFired(), 8) << sentry->Path();
    });
}

TEST(Show, TheNestsCreaturesGoRoundAtTheirSpeeds) {
    WholeGame game;
    std::vector<Ref<Circuit>> creatures;
    game.Do([&] {
        game.Get().scenes.Load("gallery/nest");
        creatures = FindAll<Circuit>();
    });
    ASSERT_FALSE(creatures.empty());
    game.Step(0.05f);
    // Long enough for each to pass the point where its loop closes.
    for (int frame = 0; frame < 600; ++frame) {
        std::vector<Vector3> before;
        for (const Ref<Circuit>& creature : creatures)
            before.push_back(creature->transform.Position());
        game.Step(0.05f);
        for (std::size_t i = 0; i < creatures.size(); ++i) {
            const Vector3 velocity = (creatures[i]->transform.Position() - before[i]) / 0.05f;
            ASSERT_NEAR(Dot(velocity, creatures[i]->transform.Forward()) / creatures[i]->speed, 1, 0.15f);
        }
    }
}

TEST(Show, EveryReadyEffectThatEndsTakesItselfAway) {
    WholeGame game;
    std::vector<Ref<SceneObject>> effects;
    game.Do([&] {
        for (const auto& [name, file] : game.Get().content.Templates())
            if (file.find("templates/effects/") != std::string::npos && name != "Beam")
                effects.push_back(Create(*Template(name)));
    });
    ASSERT_GT(effects.size(), 10u);
    for (int second = 0; second < 30; ++second)
        RunSecond(game);
    for (const Ref<SceneObject>& effect : effects)
        if (effect)
            EXPECT_TRUE(effect->Get<Particles>() && effect->Get<Particles>()->IsEmitting()) << effect->Name();
}

}  // namespace
