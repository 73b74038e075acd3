/*
 * Runs several complete games at once over a simulated network and checks what each of them sees
 * of the players' and bots' avatars. Arrive connects a peer, Host and Join bring it into the one
 * room, and Act lets one peer do something and then gives the others time to hear of it. Inside
 * Do, the global network and the instances belong to that peer, so values are carried between
 * peers in local variables. A test sets up match conditions through prepare, which has to be
 * assigned before the level loads.
 */
#include <gmock/gmock.h>

#include "engine/animation/TrackedBody.h"
#include "engine/content/Scenes.h"
#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkAnimator.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Text.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scenery/Model.h"
#include "game/Classes.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/command_ui/WorldPlayerUI.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/user/CoreUser.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/multiplayer/avatars/VS_PlayerManager.h"
#include "game/multiplayer/replication/NetUtils.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/AvatarSkinController.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/player/avatar/VisualStatus.h"

using testing::ElementsAre;

namespace {

// Spawn places lie far apart, so that a position tells which one was used. The network ids 100 and
// 101 are fixed because tests send calls to them directly. The stages are listed as A, B for one
// mode and B, A for the other, so the same stage number leads to different places.
constexpr const char* Level = R"({"objects": [
    {"name": "Managers", "template": "Managers"},
    {"name": "Floor", "position": [0, -0.5, 0], "components": {"BoxCollider": {"size": [200, 1, 200]}}},
    {"name": "Rig", "template": "Player rig"},
    {"name": "Players", "template": "Player manager", "components": {"NetworkView": {"id": 101}}},
    {"name": "Menu", "position": [0, 1.5, 10], "template": "In-game menu"},
    {"name": "A", "tag": "Respawn", "position": [-20, 0, 0], "rotation": [0, 90, 0],
     "components": {"StageConfig": {"playerSpawnPoints": ["."], "mainBase": "/Base A"}}},
    {"name": "B", "tag": "Respawn", "position": [20, 0, 0],
     "components": {"StageConfig": {"playerSpawnPoints": ["."], "mainBase": "/Base B"}}},
    {"name": "Base A", "position": [-90, 0, 90]}, {"name": "Base B", "position": [90, 0, 90]},
    {"name": "C", "tag": "Respawn", "position": [0, 0, 20]},
    {"name": "Hub", "components": {
        "NetworkView": {"id": 100}, "WaveManager": {},
        "GameControllerBase": {"waveManager": ".",
                               "playerSpawnLocationsA": ["/A"], "playerSpawnLocationsB": ["/B", "/C"]},
        "GameControllerCTF": {}, "GameControllerSupremacy": {},
        "GameControllerProtect": {"stages": ["/A", "/B"], "lastStagePlayerTransform": "/C"},
        "GameControllerSurvival": {"stages": ["/B", "/A"]}}}]})";

/// The game's content, with the level above as its only scene.
class LevelContent {
public:
    // Links to everything in the real content except its scenes, so that templates and models are
    // the game's own while the level is the test's. The stream is a temporary and closes at the
    // end of its statement, so the file is complete before a game reads it.
    LevelContent() {
        namespace fs = std::filesystem;
        for (const fs::directory_entry& entry : fs::directory_iterator(CONTENT_FOLDER))
            if (entry.path().filename() != "scenes")
                fs::create_symlink(entry.path(), fs::path(Path()) / entry.path().filename());
        fs::create_directory(Path() + "/scenes");
        std::ofstream(Path() + "/scenes/Level.json") << Level;
    }
    std::string Path() const { return folder.Path(); }

private:
    TemporaryFolder folder;
};

VS_PlayerManager& Manager() {
    return *FindFirst<VS_PlayerManager>();
}

Transform& Rig() {
    return ZelvorPlayerController::instance->transform;
}

/// Of a player or, with 0, the first bot.
Ref<SceneObject> AvatarOf(int player) {
    // Owner 0 fits all bots, so with several the first found is returned. The result is empty when
    // there is none, and the helpers below use it unchecked.
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>())
        if (character->ownerId == player)
            return character->object;
    return {};
}

Ref<SceneObject> BodyOf(int player) {
    return AvatarOf(player)->Get<VisualStatus>()->avatar;
}

