/*
 * Plays whole stories with one or more players, each in a game of its own, and checks what they
 * and the others see of death, return, the giant's view and leaving a room. Do and Ask run code
 * inside one player's game, so Yard::Rig and the instances there mean that player's. Plays runs a
 * script, Sees waits a limited time for something to come true, and peers.Run lets time pass for
 * all games together. The helpers at the top are therefore meant to be called from within a game.
 */
#include <gtest/gtest.h>

#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/panels/Text.h"
#include "engine/scenery/Model.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/HudNumbers.h"
#include "game/foundation/PlaceRules.h"
#include "game/interaction/Grabbable.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/multiplayer/avatars/VS_PlayerManager.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/avatar/VisualStatus.h"
#include "game/player/flat/FPSController.h"
#include "game/player/rig/StartRing.h"
#include "game/testing/Yard.h"
#include "game/units/TalvecAISystem.h"

namespace {

// The damage is far beyond any health in these stories, so one call kills. The player is named as
// the cause of its own death.
void SufferFatalHit() {
    ZelvorCharacter& me = *Yard::Rig().myCharacter;
    me.TakeDamage(10000, DamageType::KillVolume, 0, me.object, me.object);
}

bool IsAlive() {
    return !Yard::Rig().IsDead();
}

Vector3 RigPlace() {
    return Yard::Rig().transform.Position();
}

bool IsAtAStart(Vector3 place) {
    return std::ranges::any_of(GameControllerBase::instance->playerSpawnLocationsA,
                               [&](const Ref<SceneObject>& start) {
                                   // Height is left out, and 2.1 metres of play are allowed
                                   // because players are put around a start rather than on its
                                   // very spot.
                                   return (start->transform.Position() - place).Flat().Length() < 2.1f;
                               });
}

/// The character of who has opened the room, as this game has it.
ZelvorCharacter& Host() {
    // The character is looked up in the game that asks, so for a guest this is its own picture of
    // the host, not the host's object.
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>())
        if (character->ownerId == 1)
            return *character;
    throw std::runtime_error("The host has no character here.");
}

/// What is on the player's body without being seen there.
std::string HiddenOnBody() {
    std::string names;
    // An item counts as hidden if nothing drawn is found on it or below it. The names come back
    // joined, so a failing test tells which items are missing, and an empty string means that all
    // are seen.
    for (const Ref<VRInteractableItem>& worn : Yard::Rig().inventoryController->GetInventoryItems())
        if (!worn->item->GetBelow<Drawn>())
            names += worn->itemId + " ";
    return names;
}

bool SeesHostFallen() {
    // The flag and the look of the body are checked together, as either could reach another game
    // without the other.
    return Host().IsDead && Host().object.Get<VisualStatus>()->playerState == VisualStatus::VisualState::Dead;
}

