/*
 * Sends three scenes through a single `ViewIdCheck`, so that the ids noted in the first two count
 * when the faulty third one comes.
 */
#include "engine/network/ViewIdCheck.h"

#include "engine/network/testing/Probe.h"

using testing::ElementsAre;
using testing::HasSubstr;

TEST(ViewIdCheck, FindsIdsThatAreMissingTakenOrOutOfTheirRange) {
    ProbedPeers peers;
    // Fine shares id 1 with the loaders of the other scenes and passes. Twice clashes with Fine,
    // and Elsewhere with Cellar in Yard, which is inactive. The 200 of Free is below 32768.
    peers.Write("scenes/Wrong.json", R"({"objects": [
        {"name": "Fine", "components": {"NetworkView": {"id": 1}}},
        {"name": "Twice", "components": {"NetworkView": {"id": 1}}},
        {"name": "Elsewhere", "components": {"NetworkView": {"id": 100}}},
        {"name": "Missing", "active": false, "components": {"NetworkView": {}}},
        {"name": "Free", "components": {"NetworkView": {"id": 200, "isFree": true}}}]})");
    TestGame& game = peers.Add();
    game.Do([&] {
        ViewIdCheck check;
        for (const char* scene : {"Menu", "Yard", "Wrong"})
            check.Check(scene, game.Get().scenes.Check(scene));
    });
    // `ElementsAre` allows no further error, so this also shows that Menu, Yard and Fine pass.
    EXPECT_THAT(game.TakeErrors(), ElementsAre(HasSubstr("/Fine in Wrong"), HasSubstr("/Cellar in Yard"),
                                               HasSubstr("/Missing"), HasSubstr("/Free")));
}