bool WearsColour(int player, int index) {
    // A model mixes the player's colour with its own shade, so the expected accent is the product
    // and not the plain colour.
    const Colour paint =
        AppSettings::instance->playerColors[index] * BodyOf(player)->Get<AvatarModel>()->shade;
    return BodyOf(player)->GetBelow<Model>()->accent == paint;
}

// Includes inactive objects because a player's own tag is switched off and would otherwise not be
// found.
WorldPlayerUI& TagOf(int player) {
    return *AvatarOf(player)->GetBelow<WorldPlayerUI>(Inactive::Include);
}

// Sorted, so that tests needn't care in which order avatars were made. An owner with two avatars
// appears twice, which gives duplicates away.
std::vector<int> Owners() {
    std::vector<int> owners;
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>())
        owners.push_back(character->ownerId);
    std::ranges::sort(owners);
    return owners;
}

void ExpectRoomBetweenAll() {
    const std::vector<Ref<ZelvorCharacter>> all = FindAll<ZelvorCharacter>();
    // The inner loop stops below the outer index, so each pair is compared once and none with
    // itself.
    for (std::size_t one = 0; one < all.size(); ++one)
        for (std::size_t other = 0; other < one; ++other)
            EXPECT_GT(Distance(all[one]->transform.Position(), all[other]->transform.Position()), 1);
}

class Avatars : public testing::Test {
protected:
    Avatars() { peers.Weather() = {.delay = 0.03f}; }

    /// Connected, and in no room yet.
    TestGame& Arrive(const std::string& nick, const ValueTable& properties = {}) {
        TestGame& game = peers.Add();
        game.Do([&] {
            // Listens before connecting, so that the very first level is covered too. The
            // multiplayer mode is set before prepare runs, which may therefore change it.
            Game::Current()->scenes.Loaded.Listen([this](const Scene&, SceneMode) {
                AppSettings::instance->GameMode = AppSettings::GameNetWorkModeTypes::MultiPlayer;
                prepare();
            });
            network->Client().SetNick(nick);
            network->Client().SetMyProperties(properties);
            network->Connect({}, "test");
        });
        // Returns only once the connection stands, since a room can be neither made nor joined
        // before that.
        peers.RunUntil(game, [] { return network->Client().IsConnected(); });
        return game;
    }
    // The host comes first into the room and so is player 1 and its master. Making the room and
    // loading the level are separate steps, each with time to finish.
    TestGame& Host(const RoomOptions& options = {}) {
        TestGame& game = Arrive("Ann");
        Act(game, [&] { network->Client().CreateRoom("room", options); });
        Act(game, [] { network->LoadScene("Level"); });
        return game;
    }
    // Loads no level itself: the room brings the newcomer into the one that runs.
    TestGame& Join(const std::string& nick, const ValueTable& properties = {}) {
        TestGame& game = Arrive(nick, properties);
        Act(game, [] { network->Client().JoinRoom("room"); });
        return game;
    }
    /// One does something, and all have seen it when this returns.
    void Act(TestGame& game, const std::function<void()>& work) {
        game.Do(work);
        // Far longer than the usual delay of 0.03 seconds, so there is time for several answers
        // back and forth.
        peers.Run(0.7f);
    }
    // Takes effect at the next loading of a level, so call it before Host.
    void PlayMatch(GameType type) {
        prepare = [type] {
            AppSettings::instance->gameType = type;
            AppSettings::instance->gameState = GameState::GameInProgress;
        };
    }

    /// Runs on every peer between the loading of the level and its first frame.
    std::function<void()> prepare = [] {};
    // Stands before the peers because they are given its path when they are made, and so it also
    // outlives them.
    LevelContent content;
    TestPeers peers{AllClasses(), content.Path()};
};