TEST(RigStories, OthersAndLatecomersSeeAPlayerWalkFlyFallRiseAndRespawn) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& bob = story.Join("Bob", "Ann", Story::Gear::Headset);
    // Half a minute is longer than this part of the story, so the rise below can only come from
    // being revived, not from a respawn.
    ann.game.Do([] { AppSettings::instance->playerRespawnDelay = 30; });
    const auto seesAnnWhereSheIs = [&](Story::Player& other) {
        const Vector3 place = ann.Ask(RigPlace);
        return other.Sees([&] { return Distance(Host().transform.Position(), place) < 0.2f; }, 2);
    };

    // She looks up and holds the jet pack's button for 0.9 seconds, so that the fatal hit strikes
    // her in flight.
    ASSERT_TRUE(ann.Plays("wait 1 \n walk 8,0,8 \n look ~0,14,10 \n tap MouseRight 0.9"));
    EXPECT_TRUE(bob.Sees([] { return Host().jumping && Host().transform.Position().y > 4; }, 2));
    ann.game.Do(SufferFatalHit);
    EXPECT_TRUE(bob.Sees([] { return SeesHostFallen() && !Host().jumping; }, 1));
    ASSERT_TRUE(ann.Plays("wait 2"));
    const Vector3 grave = ann.Ask(RigPlace);
    // A dead player must not walk: half a second of W may move her by less than 5 centimetres.
    ASSERT_TRUE(ann.Plays("tap W 0.5"));
    EXPECT_LT(Distance(ann.Ask(RigPlace), grave), 0.05f);

    // Cleo joins after the death, so she can't have witnessed it and must learn of it from the
    // state of the room.
    Story::Player& cleo = story.Join("Cleo", "Ann");
    EXPECT_TRUE(cleo.Sees(SeesHostFallen, 2));
    EXPECT_TRUE(seesAnnWhereSheIs(cleo));
    // Bob revives his picture of Ann, and she has to rise in all games. She stays where she fell,
    // which tells a revival from a respawn at a start.
    bob.game.Do([] { Host().ReviveActor(); });
    EXPECT_TRUE(cleo.Sees([] { return !SeesHostFallen(); }, 1));
    EXPECT_LT(Distance(ann.Ask(RigPlace), grave), 0.3f);

    // The end of the last return must not cut into this wait.
    ann.game.Do([] {
        AppSettings::instance->playerRespawnDelay = 3;
        SufferFatalHit();
    });
    // With a delay of 3 seconds she must still be dead after 2.8, and alive by 3.3 at the latest.
    ASSERT_TRUE(ann.Plays("wait 2.8"));
    EXPECT_TRUE(ann.Ask([] { return Yard::Rig().IsDead() && Yard::Rig().respawning; }));
    ASSERT_TRUE(ann.Sees(IsAlive, 0.5f));
    EXPECT_TRUE(ann.Ask([] { return IsAtAStart(RigPlace()) && Yard::Rig().movementEnabled; }));
    // A respawn also puts an item back into the right hand.
    EXPECT_TRUE(ann.Ask([] { return bool(Yard::Rig().RightHand->heldItem); }));
    EXPECT_TRUE(seesAnnWhereSheIs(bob));
    EXPECT_FALSE(bob.Ask(SeesHostFallen));
}

TEST(RigStories, WhomTheHostForgetsToInviteComesInAllTheSame) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    // Without this object in the host's game nobody there sends the invitation, so Bob has to get
    // his character in another way.
    ann.game.Do([] { FindFirst<VS_PlayerManager>()->Destroy(); });
    Story::Player& bob = story.Join("Bob", "Ann");
    EXPECT_TRUE(ann.Sees([] { return FindAll<ZelvorCharacter>().size() == 2; }, 1));
    EXPECT_TRUE(bob.Plays("wait 1 \n expect health > 0"));
}

TEST(RigStories, AHostWhoSendsSceneAfterSceneKeepsNobodyFromLeaving) {
    const std::string menuButton = R"(
        mouse: tap Escape
        headset: hand left -0.2,-0.25,0.4 -10,0,0
        headset: tap LeftMenu
    )";
    for (const Story::Gear gear : {Story::Gear::Mouse, Story::Gear::Headset}) {
        SCOPED_TRACE(gear == Story::Gear::Mouse ? "mouse" : "headset");
        Story story;
        Story::Player &ann = story.Host("Ann"), &ben = story.Join("Ben", "Ann", gear);
        // She stays behind, and invites nobody into those scenes.
        ann.game.Do([] { network->FollowScenes(false); });
        const auto isInRoom = [] { return network->Client().IsOnline(); };
        const auto hasMenu = [] { return Yard::Rig().contextualUIOpen; };
        int seconds = 0;
        // Each round sends one scene and lasts a second. The count of shown goes up while the menu
        // stays open and falls back to 0 when it closes, which makes Ben open it again. Opened in
        // round 0, it stands at 3 when round 3 begins, and he presses Leave.
        for (int shown = 0; ben.Ask(isInRoom) && seconds < 30; ++seconds) {
            // Ben takes three of them to find the way out.
            if (shown == 0 || shown == 3)
                ben.Begins(shown == 0 ? menuButton : "press Leave");
            ann.game.Do([] { network->Client().LoadScene("Desert"); });
            story.peers.Run(1);
            shown = ben.Ask(isInRoom) && ben.Ask(hasMenu) ? shown + 1 : 0;
        }
        // The bound lies below the 30 rounds at which the loop gives up, so running out of rounds
        // fails here.
        EXPECT_LE(seconds, 20);
        EXPECT_TRUE(ben.Plays("until scene is MainMenu"));
    }
}

