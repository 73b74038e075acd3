/*
 * Plays matches with an ear in place of the sound device and checks which sound files are audible
 * at a given moment. A test usually starts a story, lets `Listen` swap the device, brings
 * something about in the player's game, and then watches for part of a path within a time limit.
 * Since the ear knows only the present moment, the tests keep looking while the story runs on
 * rather than asking once at the end.
 */
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/Sounds.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/match/TestMatch.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/units/FootStepSoundController.h"

namespace {

// Plays nothing and keeps the list it was handed last. Each call replaces the one before, so a
// sound that has ended is no longer heard.
struct Eardrum : SoundDevice {
    void Play(std::vector<HeardSound> sounds) override { heard = std::move(sounds); }

    /// At this moment, a sound whose path holds this.
    bool Hears(const std::string& name) const {
        // Part of a path is enough: "places/sand" finds every file whose path holds it, however it
        // goes on.
        return std::ranges::any_of(
            heard, [&](const HeardSound& sound) { return sound.path.find(name) != std::string::npos; });
    }

    std::vector<HeardSound> heard;
};

// The device is set inside the player's own game, since `sounds` means that of the game at work.
// The ear is shared between the game and the test, which goes on reading it after this returns.
std::shared_ptr<Eardrum> Listen(Story::Player& player) {
    const auto ear = std::make_shared<Eardrum>();
    player.game.Do([&] { sounds->device = ear; });
    return ear;
}

// Ten units along z from the local character, and owned by the room, so the creature is nobody's
// unit.
Ref<ZelvorActor> PutNear(Story::Player& player, const std::string& name) {
    return player.Ask([&] {
        const Vector3 place = ZelvorCharacter::Local()->transform.Position().Flat() + Vector3{0, 0, 10};
        return network->Create(name, place, Quaternion::Identity, OwnedBy::Room)->Get<ZelvorActor>();
    });
}

TEST(Hearing, ALevelHasItsOwnIntroduction) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto ear = Listen(ann);
    EXPECT_TRUE(ann.Sees([&] { return ear->Hears("introductions/desert.ogg"); }, 3));
}

TEST(Hearing, APlaceIsNeverSilent) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto ear = Listen(ann);
    EXPECT_TRUE(ann.Sees([&] { return ear->Hears("places/dunes.ogg"); }, 3));
    // The dunes must be there within 3, but a single sound of sand or pebbles comes only now and
    // then and gets up to 50.
    EXPECT_TRUE(ann.Sees([&] { return ear->Hears("places/sand") || ear->Hears("places/pebbles"); }, 50));
}

TEST(Hearing, HangarLevelsAndMapsHaveTheirOwnAir) {
    for (const auto& [scene, air] : {std::pair("MainMenu", "places/hangar"),
                                     {"SnowCaves", "places/cave"},
                                     {"Derelict", "places/wreck"}}) {
        Story story;
        Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, scene);
        const auto ear = Listen(ann);
        // The menu is a scene without a match, so only the two levels are prepared for one.
        if (std::string_view(scene) != "MainMenu")
            ann.game.Do([&] { AppSettings::instance->PrepareSoloMatch(scene); });
        EXPECT_TRUE(ann.Sees([&] { return ear->Hears(air); }, 30)) << scene;
    }
}

TEST(Hearing, TheWarningOfABittenGateRests) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto ear = Listen(ann);
    const Ref<SceneObject> enemy = ann.Ask([] { return CreateEmpty("Enemy"); });
    // Every look also bites the gate for 1. The attack therefore never pauses while the test
    // watches, and any silence comes from the warning itself.
    const auto hearsWarning = [&] {
        TheHub().warpGates.front()->TakeDamage(1, {}, 0, enemy, {});
        return ear->Hears("base-under-attack");
    };
    ASSERT_TRUE(ann.Sees(hearsWarning, 1));
    // Under steady bites the warning starts within 1 and has ended within 6 more. It then keeps
    // silent for another 6, and is back within the 8 after that.
    ASSERT_TRUE(ann.Sees(std::not_fn(hearsWarning), 6));
    EXPECT_FALSE(ann.Sees(hearsWarning, 6));
    EXPECT_TRUE(ann.Sees(hearsWarning, 8));
}

TEST(Hearing, WhereNoWaveEndsTheMusicFollowsTheFight) {
    Story story;
    Story::Player& ann = InDesert(story, [](AppSettings& settings) { settings.SetGameConfig("Conquer"); });
    const auto ear = Listen(ann);
    ann.game.Do([] { TheHub().StartGameBase(); });
    const Ref<ZelvorActor> enemy = PutNear(ann, "BugModel2AI");
    ASSERT_TRUE(ann.Sees([&] { return ear->Hears("music/combat"); }, 10));
    ann.game.Do([&] { Slay(*enemy); });
    // The level's own music has to return first. Otherwise the last check could be met by what is
    // left of the first fight.
    EXPECT_TRUE(ann.Sees([&] { return ear->Hears("music/desert.ogg"); }, 20));
    PutNear(ann, "BugModel2AI");
    EXPECT_TRUE(ann.Sees([&] { return ear->Hears("music/combat"); }, 3));
}