TEST_F(Avatars, AllSeeEachOtherWithNamesAndColoursButNotThemselves) {
    // Entries in braces are evaluated from left to right, so Ann is player 1, Bob 2 and Cat 3.
    TestGame* games[] = {&Host(), &Join("<b>Bob"), &Join("Cat")};
    // One nick holds markup, which must appear on the tag as it was typed.
    const char* nicks[] = {"Ann", "<b>Bob", "Cat"};
    for (int me = 1; me <= 3; ++me)
        games[me - 1]->Do([&] {
            ASSERT_THAT(Owners(), ElementsAre(1, 2, 3));
            ExpectRoomBetweenAll();
            // The rig must have picked its own avatar out of the three, not just the first that
            // appeared.
            const Ref<ZelvorCharacter> own = ZelvorPlayerController::instance->myCharacter;
            EXPECT_EQ(own->object.Name(), "Player " + std::to_string(me));
            for (int player = 1; player <= 3; ++player) {
                const Ref<SceneObject> avatar = AvatarOf(player);
                const bool isOther = player != me;
                // The id in a player's properties must lead to that player's avatar on all peers.
                EXPECT_EQ(NetUtils::Read<int>(network->Room().FindPlayer(player)->properties, "CViewId"),
                          avatar->Get<NetworkView>()->id);
                // One's own avatar has no visible body, can't be given orders and shows no tag;
                // those of the others have all three.
                EXPECT_EQ(bool(avatar->GetBelow<AvatarModel>()), isOther);
                EXPECT_EQ(bool(avatar->Get<ControllableActor>()), isOther);
                EXPECT_EQ(TagOf(player).object.IsActive(), isOther);
                EXPECT_EQ(TagOf(player).playerName->Get(), nicks[player - 1]);
                if (isOther)
                    EXPECT_TRUE(WearsColour(player, player - 1));
            }
        });
}

TEST_F(Avatars, HeadAndHandsFollowSmoothlyOverABadLine) {
    TestGame& ann = Host();
    TestGame& bob = Join("Bob");
    peers.Weather() = {.delay = 0.05f, .jitter = 0.02f, .loss = 0.02f};
    // Measures where Bob sees Ann's head, not where Ann has it, so the line's faults are part of
    // the result.
    const auto seen = [&] {
        float z = 0;
        bob.Do([&] { z = BodyOf(1)->Get<AvatarModel>()->head->transform.Position().z; });
        return z;
    };
    // At 90 frames a second this makes 2.7 metres a second.
    constexpr float Stride = 0.03f;
    for (int frame = 0; frame < 300; ++frame) {
        const float before = seen();
        ann.Do([] { Rig().SetPosition(Rig().Position() + Vector3::Forward * Stride); });
        peers.Run(1 / 90.0f);
        // The first second is left for the motion to settle. After that each frame's step must lie
        // between 0.015 and 0.045, so neither a standstill nor a jump passes.
        if (frame > 90)
            ASSERT_NEAR(seen() - before, Stride, Stride / 2) << "in frame " << frame;
    }

    Vector3 hand;
    ann.Do([] { Rig().Turn({0, 120, 0}); });
    // Standing still for three seconds lets the picture come to rest before exact places are
    // compared.
    peers.Run(3);
    ann.Do([&] { hand = ZelvorPlayerController::instance->leftHandAnchor->transform.Position(); });
    bob.Do([&] {
        Skeleton& bones = *BodyOf(1)->Get<Skeleton>();
        // The hand bone is not expected on the anchor itself but away from it by the length of the
        // wrist's offset.
        EXPECT_NEAR(Distance(bones.Position(bones.Find("Hand.L")), hand),
                    BodyOf(1)->Get<TrackedBody>()->left.wrist.position.Length(), 0.01f)
            << "the wrist is behind it";
        EXPECT_LT(Angle(BodyOf(1)->Get<TrackedBody>()->Facing(), Quaternion::Euler(0, 120, 0)), 2);
    });
}

TEST_F(Avatars, ALeaversColourAndPlaceGoToTheNextAndANewMasterInvites) {
    TestGame& ann = Host();
    TestGame& bob = Join("Bob");
    Join("Cat");
    // Dan's knock and Ann's goodbye cross on the way.
    TestGame& dan = Arrive("Dan");
    dan.Do([] { network->Client().JoinRoom("room"); });
    // Shorter than the delay of 0.03 seconds, so Dan's request is still on its way when Ann
    // leaves.
    peers.Run(0.02f);
    peers.Remove(ann);
    peers.Run(1);
    for (TestGame* game : {&bob, &dan})
        game->Do([] {
            // Player numbers aren't given out again: Dan is 4 although 1 has become free.
            ASSERT_THAT(Owners(), ElementsAre(2, 3, 4));
            ExpectRoomBetweenAll();
            // The colour does go round again. Dan gets the first one, which was Ann's, and not a
            // fourth.
            EXPECT_EQ(AvatarOf(4)->Get<ZelvorCharacter>()->AssignedColour(),
                      AppSettings::instance->playerColors[0]);
        });
}