TEST(RigStories, WhoInsistsComesOutOfWhateverTheHostLeadsTo) {
    // The screen is raised in the other games by a call over the network, just as a host's game
    // would do it before a change of scene.
    const auto holdScreenUp = [] {
        network->Client().CallOthers(CoreSceneLoader::instance->object.Get<NetworkView>()->id,
                                     "ShowLoadingScreen", {});
    };
    const auto leadNowhere = [] { network->Client().LoadScene("portraits/android"); };
    for (const Story::Gear gear : {Story::Gear::Mouse, Story::Gear::Headset})
        for (const bool isNowhere : {false, true}) {
            SCOPED_TRACE(std::string(gear == Story::Gear::Mouse ? "mouse" : "headset") +
                         (isNowhere ? ", nowhere" : ", behind the screen"));
            Story story;
            Story::Player &ann = story.Host("Ann"), &ben = story.Join("Ben", "Ann", gear);
            const auto isThere = [] { return network->Client().IsOnline(); };
            const auto pressMenu = [&](int times) {
                for (int i = 0; i < times; ++i) {
                    ben.Begins(gear == Story::Gear::Mouse ? "tap Escape 0.1" : "tap LeftMenu 0.1");
                    // The loading screen is put up again after each press, so that it covers
                    // whatever the press may have opened.
                    if (!isNowhere)
                        ann.game.Do(holdScreenUp);
                    story.peers.Run(0.3f);
                }
            };
            ann.game.Do([] { network->FollowScenes(false); });
            if (isNowhere)
                ann.game.Do(leadNowhere);
            story.peers.Run(2);
            // Four presses take about 1.2 seconds and must not throw anybody out. Only the six
            // after the pause, within about 1.8 seconds, count as insisting.
            pressMenu(4);
            EXPECT_TRUE(ben.Ask(isThere)) << "That may happen to anybody.";
            story.peers.Run(1);
            if (isNowhere)
                story.peers.Remove(ann.game);
            story.peers.Run(1);
            pressMenu(6);
            EXPECT_FALSE(ben.Ask(isThere));
            EXPECT_TRUE(ben.Plays("until scene is MainMenu"));
        }
}

TEST(RigStories, TheFallenOfASquadWaitAboveTheField) {
    for (const Story::Gear gear : {Story::Gear::Mouse, Story::Gear::Headset}) {
        const bool isFlat = gear == Story::Gear::Mouse;
        SCOPED_TRACE(isFlat ? "mouse" : "headset");
        Story story;
        Story::Player& ann = story.Alone(gear);
        const auto isAbove = [] { return Camera::Main()->transform.Position().y > 15; };
        ASSERT_TRUE(ann.Plays("wait 1 \n walk 9,0,9"));
        ann.game.Do([] {
            // A shared purse makes this a squad's match, in which the fallen are lifted above the
            // field while they wait.
            GameControllerBase::instance->purse.isShared = true;
            AppSettings::instance->playerRespawnDelay = 4;
            SufferFatalHit();
        });
        // The wait is 4 seconds. At 1.9 the view must still be on the ground, and by 2.9 it must
        // be above 15 metres.
        ASSERT_TRUE(ann.Plays("wait 1.9"));
        EXPECT_FALSE(ann.Ask(isAbove));
        EXPECT_TRUE(ann.Sees(isAbove, 1));

        ASSERT_TRUE(ann.Sees(IsAlive, 2));
        ASSERT_TRUE(ann.Plays("wait 1"));
        // The character's place is checked here, not the rig's, since with a headset the rig may
        // still be above as a giant.
        EXPECT_TRUE(ann.Ask([] { return IsAtAStart(Yard::Rig().myCharacter->transform.Position()); }));
        EXPECT_EQ(ann.Ask(isAbove), !isFlat) << "a giant stays one";
        // Coming down must bring the rig itself to the start and give back the jet pack.
        ann.game.Do([] { Yard::Rig().SetEditorClimber(false); });
        EXPECT_TRUE(ann.Ask([] { return IsAtAStart(RigPlace()) && !Yard::Rig().jetPackDisabled; }));
    }
}

