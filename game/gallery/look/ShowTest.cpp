/*
 * Plays gallery scenes and effect templates in a whole game, in fixed steps of 0.05 seconds, and
 * checks what is there as time goes on. The battle has to keep up its numbers without piling up
 * effects, the creatures have to move the way they face, and effects that end have to remove
 * themselves.
 */
#include <gmock/gmock.h>

#include "engine/content/Content.h"
#include "engine/content/Scenes.h"
#include "engine/content/Templates.h"
#include "engine/effects/Decal.h"
#include "engine/effects/Particles.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "game/gallery/look/Circuit.h"
#include "game/testing/WholeGame.h"
#include "game/units/TalvecAISystem.h"

namespace {

// Twenty steps of 0.05 make one second of game time.
void RunSecond(WholeGame& game) {
    for (int frame = 0; frame < 20; ++frame)
        game.Step(0.05f);
}

TEST(Show, TheDesertBattleGoesOnWithoutEndAndWithoutGrowing) {
    WholeGame game;
    game.Do([&] { game.Get().scenes.Load("gallery/look"); });
    // Ids in a set, as a body that lies there for several seconds is met again at each count.
    std::map<std::string, std::set<int>> fallen;
    for (int second = 0; second < 90; ++second) {
        RunSecond(game);
        game.Do([&] {
            int droids = 0, aliens = 0;
            for (const Ref<TalvecAISystem>& unit : FindAll<TalvecAISystem>())
                if (unit->IsDead)
                    fallen[unit->AIName].insert(unit->id);
                else
                    ++(unit->teamId == ZelvorActor::AlienTeam ? aliens : droids);
            // The least numbers are asked for from the seventh second on, the upper bounds below
            // from the first.
            if (second > 5) {
                EXPECT_GE(droids, 4) << "after " << second;
                EXPECT_GE(aliens, 15) << "after " << second;
            }
            EXPECT_LT(FindAll<Particles>().size(), 400u);
            EXPECT_LT(FindAll<Decal>().size(), 80u);
        });
    }
    EXPECT_GE(fallen.size(), 4u) << "kinds of units that were shot";
    // If no such unit fell, the index makes an empty set and the test fails here in the ordinary
    // way.
    EXPECT_GT(fallen["Bug"].size(), 12u) << "more than there were at first";
}

TEST(Show, TheNestsCreaturesGoRoundAtTheirSpeeds) {
    WholeGame game;
    std::vector<Ref<Circuit>> creatures;
    game.Do([&] {
        game.Get().scenes.Load("gallery/nest");
        creatures = FindAll<Circuit>();
    });
    ASSERT_FALSE(creatures.empty());
    // One step before measuring, so that whatever the first frame does to a position is not taken
    // for speed.
    game.Step(0.05f);
    // Long enough for each to pass the point where its loop closes.
    for (int frame = 0; frame < 600; ++frame) {
        std::vector<Vector3> before;
        for (const Ref<Circuit>& creature : creatures)
            before.push_back(creature->transform.Position());
        game.Step(0.05f);
        for (std::size_t i = 0; i < creatures.size(); ++i) {
            const Vector3 velocity = (creatures[i]->transform.Position() - before[i]) / 0.05f;
            // The share of its speed that goes straight ahead: at speed 2, a step of 0.1 metres
            // forward gives 0.1 / 0.05 / 2 = 1. Sliding sideways gives 0 and walking backwards -1,
            // so this checks direction and pace together.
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
    // Without this the loop at the end would pass on an empty list, for instance after the folder
    // was renamed.
    ASSERT_GT(effects.size(), 10u);
    for (int second = 0; second < 30; ++second)
        RunSecond(game);
    // An empty reference is an effect that has removed itself. One that is left after 30 seconds
    // must still be emitting, as endless ones do.
    for (const Ref<SceneObject>& effect : effects)
        if (effect)
            EXPECT_TRUE(effect->Get<Particles>() && effect->Get<Particles>()->IsEmitting()) << effect->Name();
}

}  // namespace