TEST_F(Avatars, AllGetOneAnewInTheNextLevelAndAfterAReload) {
    TestGame* games[] = {&Host(), &Join("Bob"), &Join("Cat")};
    // The ordinary change of level comes first, then the reload. In both cases the old avatars
    // must be gone and each player must have exactly one new one.
    for (const bool isReload : {false, true}) {
        prepare = [=] { *CoreSceneLoader::ReloadingLevel = isReload; };
        Act(*games[0], [] { network->LoadScene("Level"); });
        for (TestGame* game : games)
            game->Do([&] {
                EXPECT_THAT(Owners(), ElementsAre(1, 2, 3));
                ExpectRoomBetweenAll();
                // The mark for a reload must be used up by the loading, or the next ordinary
                // change would count as a reload too.
                EXPECT_FALSE(*CoreSceneLoader::ReloadingLevel);
            });
    }
}

TEST_F(Avatars, OnlyAfterAReloadPlayersDoNotWaitForTheMaster) {
    TestGame& ann = Host();
    Join("Bob");
    for (const bool isReload : {false, true}) {
        // Keeps the master from giving out avatars in the new level. Whoever still gets one must
        // have made it without being told to.
        prepare = [=] {
            *CoreSceneLoader::ReloadingLevel = isReload;
            Manager().skipCreateOnStart = network->Room().IsMaster();
        };
        Act(ann, [] { network->LoadScene("Level"); });
        // Without a reload Bob waits for word that never comes, so nobody has an avatar. After a
        // reload he makes his own, and only his is there.
        ann.Do([&] { EXPECT_EQ(Owners(), isReload ? std::vector{2} : std::vector<int>()); });
    }
}

TEST_F(Avatars, APublicRoomIsListedOnceItsLevelRuns) {
    // The room starts hidden but names a property for the list, and that makes it visible once the
    // level is loaded.
    Host({.isVisible = false, .listed = {"l"}}).Do([] { EXPECT_TRUE(network->Room().Options().isVisible); });
}

TEST_F(Avatars, APrivateRoomStaysHidden) {
    // Here the same key is only a property and isn't named for the list, so the room stays hidden.
    // The avatar shows that the level did start.
    Host({.isVisible = false, .properties = {{"l", "Level"}}}).Do([] {
        EXPECT_THAT(Owners(), ElementsAre(1));
        EXPECT_FALSE(network->Room().Options().isVisible);
    });
}

TEST_F(Avatars, WhoPlaysAloneGetsOneAvatarAndOneBotHoweverOftenAsked) {
    // Added without Arrive, so this peer isn't connected and prepare doesn't run for it.
    TestGame& game = peers.Add();
    Act(game, [] {
        Game::Current()->scenes.Load("Level");
        // There is no room yet, so the request must come to nothing.
        Manager().CreateNewPlayer(3);
        EXPECT_THAT(Owners(), ElementsAre());
        network->PlayOffline();
        Manager().instantiateBot = true;
        CoreUser::instance->CurrentUser.UserName = "Keltar";
        AppSettings::instance->invincible = true;
    });
    game.Do([] {
        // A second request with another number must add neither another avatar nor another bot.
        Manager().CreateNewPlayer(5);
        ASSERT_THAT(Owners(), ElementsAre(0, 1));
        ExpectRoomBetweenAll();
        EXPECT_EQ(AvatarOf(1)->Name(), "Player 1");
        // The bot's name counts on from the player's, although its owner is 0.
        EXPECT_EQ(AvatarOf(0)->Name(), "Bot 2");
        // Offline the nick comes from the user's account, since none was set by hand.
        EXPECT_EQ(network->Room().Me().nick, "Keltar");
        EXPECT_EQ(AvatarOf(1)->Get<ZelvorCharacter>()->CurrentHealth, 100000000);
    });
}

