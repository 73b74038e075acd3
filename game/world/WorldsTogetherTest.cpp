/*
 * Runs several players' games side by side over a poor connection and checks that they build,
 * share and win the same worlds. The fixture's travel step takes host and guest into a world and
 * compares a text made from each one's copy; a third player can join later and is compared in the
 * same way. The tests then play on from there: doors are opened, ambushes sprung, nests slain and
 * the host removed, and the remaining games must still agree on state and outcome.
 */
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Model.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/actors/visuals/Floating.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/match/TestMatch.h"
#include "game/match/modes/StageConfig.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/scripted/Senses.h"
#include "game/units/aliens/EnemyVolumeSpawner.h"
#include "game/world/TestMap.h"
#include "game/world/generator/DungeonGenerator.h"
#include "game/world/generator/DungeonRoom.h"
#include "game/world/generator/DungeonSeal.h"
#include "game/world/map/EditorDoorController.h"
#include "game/world/terrain/TerrainGenerator.h"

namespace {

/// All that has to be the same for everybody.
std::string WorldAsText() {
    const WorldBuilder& builder = *WorldBuilder::instance;
    std::string text = MapRecords::World::ToJSON(builder.currentWorld);
    // Height is left out here, and an empty reference is written as "none" at the origin, so that
    // an object one game lacks shows up as a difference in the text.
    const auto add = [&](const Ref<SceneObject>& object) {
        const Vector3 place = object ? object->transform.Position() : Vector3();
        text += "\n" + (object ? object->Name() : "none") + " " + std::to_string(place.x) + " " +
                std::to_string(place.z);
    };
    // Heights are written with six decimals, so terrain that is only nearly the same counts as
    // different.
    for (const Vector3 point : builder.terrainL->GetVertices())
        text += " " + std::to_string(point.y);
    // Children are written in the order they hang there, so the same props built in another order
    // differ too. Each world compared must have all three holders, since the result of the search
    // is used unchecked.
    for (const char* holder : {"Props", "Rocks", "Dungeon"})
        for (const Ref<SceneObject>& child : builder.object.FindChild(holder)->Children())
            add(child);
    for (const Ref<StageConfig>& stage : FindAll<StageConfig>(Inactive::Include))
        add(stage->mainBase);
    for (const Ref<SceneObject>& start : TheHub().playerSpawnLocationsA)
        add(start);
    // What the aliens are after may move, and in the wreck it is whoever the master has seen.
    const bool hasTarget = TheDirector().target && !builder.currentWorld.dungeonProcedural;
    return text + (hasTarget ? TheDirector().target->Name() : "");
}

/// Ann and Ben go from world to world, on a bad line; Cleo joins them there.
class Worlds : public testing::Test {
protected:
    // The fixture's members are built before this runs, so hosting and Ben's joining are called
    // before the line turns bad.
    void SetUp() override { story.peers.Weather() = {.delay = 0.1f, .loss = 0.05f}; }

    // A fatal assertion in here only leaves this helper, so callers wrap it in
    // ASSERT_NO_FATAL_FAILURE to stop as well.
    void Travel(const std::string& scene, GameType mode, const std::string& uid, int seed = 0) {
        ben.game.Do([&] { PrepareForWorld(scene, mode); });
        ann.game.Do([&] { GoToWorld(scene, mode, uid, seed); });
        // Ben must first be seen without a loaded world. Otherwise the one he is about to leave
        // would satisfy the next wait, and the old worlds would be compared.
        ASSERT_TRUE(ben.Sees(std::not_fn(IsWorldLoaded)));
        for (Story::Player* player : {&ann, &ben})
            ASSERT_TRUE(player->Sees(IsWorldLoaded));
        // Comparing inside EXPECT_TRUE keeps a failure from printing both very long texts.
        EXPECT_TRUE(ben.Ask(WorldAsText) == ann.Ask(WorldAsText));
    }

    // Ann must still be in the game, for she is asked which scene to join and her world is what
    // the newcomer's is measured against.
    Story::Player& Late() {
        Story::Player& cleo = story.Join("Cleo", "Ann", Story::Gear::Mouse,
                                         ann.Ask([] { return Game::Current()->scenes.Active().Name(); }));
        EXPECT_TRUE(cleo.Sees(IsWorldLoaded));
        EXPECT_TRUE(cleo.Ask(WorldAsText) == ann.Ask(WorldAsText));
        return cleo;
    }

    void ExpectVictoryOf(std::initializer_list<Story::Player*> players) {
        for (Story::Player* player : players)
            EXPECT_TRUE(player->Sees([] { return TheHub().LastGameWon; }));
    }