TEST(Hearing, ABossIsAnnouncedWhenItComesAndWhenItFalls) {
    Story story;
    // Without an introduction, which would still be on.
    Story::Player& ann = InDesert(story, [](AppSettings& settings) { settings.disableCommentator = true; });
    const auto ear = Listen(ann);
    ann.game.Do([] {
        // One wave of a single boss, and no wait before it, so that the boss comes right after the
        // start.
        TheDirector().waves = {{.bossTypes = {{"ArthromahreBoss"}}, .bossesToSpawn = 1}};
        TheDirector().gameStartCoolDown = 0;
        TheHub().StartGameBase();
    });
    ASSERT_TRUE(ann.Sees([&] { return ear->Hears("boss-spawned"); }, 3));
    // One after the other.
    story.peers.Run(3.5f);
    ann.game.Do(SlayAllEnemies);
    EXPECT_TRUE(ann.Sees([&] { return ear->Hears("boss-killed"); }, 1));
}

TEST(Hearing, AliensTroubleRivalsOnlyIfTheyAreAllowed) {
    // Four matches: both levels, each once with aliens allowed and once without.
    for (const auto& [level, mode] :
         {std::pair{"Quarry", GameType::DeathMatch}, {"Icefield", GameType::Supremacy}})
        for (const bool areAllowed : {true, false}) {
            Story story;
            Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, level);
            const auto ear = Listen(ann);
            ann.game.Do([&] {
                AppSettings::instance->allowPvPAliens = areAllowed;
                // With no bots to fill the match, Ann has nobody but aliens to meet.
                AppSettings::instance->fillPvPWithBots = false;
                ChooseMode(mode);
            });
            ASSERT_TRUE(ann.Plays("until health > 0"));
            ann.game.Do([] { TheHub().StartGameBase(); });
            ASSERT_TRUE(ann.Plays("until shown \"Match started!\""));
            // Asked once, at the moment the start is announced, because the call has to sound
            // together with that text. The check of `aliveEnemies` shows that the swarm is there
            // as well as its voice, or that both are missing.
            EXPECT_EQ(ear->Hears("swarm-call"), areAllowed) << level;
            EXPECT_EQ(ann.Ask([] { return !TheDirector().aliveEnemies.empty(); }), areAllowed) << level;
        }
}

TEST(Hearing, PraiseIsRare) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto ear = Listen(ann);
    // One praise lasts over several looks, so praises are told apart by the number of the sound. A
    // set counts each number once.
    std::set<std::uint64_t> praises;
    // 300 kills with 0.2 between them make 60 in all. So many kills in a row may earn no more than
    // two praises.
    for (int kills = 0; kills < 300; ++kills) {
        ann.game.Do([] { TheDirector().KilledByMe.Raise(); });
        story.peers.Run(0.2f);
        for (const HeardSound& sound : ear->heard)
            if (sound.path.find("good-kill") != std::string::npos)
                praises.insert(sound.number);
    }
    EXPECT_EQ(praises.size(), 2u);
}

TEST(Hearing, OfASwarmOnlyTheNearestStepAloud) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto ear = Listen(ann);
    ann.game.Do([] { TheHub().StartGameBase(); });
    for (int i = 0; i < 20; ++i)
        PutNear(ann, "BugModel2AI");
    EXPECT_TRUE(ann.Sees([&] { return ear->Hears("swarm-rustle"); }, 8));
    // Twenty bugs stand in the same place, yet exactly 8 of them may be marked as near. The swarm
    // as a whole is heard as one rustle.
    EXPECT_EQ(ann.Ask([] {
        return std::ranges::count_if(FindAll<FootStepSoundController>(),
                                     [](const auto& unit) { return unit->isOfSwarm && unit->isNear; });
    }),
              8);
}

TEST(Hearing, WingsEndWithLifeAndTheLastCryOutlastsTheBody) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto ear = Listen(ann);
    const Ref<ZelvorActor> drake = PutNear(ann, "Drackmahre");
    ASSERT_TRUE(ann.Sees([&] { return ear->Hears("drake-wings"); }, 2));
    story.peers.Run(0.2f);

    ann.game.Do([&] { Slay(*drake); });
    // Both must hold in the same look: the cry has begun and the wings are already still.
    ASSERT_TRUE(ann.Sees([&] { return ear->Hears("drake-death") && !ear->Hears("drake-wings"); }, 0.5f));
    // The reference turns empty once the body has been removed. From then on the cry can't depend
    // on it, and 0.3 later it must still sound.
    ASSERT_TRUE(ann.Sees([&] { return !drake; }, 2));
    story.peers.Run(0.3f);
    EXPECT_TRUE(ear->Hears("drake-death"));
}

TEST(Hearing, ANestGrowsBreedsAndDies) {
    Story story;
    Story::Player& ann = InDesert(story);
    const auto ear = Listen(ann);
    const Ref<ZelvorActor> nest = PutNear(ann, "SK_ScaramarSpawner");
    // Growth and birth are set off by hand here, so the test need not wait for the nest to get
    // there by itself.
    ann.game.Do([&] { nest->object.Get<AlienSpawner>()->SetSpawnerVisualState(1); });
    EXPECT_TRUE(ann.Sees([&] { return ear->Hears("nest-growth"); }, 2));
    ann.game.Do([&] { nest->object.Get<AlienSpawner>()->StartAnimation(); });
    EXPECT_TRUE(ann.Sees([&] { return ear->Hears("nest-birth"); }, 3));
    ann.game.Do([&] { Slay(*nest); });
    EXPECT_TRUE(ann.Sees([&] { return ear->Hears("nest-death"); }, 1));
}

}  // namespace