TEST_F(Avatars, OnlyTheMastersWordCreatesOneAndADedicatedMasterHasNone) {
    // The setting is on for all three, yet only the master goes without an avatar.
    prepare = [] {
        AppSettings::instance->DedicatedServer = true;
        Create(*Template("Host console"));
    };
    TestGame& ann = Host();
    TestGame& bob = Join("Bob");
    TestGame& cat = Join("Cat");
    cat.Do([] { EXPECT_EQ(NetUtils::ReadRoom<float>("Timer"), 120); });
    // Leaves Cat without an avatar, so that a later call to make one has something to do.
    Act(cat, [] { network->Destroy(*AvatarOf(3)); });
    // Bob isn't the master, so his call must not give Ann an avatar, nor Cat a new one.
    Act(bob, [] { network->Client().CallOthers(101, "NewPlayer", {1}); });
    ann.Do([] { EXPECT_THAT(Owners(), ElementsAre(2)); });
    // The same call from the master does work, even with the largest possible number. Cat gets her
    // avatar back, while Bob, who has one, doesn't get a second.
    Act(ann, [] { network->Client().CallOthers(101, "NewPlayer", {INT_MAX}); });
    ann.Do([] { EXPECT_THAT(Owners(), ElementsAre(2, 3)); });
}

TEST_F(Avatars, AnAvatarThatAnotherPlayerHandsOverDoesNotTakeTheRig) {
    TestGame& ann = Host();
    TestGame& bob = Join("Bob");
    Act(bob, [] {
        // Owner 0 is the room's and 1 is Ann, so she receives one avatar that is nobody's and one
        // that claims to be hers.
        for (const int receiver : {0, 1})
            network->Create("PlayerAvatar", {}, {})->Get<NetworkView>()->SetOwner(receiver);
    });
    ann.Do([] { EXPECT_EQ(ZelvorPlayerController::instance->myCharacter->ownerId, 1); });
}

TEST_F(Avatars, ANewMasterGivesOutWhatTheLastOneNoLongerCould) {
    TestGame& ann = Host();
    TestGame& bob = Join("Bob");
    TestGame& cat = Arrive("Cat");
    cat.Do([] { network->Client().JoinRoom("room"); });
    // Stops as soon as Cat's avatar is there, so that Ann is cut off at the earliest moment.
    ASSERT_TRUE(peers.RunUntil(cat, [] { return bool(AvatarOf(3)); }));
    // Ann falls silent without a goodbye, so the others find out only after a while.
    peers.Cut(ann);
    // Set while the room has no working master. The new one must give out what is missing without
    // resetting what players already have.
    Act(bob, [] { network->Client().SetMyProperties({{"Score", 7}}); });
    ASSERT_TRUE(peers.RunUntil(bob, [] { return network->Room().IsMaster(); }));
    bob.Do([] {
        EXPECT_TRUE(AvatarOf(3)->Get<ZelvorCharacter>()->AssignedColour());
        EXPECT_EQ(NetUtils::Read<int>(network->Room().Me().properties, "Score"), 7);
    });
}

TEST_F(Avatars, SpawnPointsAreTakenInOrderAndNobodyStartsBehindAWall) {
    prepare = [] {
        // Switches off the common starting place, so that the numbers of the spawn points matter.
        // The wall stands one metre from A on its negative z side.
        Manager().forceSpawnSameLocation = false;
        CreateEmpty("Wall", {.position = Vector3{-20, 1, -1}})->Add<BoxCollider>();
    };
    Host().Do([] {
        // Two numbers go to A before B has its turn, and 7, more than there are places, ends at
        // the last one.
        for (const auto& [index, name] : {std::pair{0, "A"}, {1, "A"}, {2, "B"}, {7, "C"}})
            EXPECT_EQ(Manager().GetSpawnTransform(index)->Name(), name);
        EXPECT_LT(Distance(Rig().Position(), {-20, 0, 0}), 0.1f);
    });
    // Bob starts at A as well but 1.4 metres to one side, namely the one away from the wall.
    Join("Bob").Do([] { EXPECT_LT(Distance(Rig().Position(), {-20, 0, 1.4f}), 0.1f); });
}