TEST(RigStories, ALatecomerSeesTheGiantAboveItsBodyAndTheGunReturnsWithIt) {
    Story story;
    Story::Player& ann = story.Host("Ann", Story::Gear::Headset);
    ann.game.Do([] { AppSettings::instance->minmapShowsTacticalView = true; });
    // The gun is drawn before she becomes a giant, so that there is something in her hand to
    // vanish and return.
    ASSERT_TRUE(ann.Plays("wait 1 \n draw \n tap LeftUpper \n wait 0.3"));

    Story::Player& bob = story.Join("Bob", "Ann");
    const auto seesGun = [] { return bool(Host().rightHand->GetBelow<VRInteractableItem>()); };
    // Bob joined after she rose and must see both at once: the giant's head above 20 metres and
    // her body still on the ground.
    EXPECT_TRUE(bob.Sees(
        [] {
            const SceneObject& head = *Host().object.FindChild("Tactical head/Giant");
            return head.IsActive() && head.transform.Position().y > 20 &&
                   Host().Avatar->transform.Position().y < 2;
        },
        2));
    EXPECT_FALSE(bob.Ask(seesGun));

    ASSERT_TRUE(ann.Plays("tap LeftUpper \n wait 0.5"));
    EXPECT_TRUE(bob.Sees([&] { return !Host().ownerIsInTactical && seesGun(); }, 1));
    ann.game.Do([] {
        const Ref<VRInteractableItem> held = Yard::Rig().MainHand()->heldItem;
        // It must be the gun that returns, not the multi tool. Both are measured, since an item
        // that kept the giant's scale would be far too large or small in the hand.
        EXPECT_NE(held->itemId, "Multi");
        for (const Ref<VRInteractableItem>& item : {held, Yard::Rig().inventoryController->multiToolRef})
            EXPECT_NEAR(item->item->transform.WorldScale().x, 1, 0.01f) << item->itemId;
    });
}

TEST(RigStories, AGiantPutsItsBurdenDownAndGetsAllItsFreedomsBack) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ann.game.Do([] {
        AppSettings::instance->minmapShowsTacticalView = true;
        const Vector3 ahead = RigPlace() + Yard::Rig().transform.Forward() * 0.7f;
        network->Create("PayloadBaseObject", ahead + Vector3::Up * 0.3f, Quaternion())
            ->Get<Grabbable>()
            ->isGrabbable = true;
    });
    ASSERT_TRUE(ann.Plays("wait 1 \n reach PayloadBaseObject right \n tap RightGrip \n wait 0.2"));
    // Carrying the payload forbids flying, and the notices below depend on that.
    ASSERT_TRUE(ann.Ask([] { return Yard::Rig().jetPackDisabled; }));
    ann.game.Do([] { AppSettings::instance->joystickTeleport = true; });
    // Both the button and the stick must bring up the notice. It has to be gone again 2.5 seconds
    // later even though the stick is still held, so holding it must not raise the notice anew.
    EXPECT_TRUE(ann.Plays(R"(
        expect shown "can't fly" is 0
        tap RightUpper
        until shown "can't fly"
        wait 2.5
        expect shown "can't fly" is 0
        stick right 0 1
        until shown "can't fly"
        wait 2.5
        expect shown "can't fly" is 0
        stick right 0 0)"));
    ASSERT_TRUE(ann.Plays("tap LeftUpper \n wait 0.3"));
    // A giant can't teleport. This ban comes on top of the payload's ban on flying, and both have
    // to be lifted in the end.
    EXPECT_FALSE(ann.Ask([] { return Yard::Rig().teleportEnabled; }));

    ann.game.Do(SufferFatalHit);
    // She is made a giant again while dead and already one. A second call must not take the bans
    // of the first for her normal freedoms.
    ann.game.Do([] { Yard::Rig().SetEditorClimber(true); });
    EXPECT_TRUE(ann.Ask([] { return Yard::Rig().movementEnabled; })) << "its view moves on";
    ASSERT_TRUE(ann.Plays("until health > 0 \n tap LeftUpper \n wait 0.5"));
    // The jet pack is back too, which shows that the payload was put down on the way.
    EXPECT_TRUE(ann.Ask([] { return Yard::Rig().teleportEnabled && !Yard::Rig().jetPackDisabled; }));
}