    Story story;
    // Members are initialised in the order they are declared: the story first, then the host, then
    // the guest who joins her by name.
    Story::Player& ann = story.Host("Ann");
    Story::Player& ben = story.Join("Ben", "Ann");
};

TEST_F(Worlds, EachSampleIsTheSameForAll) {
    // The short run takes every fourth map: 1, 5, 9 and so on. That is why the newcomer's check
    // below picks 5, a number both runs pass through.
    for (int number = 1; number <= SampleMaps; number += AskedForMany() ? 1 : 4) {
        SCOPED_TRACE(number);
        const std::string mode = ann.Ask([&] { return ReadMap(SampleMap(number)).mainGameMode; });
        ASSERT_NO_FATAL_FAILURE(Travel("WorldBuilder", ValueOf<GameType>(mode), SampleMap(number)));
        if (AskedForMany() || number == 5)
            story.peers.Remove(Late().game);
    }
}

TEST_F(Worlds, EachSeedIsTheSameForAll) {
    // The long run makes 20 seeds in two scenes, 40 worlds; the short one only seed 1 in both.
    for (int seed = 1; seed <= (AskedForMany() ? 20 : 1); ++seed)
        for (const auto& [scene, mode] :
             {std::pair("Frontier", GameType::Conquer), {"Derelict", GameType::Roguelite}}) {
            SCOPED_TRACE(scene + std::to_string(seed));
            ASSERT_NO_FATAL_FAILURE(Travel(scene, mode, "", seed));
            if (AskedForMany())
                story.peers.Remove(Late().game);
        }
}

TEST_F(Worlds, ANewcomerFindsAMapAsItIsAndWinsIt) {
    ASSERT_NO_FATAL_FAILURE(Travel("WorldBuilder", GameType::Defense, SampleMap(1)));
    const auto bearingOfStart = [] {
        return BearingOf(WorldBuilder::instance->gameUI->transform.Position(), Viewer()->transform);
    };
    for (Story::Player* player : {&ann, &ben})
        EXPECT_NEAR(player->Ask(bearingOfStart), 0, 5) << "Each finds the start right ahead";
    // Ben is put exactly where Ann stands, so that her place is taken when the players are set at
    // the start again.
    const Vector3 place = ann.Ask([] { return ZelvorPlayerController::instance->transform.Position(); });
    ben.game.Do([&] {
        const Ref<SceneObject> there = CreateEmpty("There");
        there->transform.SetPosition(place);
        ZelvorPlayerController::instance->MovePlayerTo(there->transform);
    });
    // Ann's game needs time to hear of Ben's move over the slow line before it looks for a free
    // place.
    story.peers.Run(1);
    // The map has it down a slope.
    ann.game.Do([] {
        Transform& menu = WorldBuilder::instance->gameUI->transform;
        menu.SetPosition(menu.Position() - Vector3::Up);
        WorldBuilder::instance->OnMapCreatedEvent.Raise();
        // The menu was just lowered by a whole metre, so this holds only if raising the event has
        // set menu and player to matching heights again.
        EXPECT_GT(menu.Position().y, ZelvorPlayerController::instance->transform.Position().y - 0.1f);
    });
    EXPECT_GT(Distance(ann.Ask([] { return ZelvorPlayerController::instance->transform.Position(); }), place),
              0.5f);
    EXPECT_NEAR(ann.Ask(bearingOfStart), 0, 5) << "Also who has to stand aside, since others were faster";
    const auto isOpen = [] { return FindByName("door")->Get<EditorDoorController>()->isOpen; };
    ASSERT_TRUE(ben.Plays("press Start"));
    ben.game.Do([] { FindByName("door")->Get<EditorDoorController>()->ToggleDoor(); });
    ASSERT_TRUE(ann.Sees(isOpen));
    // Cleo comes after the door was opened, so she can't have seen it happen and must be given its
    // state on joining.
    Story::Player& cleo = Late();
    EXPECT_TRUE(cleo.Ask(isOpen));
    story.peers.Remove(ann.game);
    ASSERT_TRUE(ben.Sees([] { return network->Room().IsMaster(); }));
    // The slaying is repeated with each look, since later enemies appear only as the match goes
    // on; the comma passes on just the second value.
    ASSERT_TRUE(ben.Sees([] { return SlayAllEnemies(), !GameControllerBase::IsRunning(); }, 120));
    ExpectVictoryOf({&ben, &cleo});
    EXPECT_EQ(cleo.Ask([] { return TheHub().warpGates.size(); }), 1u);
}

TEST_F(Worlds, AGuestFinishesWhatTheMasterHasBegunToBuild) {
    ben.game.Do([] { PrepareForWorld("Frontier", GameType::Conquer); });
    ann.game.Do([] { GoToWorld("Frontier", GameType::Conquer, ""); });
    ASSERT_TRUE(ben.Sees([] { return bool(WorldBuilder::instance); }));
    // Proves that Ann leaves while still building. Had she finished, the test would pass without
    // showing that Ben can take over.
    ASSERT_FALSE(ann.Ask(IsWorldLoaded));
    story.peers.Remove(ann.game);
    ASSERT_TRUE(ben.Sees(IsWorldLoaded));
    EXPECT_TRUE(ben.Ask([] { return bool(TheDirector().target); }));
}

TEST_F(Worlds, TheFrontierIsWonWithItsLastNest) {
    ASSERT_NO_FATAL_FAILURE(Travel("Frontier", GameType::Conquer, ""));
    ASSERT_TRUE(ann.Plays("press Start \n wait 2"));
    Story::Player& cleo = Late();
    cleo.game.Do([] {
        // Without any nest the loop would do nothing, and the wait for victory would fail with no
        // hint why.
        ASSERT_FALSE(FindAll<AlienSpawner>().empty());
        for (const Ref<AlienSpawner>& nest : FindAll<AlienSpawner>())
            Slay(*nest);
    });
    ExpectVictoryOf({&ann, &ben, &cleo});
}

TEST_F(Worlds, GuestsKnowWhereSomebodyHasLingeredInTheWreck) {
    ASSERT_NO_FATAL_FAILURE(Travel("Derelict", GameType::Roguelite, ""));
    ASSERT_TRUE(ann.Plays("press Start \n wait 1"));
    ann.game.Do([] {
        const std::vector<Ref<EnemyVolumeSpawner>>& ambushes = FindFirst<DungeonGenerator>()->ambushes;
        // One runner for each ambush keeps the fights short. This is set in Ann's game alone, as
        // she stays master throughout this test.
        for (const Ref<EnemyVolumeSpawner>& ambush : ambushes)
            ambush->waves = {WaveOfRunners(1, 0.1f)};
        ambushes[1]->comesAgainAfter = 1;
    });
    ben.game.Do([] {
        const SceneObject& lair = *FindFirst<DungeonGenerator>()->Rooms().at(1)->spawnPoints.front();
        ZelvorPlayerController::instance->MovePlayerToPosition(lair.transform.Position().Flat());
    });
    const auto isAgain = [] { return FindFirst<DungeonGenerator>()->ambushes[1]->HasComeAgain(); };
    ASSERT_TRUE(ann.Sees([&] { return SlayAllEnemies(), isAgain(); }));
    EXPECT_TRUE(ben.Sees(isAgain, 1));
    EXPECT_TRUE(Late().Ask(isAgain)) << "Who has come since may be the next master";
}

TEST_F(Worlds, TheWreckIsWonAtItsPod) {
    ASSERT_NO_FATAL_FAILURE(Travel("Derelict", GameType::Roguelite, ""));
    const auto isClosed = [] { return bool(DungeonSeal::FindClosed()); };
    EXPECT_TRUE(ann.Sees(isClosed)) << "nobody walks to the pod before the start";
    ASSERT_TRUE(ann.Plays("press Start \n wait 1"));
    EXPECT_FALSE(ann.Ask(isClosed));
    // Ben gets the short waves as well, because Ann leaves halfway and the later rooms are fought
    // without her.
    for (Story::Player* player : {&ann, &ben})
        player->game.Do([] {
            for (const Ref<EnemyVolumeSpawner>& ambush : FindFirst<DungeonGenerator>()->ambushes)
                ambush->waves = {WaveOfRunners(1, 0.1f)};
        });
    const auto enter = [](Story::Player& player, std::size_t room, const char* part) {
        player.game.Do([&] {
            const Vector3 place =
                FindFirst<DungeonGenerator>()->Rooms().at(room)->object.FindChild(part)->transform.Position();
            ZelvorPlayerController::instance->MovePlayerToPosition(place.Flat());
        });
    };
    const auto hasEnemies = [] { return !TheDirector().aliveEnemies.empty(); };
    enter(ben, 1, "Lair 1");
    // Ben walked in, yet it is Ann's game that must start the ambush. Waiting for it and for a
    // living enemy keeps the last wait from being met before the fight has begun.
    ASSERT_TRUE(ann.Sees([] { return FindFirst<DungeonGenerator>()->ambushes[1]->spawning; }));
    ASSERT_TRUE(ann.Sees(hasEnemies));
    ASSERT_TRUE(ann.Sees([] { return SlayAllEnemies(), TheDirector().pendingToKill == 0; }));

    Story::Player& cleo = Late();
    story.peers.Remove(ann.game);
    enter(cleo, 1, "Lair 1");
    // Expecting not to see something uses up the whole time given, here 3, so a late second ambush
    // would be caught too.
    EXPECT_FALSE(ben.Sees(hasEnemies, 3)) << "a room springs once, whoever is master";
    enter(cleo, 9, "Lair 1");
    ASSERT_TRUE(cleo.Sees(isClosed));
    enter(cleo, 9, "End");
    EXPECT_FALSE(cleo.Sees([] { return !GameControllerBase::IsRunning(); }, 1)) << "the pod is barred";
    ben.game.Do([] {
        ZelvorCharacter::Local()->TakeDamage(9999, DamageType{}, 0, CreateEmpty("Attacker"), nullptr);
    });
    ASSERT_TRUE(ben.Sees([] { return Senses::Reads(LocalizationManager::GetText("YouDead")); }));
    EXPECT_FALSE(ben.Ask([] { return Senses::Reads("Respawning..."); })) << "there is one life only";
    ASSERT_TRUE(ben.Sees([] { return SlayAllEnemies(), TheDirector().pendingToKill == 0; }));
    // Cleo still stands at the pod from before, so clearing the room is enough to win, and Ben
    // shares the victory though he is dead.
    ExpectVictoryOf({&ben, &cleo});
}

}  // namespace