TEST_F(Avatars, LooksAreTheOwnersChoiceButNonsenseGivesTheUsualOnes) {
    TestGame& ann = Host();
    // Bob's choices all exist, which shows that the defaults further down come from the bad values
    // and not from choices being ignored.
    Join("Bob", {{"Avatar", "Android"},
                 {"AvatarHead", "Head03_Mesh"},
                 {"AvatarBodySkin", "Android_Skin02"},
                 {"FPS", 1}});
    TestGame& cat =
        Join("Cat", {{"Avatar", "Player rig"}, {"AvatarHead", 7}, {"FPS", 2}, {"ExpPoints", "all"}});
    // Dan's values have the right types but name nothing that can be worn, and his experience is
    // the lowest possible number.
    Join("Dan", {{"Avatar", "../nothing"},
                 {"AvatarHead", "tank"},
                 {"AvatarBodySkin", "ghost"},
                 {"ExpPoints", INT_MIN}});
    int bot = 0;
    // A bot owned by the room but not yet introduced as one, for Cat to try her call on.
    Act(ann, [&] { bot = network->Create("BotAvatar", {}, {}, OwnedBy::Room)->Get<NetworkView>()->id; });
    Act(cat, [&] {
        // Tries to change what only the master decides: her colour, by property and by call, and a
        // bot's introduction. The change of nick between them is allowed and must get through.
        network->Client().SetMyProperties({{"Color", Vector3{NAN, 0, 0}}});
        network->Client().SetNick("Kitty");
        network->Client().CallOthers(100, "SetBotZelvorCharacterNetworked", {"Mine", 0, bot, 1});
        AvatarOf(3)->Get<NetworkView>()->Call(To::All, "SetPlayerColorMidGame", {100});
    });
    ann.Do([] {
        EXPECT_EQ(BodyOf(2)->Name(), "Android(Clone)");
        // Compares with the entries of the skin lists by index. An index beyond a list throws, so
        // a shortened list fails the test instead of passing unseen.
        const auto wears = [](int player, std::size_t head, std::size_t skin) {
            const AvatarSkinController& has = *BodyOf(player)->Get<AvatarSkinController>();
            return has.head->name == has.avatarHeads.at(head).model &&
                   BodyOf(player)->Get<Model>()->Wears("Plate").colour == has.bodySkins.at(skin).plate;
        };
        // Bob wears the third head and the second skin, counted from 0 as 2 and 1.
        EXPECT_TRUE(wears(2, 2, 1));
        EXPECT_TRUE(BodyOf(2)->Get<LocomotionAvatarController>()->isFps);
        for (const int player : {3, 4}) {
            EXPECT_EQ(BodyOf(player)->Name(), "Soldier(Clone)");
            EXPECT_TRUE(wears(player, 0, 0));
            // Cat sent 2 and Dan nothing; only 1 switches this on.
            EXPECT_FALSE(BodyOf(player)->Get<LocomotionAvatarController>()->isFps);
        }
        // Still the colour for the third player, so neither the broken value nor the colour number
        // 100 had an effect.
        EXPECT_TRUE(WearsColour(3, 2));
        EXPECT_EQ(TagOf(3).playerName->Get(), "Kitty");
        // The bot was never introduced by the master, so it doesn't count and no character carries
        // a bot's number.
        EXPECT_EQ(MatchRoster::BotCount(), 0);
        for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>())
            EXPECT_EQ(character->BotID, 0);
    });
}