TEST(RigStories, WhoComesDownFromAboveSeesAllOnTheBodyAgain) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ann.game.Do([] {
        AppSettings& settings = *AppSettings::instance;
        settings.minmapShowsTacticalView = true;
        settings.playerRespawnDelay = 1;
        settings.initialLoadout.insert(settings.initialLoadout.end(), {{"AK6", SlotPositions::LeftTop},
                                                                       {"MK2", SlotPositions::RightTop},
                                                                       {"AK8", SlotPositions::Back}});
        // The loadout was changed after the rig had got its items, so they are handed out again.
        Yard::Rig().inventoryController->ResetInventory();
        GameControllerBase::instance->StartGameBase();
    });
    ASSERT_TRUE(ann.Plays("until state is GameInProgress \n wait 1"));
    ASSERT_EQ(ann.Ask([] { return Yard::Rig().inventoryController->GetInventoryItems().size(); }), 6u);

    const std::function<void()> comeDown = [] { Yard::Rig().SetEditorClimber(false); };
    // In each trip, before is played ahead of rising, dies deals a fatal hit up there, later is
    // played next, and endsBy is what must bring the player down.
    struct Trip {
        std::string name, before;
        bool dies = false;
        std::string later;
        std::function<void()> endsBy;
    };
    // The trips share one game and run in this order, so each starts from what the last one left.
    // The one that ends the match has to come last.
    const std::vector<Trip> trips{
        {"with empty hands", "", false, "", comeDown},
        {"the second time in a row", "", false, "", comeDown},
        {"with a gun in hand", "draw", false, "", comeDown},
        {"after a new start", "", true, "until health > 0", comeDown},
        {"helped up", "", true, "", [] { Yard::Rig().RevivePlayer(); }},
        {"at the end", "", false, "", [] { GameControllerBase::instance->SetGameEnded(true); }},
    };
    for (const Trip& trip : trips) {
        SCOPED_TRACE(trip.name);
        ASSERT_TRUE(ann.Plays(trip.before + "\n tap LeftUpper \n wait 0.5"));
        ASSERT_TRUE(ann.Ask([] { return Yard::Rig().IsGiant(); }));
        // Something must be hidden up there, or the check after coming down would prove nothing.
        EXPECT_NE(ann.Ask(HiddenOnBody), "");
        if (trip.dies)
            ann.game.Do(SufferFatalHit);
        ASSERT_TRUE(ann.Plays(trip.later));
        ann.game.Do(trip.endsBy);
        ASSERT_TRUE(ann.Plays("wait 1.5"));
        EXPECT_FALSE(ann.Ask([] { return Yard::Rig().IsGiant(); }));
        EXPECT_EQ(ann.Ask(HiddenOnBody), "");
    }

    ann.game.Do([] {
        // On a table the whole body is hidden instead of a giant rising above it, so this way down
        // is checked apart.
        CreateEmpty("Rules")->Add<PlaceRules>()->isOnTable = true;
        Yard::Rig().SetEditorClimber(true);
        EXPECT_NE(HiddenOnBody(), "");
        Yard::Rig().SetEditorClimber(false);
        EXPECT_EQ(HiddenOnBody(), "") << "beside a table";
    });
}