TEST_F(Avatars, AbsurdPlacesLeaveABodyWhole) {
    TestGame& ann = Host();
    TestGame& bob = Join("Bob");
    // The first two are close to the limit of a float, so adding two of them overflows. NaN
    // spreads through any sum, and the last is finite but absurdly far.
    for (const float far : {3e38f, -3e38f, NAN, 1e12f}) {
        bob.Do([&] {
            const Ref<NetworkView> view = AvatarOf(2)->Get<NetworkView>();
            // Stops the avatar's own updates, which would otherwise replace the false places.
            view->SetEnabled(false);
            const Value place = ValueList{Vector3{far, far, far}, Quaternion()};
            network->Client().SendState(view->id, {place, place, place, place});
            // Sends at once, so that the false state is on its way before time runs on.
            network->Client().Flush();
        });
        peers.Run(0.5f);
        ann.Do([&] {
            // Checks each part, since a single bone that isn't finite can spoil a part while the
            // rest looks right.
            for (const Ref<Model>& part : BodyOf(2)->GetAllBelow<Model>())
                EXPECT_TRUE(part->transform.PointToWorld(Vector3::One).IsFinite()) << far << part->Path();
        });
    }
}

TEST_F(Avatars, TheAnimatorOfABodyTravelsWithItsAvatar) {
    prepare = [] {
        // Changes the template before the level makes any avatars, so that bodies built from it
        // have the animator as well.
        Template("Soldier")->Add<NetworkAnimator>();
        ZelvorPlayerController::instance->LocalAvatar = Create(*Template("Soldier"));
    };
    TestGame& ann = Host();
    Join("Bob");
    ann.Do([] {
        // Ann's own avatar has no body, so it must send the animator of the figure that her rig
        // wears. For Bob's avatar it is the one of the body built for him.
        EXPECT_EQ(AvatarOf(1)->Get<NetworkView>()->observed.back(),
                  Ref<Streamed>(ZelvorPlayerController::instance->LocalAvatar->Get<NetworkAnimator>()));
        EXPECT_EQ(AvatarOf(2)->Get<NetworkView>()->observed.back(),
                  Ref<Streamed>(BodyOf(2)->Get<NetworkAnimator>()));
    });
}

TEST_F(Avatars, WhoJoinsAStagedMatchStandsAtItsPresentStage) {
    using Difficulty = AppSettings::Difficulty;
    // The number of the stage is 1 throughout, the second in each list: B for Protect and A for
    // Survival. Before the start only the custom difficulty leads to the last stage's place, and a
    // mode without stages stays at the common origin.
    const struct {
        GameType type;
        GameState state;
        Difficulty difficulty;
        const char* point;
    } cases[] = {{GameType::Protect, GameState::GameInProgress, Difficulty::Normal, "B"},
                 {GameType::Protect, GameState::WaitingToStart, Difficulty::Custom, "C"},
                 {GameType::Protect, GameState::WaitingToStart, Difficulty::Normal, "Origin"},
                 {GameType::Survival, GameState::GameInProgress, Difficulty::Normal, "A"},
                 {GameType::Defense, GameState::GameInProgress, Difficulty::Normal, "Origin"}};
    TestGame& ann = Host();
    for (const auto& it : cases) {
        prepare = [&] {
            AppSettings::instance->gameType = it.type;
            AppSettings::instance->gameState = it.state;
            AppSettings::instance->difficulty = it.difficulty;
            FindFirst<GameControllerProtect>()->currentLevel = 1;
            FindFirst<GameControllerSurvival>()->currentLevel = 1;
        };
        // One room serves all cases; each loading of the level applies the next case through
        // prepare.
        Act(ann, [] { network->LoadScene("Level"); });
        ann.Do([&] {
            const Transform& point = FindByName(it.point)->transform;
            EXPECT_LT(Distance(Rig().Position(), point.Position()), 0.1f) << it.point;
            // The turn counts too: A is rotated by 90 degrees, so a rig that takes over only the
            // position fails there.
            EXPECT_LT(Angle(Rig().Rotation(), point.Rotation()), 1) << it.point;
        });
    }
}

TEST_F(Avatars, InARunningTeamMatchTagsAndBodiesShowTheSides) {
    PlayMatch(GameType::TeamDeathMatch);
    TestGame* games[] = {&Host(), &Join("Bob"), &Join("Cat")};
    games[0]->Do([] { Manager().NewBot(3); });
    // Longer than the three seconds after which an avatar's team is settled.
    peers.Run(5);
    for (TestGame* game : games)
        game->Do([] {
            // Indexed by owner, with the bot first: players 1 and 3 are on one side, player 2 and
            // the bot on the other.
            const int teams[] = {1, 0, 1, 0};
            for (int owner = 0; owner <= 3; ++owner) {
                EXPECT_EQ(AvatarOf(owner)->Get<ZelvorCharacter>()->teamId, teams[owner]);
                EXPECT_TRUE(TagOf(owner).backPanel->IsEnabled());
                // Worked out anew on each peer, since the same body is a rival's for one and a
                // friend's for another.
                const bool isRival = teams[owner] != ZelvorCharacter::Local()->teamId;
                const Colour accent = AvatarOf(owner)->Get<VisualStatus>()->avatar->Get<Model>()->accent;
                EXPECT_EQ(accent.r > accent.b, isRival) << "orange is a rival's, teal one's own side's";
            }
            // This is where C stands.
            EXPECT_LT(Distance(AvatarOf(0)->transform.Position(), {0, 0, 20}), 0.01f) << "the last place";
        });
}

TEST_F(Avatars, ABotIsTheSameForAllAlsoForLatecomersAndANewMaster) {
    TestGame& ann = Host();
    TestGame& bob = Join("Bob");
    // Bob isn't the master, so this adds nothing; with Ann's call below there must be one bot and
    // not two.
    Act(bob, [] { Manager().NewBot(2); });
    ann.Do([] { Manager().NewBot(2); });
    peers.Run(2);
    // Joins after the bot was made, so Cat can know it only from what the room keeps.
    TestGame& cat = Join("Cat");
    peers.Run(2);

    std::string name, body;
    Vector3 place;
    ann.Do([&] {
        // Name and body are read from the room's properties, and then all three peers are held to
        // them.
        name = NetUtils::ReadRoom<std::string>("Bot1BotName").value();
        body = NetUtils::ReadRoom<std::string>("Bot1Avatar").value() + "(Clone)";
        place = BodyOf(0)->transform.Position();
        EXPECT_LT(Distance(place, {-1.2f, 0, 15.8f}), 0.1f) << "behind those who read the start board";
    });
    for (TestGame* game : {&ann, &bob, &cat})
        game->Do([&] {
            EXPECT_THAT(Owners(), ElementsAre(0, 1, 2, 3));
            EXPECT_EQ(TagOf(0).playerName->Get(), name);
            EXPECT_EQ(BodyOf(0)->Name(), body);
            EXPECT_LT(Distance(BodyOf(0)->transform.Position(), place), 0.01f);
        });

    // With Ann gone Bob is the master, and the bot must now follow his copy. Cat has to see the
    // place that he gives it.
    peers.Remove(ann);
    peers.Run(0.5f);
    Act(bob, [] { AvatarOf(0)->FindChild("Mind")->transform.SetPosition({3, 0, 12}); });
    cat.Do([] { EXPECT_LT(Distance(BodyOf(0)->transform.Position(), {3, 0, 12}), 0.01f); });
}

TEST_F(Avatars, ABotsObjectCarriesItsBodyWithoutMovingIt) {
    PlayMatch(GameType::Supremacy);
    TestGame& ann = Host();
    // An uneven offset and a turn about all three axes, so that a wrong order of the calculation
    // can't cancel out.
    const Vector3 offset{0.5f, 0, 1};
    const Quaternion turn = Quaternion::Euler(10, 70, 20);
    ann.Do([&] {
        Template("BotAvatar")->FindChild("Mind")->transform.SetLocalPlace(offset, turn, Vector3::One);
        Manager().NewBot(1);
    });
    // Just past the three seconds for the teams, when the bot has been put in its place.
    peers.Run(3.5f);
    ann.Do([&] {
        const Transform& body = AvatarOf(0)->FindChild("Mind")->transform;
        // The body must stand upright at C while its place within the bot's object is unchanged.
        // So it is the object that has to be moved and turned to make up for the offset.
        EXPECT_LT(Distance(body.Position(), {0, 0, 20}), 0.01f);
        EXPECT_LT(Angle(body.Rotation(), Quaternion()), 0.1f);
        EXPECT_EQ(body.LocalPosition(), offset);
        EXPECT_LT(Angle(body.LocalRotation(), turn), 0.01f);
    });
}

}  // namespace