TEST(RigStories, NobodyHasToStoopForThePayload) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ann.game.Do([] {
        const Vector3 ahead = RigPlace() + Yard::Rig().transform.Forward() * 0.8f;
        network->Create("PayloadBaseObject", ahead + Vector3::Up * 0.4f, {})->Get<Grabbable>()->isGrabbable =
            true;
    });
    // The hand stays well above the floor while the payload lies low in front, and the grip must
    // still reach it.
    ASSERT_TRUE(ann.Plays("wait 1 \n hand right 0.15,-0.45,0.4 \n wait 0.2 \n tap RightGrip \n wait 0.5"));
    ann.game.Do([] {
        const VRInteractor& hand = *Yard::Rig().RightHand;
        ASSERT_TRUE(hand.heldItem && hand.heldItem->itemId == "Payload");
        // Being held isn't enough: the payload must have come to the hand, within 30 centimetres.
        EXPECT_LT(Distance(hand.transform.Position(), hand.heldItem->item->transform.Position()), 0.3f);
    });
}

TEST(RigStories, PlacesAroundAStartSkipWallsAndTheAbyss) {
    // The temporary yard lives until the end of the whole statement, so its game is there for as
    // long as Do runs.
    Yard().player.game.Do([] {
        // In the open all 8 places asked for are found. In each of the other two spots one of 4 is
        // dropped, not moved elsewhere, so callers may get fewer than they asked for.
        EXPECT_EQ(GetPlayerSpawnPositions(8, 2, {0, 0, -6}).size(), 8u);
        EXPECT_EQ(GetPlayerSpawnPositions(4, 2, {9, 0, -1.2f}).size(), 3u) << "before the tower";
        EXPECT_EQ(GetPlayerSpawnPositions(4, 2, {0, 0, -11}).size(), 3u) << "at the edge";
    });
}

TEST(RigStories, WhoComesToWhereADroidStandsIsPutBesideIt) {
    Yard yard;
    constexpr Vector3 Post = {-5, 0, -9};
    yard.player.game.Do([&] { network->Create("CombatDroid", Post, Quaternion()); });
    ASSERT_TRUE(yard.Plays("wait 0.5"));
    yard.player.game.Do([&] {
        // The droid has had half a second to move, so its present place is taken instead of Post.
        const Vector3 droid = FindFirst<TalvecAISystem>()->transform.Position();
        // From the second time on the player already stands beside the droid, and that must not
        // let it end up inside. The distance has to stay between 0.9 and 2.1 metres each time.
        for (int times = 0; times < 10; ++times) {
            Yard::Rig().MovePlayerToPosition(droid);
            EXPECT_GT(Distance(RigPlace().Flat(), droid.Flat()), 0.9f);
            EXPECT_LT(Distance(RigPlace().Flat(), droid.Flat()), 2.1f);
        }
    });
}

TEST(RigStories, TheFallenSeeOnlyTheShadowOfWhatStandsOverThem) {
    for (const Story::Gear gear : {Story::Gear::Mouse, Story::Gear::Headset}) {
        SCOPED_TRACE(gear == Story::Gear::Mouse ? "mouse" : "headset");
        Story story;
        Story::Player& ann = story.Alone(gear);
        ASSERT_TRUE(ann.Plays("wait 1"));
        Ref<SceneObject> brute;
        const auto standsAt = [&](float metres) {
            ann.game.Do(
                [&] { brute->transform.SetPosition(RigPlace() + Yard::Rig().transform.Forward() * metres); });
            story.peers.Run(0.1f);
        };
        const auto isSeen = [&] {
            // The brute stays active in either case; a colour with no alpha is what counts as
            // unseen.
            return ann.Ask([&] { return brute->GetBelow<Model>()->Wears().colour.a > 0; });
        };
        ann.game.Do([&] {
            AppSettings::instance->playerRespawnDelay = 30;
            brute = network->Create("ArthromahreBoss", RigPlace(), {});
            // With its own will switched off it stays where the test puts it and doesn't strike
            // the player.
            brute->Get<TalvecAISystem>()->SetEnabled(false);
        });
        standsAt(1);
        EXPECT_TRUE(isSeen());
        ann.game.Do(SufferFatalHit);
        standsAt(1);
        EXPECT_FALSE(isSeen());
        // What is hidden at 1 metre stays hidden at 3 and shows at 4; what shows at 4 stays at 3
        // and is hidden at 1. The same distance thus gives both answers, depending on the side it
        // was reached from.
        standsAt(3);
        EXPECT_FALSE(isSeen()) << "On the border it doesn't flicker.";
        standsAt(4);
        EXPECT_TRUE(isSeen());
        standsAt(3);
        EXPECT_TRUE(isSeen());
        standsAt(1);
        EXPECT_FALSE(isSeen());
        // The brute still stands at 1 metre, so only the revival can bring it back into sight.
        ann.game.Do([] { Yard::Rig().RevivePlayer(); });
        story.peers.Run(0.1f);
        EXPECT_TRUE(isSeen());
    }
}

TEST(RigStories, WhereTheLandIsOnATableTheBodyHidesAndTheHandsGrabWithAFinePoint) {
    Yard().player.game.Do([] {
        CreateEmpty("Rules")->Add<PlaceRules>()->isOnTable = true;
        ZelvorPlayerController& rig = Yard::Rig();
        // Each state is set twice, as a repeated call must change nothing and must not spoil what
        // is restored later.
        for (const bool on : {true, true, false, false}) {
            rig.SetEditorClimber(on);
            EXPECT_EQ(rig.RightHand->controllerAnchorOffset->Name(), on ? "Point" : "Grip");
            EXPECT_EQ(rig.LocalAvatar->IsActive(), !on);
            EXPECT_EQ(rig.jetPackDisabled, on);
            // On a table the player keeps its size, unlike a giant above a field.
            EXPECT_EQ(rig.transform.LocalScale(), Vector3::One);
        }
    });
}

TEST(RigStories, TheLastDeathThatIsAllowedLosesTheMatch) {
    Story story;
    Story::Player& ann = story.Alone();
    ann.game.Do([] {
        GameControllerBase& hub = *GameControllerBase::instance;
        hub.hasRespawnLimit = true;
        hub.respawnLimit = 2;
        AppSettings::instance->playerRespawnDelay = 0.5f;
        hub.StartGameBase();
    });
    const auto livesShown = [&] { return ann.Ask([] { return FindFirst<HudNumbers>()->lives->Get(); }); };
    ASSERT_TRUE(ann.Plays("until state is GameInProgress \n wait 0.1"));
    EXPECT_EQ(livesShown(), "2");
    // The first death comes from a place far outside and below the land, not from a hit, and must
    // cost a life just the same.
    ann.game.Do([] { Yard::Rig().transform.SetPosition({500, -59, 500}); });
    ASSERT_TRUE(ann.Plays("until health <= 0 \n until health > 0 \n expect state is GameInProgress"));
    EXPECT_EQ(livesShown(), "1");

    ann.game.Do(SufferFatalHit);
    // The delay is half a second, so being dead a full second after the end shows that no respawn
    // follows the second death.
    ASSERT_TRUE(ann.Plays("until state is GameEnded \n wait 1 \n expect health <= 0"));
    EXPECT_FALSE(ann.Ask([] { return GameControllerBase::instance->LastGameWon; }));
}

}  // namespace
