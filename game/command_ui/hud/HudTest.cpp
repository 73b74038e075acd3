/*
 * Plays scripted matches and checks what a player can then read, see and hear of the HUD, with a
 * mouse or in a headset. A Story or a Range sets up the game; blocks given to Do and Ask work
 * inside the player's game, while Run and Plays let time pass, so that displays which react in
 * later frames can catch up before they are checked. State is often written straight into the
 * match, the settings or the room, to reach a case without playing up to it. Places are mostly
 * compared as seen from the eyes, since that is where words cover each other.
 */
#include <gmock/gmock.h>

#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Group.h"
#include "engine/panels/Panels.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/Model.h"
#include "engine/scenery/StaticBatch.h"
#include "engine/sound/Sounds.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/actors/visuals/Floating.h"
#include "game/actors/visuals/FloatingSign.h"
#include "game/actors/visuals/HudWords.h"
#include "game/bots/BotController.h"
#include "game/command_ui/WorldPlayerUI.h"
#include "game/command_ui/hud/HeadDisplay.h"
#include "game/command_ui/hud/HitArc.h"
#include "game/command_ui/hud/HudNumbers.h"
#include "game/command_ui/hud/HudRim.h"
#include "game/command_ui/hud/InterComManager.h"
#include "game/command_ui/hud/MatchNews.h"
#include "game/command_ui/hud/MissionLine.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/command_ui/hud/ReloadHint.h"
#include "game/command_ui/hud/ScoreLine.h"
#include "game/command_ui/hud/SeenPlate.h"
#include "game/command_ui/hud/TargetUI.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/menu/MenuPlacement.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/match/modes/TestModes.h"
#include "game/match/results/PlayedLevel.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/VisualStatus.h"
#include "game/scripted/Senses.h"
#include "game/testing/Overflow.h"
#include "game/testing/Story.h"
#include "game/testing/YardRun.h"
#include "game/weapons/TestRange.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/parts/VRMagazine.h"
#include "game/world/WorldBuilder.h"

namespace {

using testing::IsEmpty;

// Looks the controller up anew at each call, so nothing stale is kept when a scene changes. It
// follows both pointers unchecked: call it within Do, Ask or Sees, once the player is there.
PlayerHUDController& Hud() {
    return *ZelvorPlayerController::instance->HUD;
}

// Goes through TakeDamage instead of writing the health, so that all which follows from a hit
// follows here too. The tests pass 1000 to kill. The attacker is a new empty object, so a test
// that cares for the direction writes LastHitByPosition itself afterwards.
void Hurt(int amount) {
    ZelvorCharacter::Local()->TakeDamage(amount, DamageType{}, 0, CreateEmpty("Attacker"), nullptr);
}

// The cut-off of the filter on the music. The tests expect 750 while the player is dead and 22000
// when the music is heard in full.
float MusicCutOff() {
    return sounds->mixer.Get("LowPassMusic").value();
}

// Follows one player from a hit that nearly kills, through the fading of the warning, to death and
// respawn. The steps build on each other: the times below count from the hit, and the hint to heal
// must have come and gone before the fatal hit.
TEST(Hud, ShowsAHitADeathAndTheRespawnWhateverBannersComeAndGo) {
    Story story;
    Story::Player& ann = story.Alone();
    ASSERT_TRUE(ann.Plays("press Start \n until shown \"Wave 1 /\""));
    // One point less than what is left, so the player is as badly hurt as can be and still lives.
    // One more would start the death, which has its own displays.
    ann.game.Do([] { Hurt(ZelvorCharacter::Local()->CurrentHealth - 1); });
    story.peers.Run(0.1f);
    ann.game.Do([] {
        EXPECT_TRUE(Senses::Reads("DAMAGE!"));
        EXPECT_TRUE(Hud().LowHealthIndicator->IsActive());
        const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
        // The three upward matter. Taken with its height this direction would be 9 / sqrt(90),
        // about 0.949 to the right, which falls just short of the 0.95 asked for below. So the arc
        // has to turn by where the attacker is on the ground and leave the height out.
        ZelvorCharacter::Local()->LastHitByPosition = eyes.PointToWorld({9, 3, 0});
    });
    story.peers.Run(0.1f);
    ann.game.Do([] {
        EXPECT_GT(Hud().HitDirection->transform.LocalRotation().Up().x, 0.95f)
            << "the attacker is at the right";
    });
    // The alpha of the group is asked for, as a warning that has faded to nothing may still be
    // active. It has to be strong 0.2 seconds after the hit and gone at 7.7, when the hint to heal
    // is up; 6 seconds later that has gone too.
    const auto warning = [] { return Hud().LowHealthIndicator->Get<Group>()->Alpha(); };
    EXPECT_GT(ann.Ask(warning), 0.5f);
    story.peers.Run(7.5f);
    EXPECT_EQ(ann.Ask(warning), 0) << "Who got away must see where to go";
    EXPECT_TRUE(ann.Ask([] { return Senses::Reads(LocalizationManager::GetText("HealSoon")); }));
    story.peers.Run(6);
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads(LocalizationManager::GetText("HealSoon")); }))
        << "It has been read";
    // The banner goes up in the same block as the fatal hit, so it is still fresh when death
    // comes. Death has to clear it away, or it would lie among the words about the respawn.
    ann.game.Do([] {
        Hud().ShowJetPackTrajectory("");
        Hurt(1000);
    });

    story.peers.Run(2.5f);
    ann.game.Do([] {
        EXPECT_FALSE(Senses::Reads("PATH BLOCKED"));
        EXPECT_FALSE(Senses::Reads(LocalizationManager::GetText("HealSoon")));
        EXPECT_TRUE(Senses::Reads("Respawning..."));
        EXPECT_TRUE(Hud().HitPanel->IsOn());
        EXPECT_TRUE(Hud().permanentHud->IsActive());
        EXPECT_FALSE(Hud().LowHealthIndicator->IsActive());
        EXPECT_EQ(MusicCutOff(), 750);
    });
    ASSERT_TRUE(ann.Plays("until shown RESPAWNED!"));
    ann.game.Do([] {
        EXPECT_FALSE(Senses::Reads("Respawning..."));
        EXPECT_EQ(MusicCutOff(), 22000);

        // Death, score and respawn follow each other with no frame between them. Whatever
        // ShowScore has begun must be undone by ShowRespawned, or the board would stay before the
        // eyes of a living player.
        Hud().ShowPlayerDied();
        Hud().ShowScore();
        Hud().ShowRespawned();
        EXPECT_FALSE(Hud().HUDScoreboardPanel->IsActive());

        // The scene is left in the same block as the death, so no respawn comes to open the filter
        // again. Leaving has to do that by itself, or the menu would sound muffled.
        Hud().ShowPlayerDied();
        Game::Current()->scenes.Load("MainMenu");
    });
    EXPECT_TRUE(ann.Sees([] { return MusicCutOff() == 22000; }, 1)) << "who leaves while dead hears again";
}

/// As a share of the way to it.
float HeightInView(const SceneObject& thing) {
    // Height divided by depth, so things at different distances compare as the eye sees them: 0.4
    // up at 20 ahead gives 0.02, and so does 0.04 up at 2 ahead. It holds only for what lies
    // ahead; behind the viewer the sign would turn, and at depth 0 there is no answer.
    const Vector3 place = Viewer()->transform.PointToLocal(thing.transform.Position());
    return place.y / place.z;
}

// The reverse of HeightInView: a height of 0.1 puts the sign 2 up at 20 ahead, which HeightInView
// reads as 0.1 again. It uses the view of that moment, so the player should already be looking
// where the test wants.
Ref<SceneObject> SignAtHeight(float height) {
    constexpr float Away = 20;
    return Create(*Template("Distance sign"),
                  {.position = Viewer()->transform.PointToWorld({0, height * Away, Away})});
}

/// Of the heights of words and of a sign.
constexpr float HalfOfBoth = 0.02f;

TEST(Hud, TheMissionCutsThroughNoSignInAHeadset) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("press Start \n look ~0,1.7,20 \n wait 1"));
    // Straight behind the words, and a little higher and lower.
    for (const float aside : {-0.02f, 0.0f, 0.02f}) {
        SCOPED_TRACE(aside);
        const auto words = [] { return Ref<SceneObject>(FindFirst<MissionLine>()->line->object); };
        // The words are measured first and the sign is put at the same slope, moved by the offset.
        // With 0 it lies exactly behind them, and with 0.02 either way it still touches them, so
        // each round starts with a clash that has to be resolved.
        const Ref<SceneObject> sign = ann.Ask([&] { return SignAtHeight(HeightInView(*words()) + aside); });
        story.peers.Run(1.5f);
        ann.game.Do([&] {
            ASSERT_TRUE(words()->IsActive());
            // The Panel is measured and not the sign, because the sign stays where it was put and
            // only its panel gives way. The difference is taken without its sign, so the panel may
            // go up or down.
            EXPECT_GT(std::abs(HeightInView(*words()) - HeightInView(*sign->FindChild("Panel"))), HalfOfBoth);
            sign->Destroy();
        });
        // The sign has gone, and this second lets the display settle, so the next offset is
        // measured from words at rest.
        story.peers.Run(1);
    }
}

// Three things compete for the same place here: the hint, the sign and the mission. A sign that
// moves off the hint must not land on the mission, so each pair is checked.
TEST(Hud, TheHintToReloadLiesNeitherOnASignNorOnTheMissionInAHeadset) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("press Start \n look ~0,1.7,20 \n wait 0.5"));
    const Ref<SceneObject> hint = ann.Ask([] {
        ReloadHint& hints = *FindFirst<ReloadHint>();
        // The component is switched off before its gesture is shown by hand, or its next frame
        // could hide it again, as no gun is empty. The gesture alone is enough to take up room in
        // the view.
        hints.SetEnabled(false);
        hints.gesture->SetActive(true);
        return hints.gesture;
    });
    story.peers.Run(0.5f);
    const Ref<SceneObject> sign = ann.Ask([&] { return SignAtHeight(HeightInView(*hint)); });
    story.peers.Run(1.5f);
    ann.game.Do([&] {
        const SceneObject& mission = FindFirst<MissionLine>()->line->object;
        ASSERT_TRUE(mission.IsActive());
        const float ofSign = HeightInView(*sign->FindChild("Panel"));
        EXPECT_GT(std::abs(HeightInView(*hint) - ofSign), HalfOfBoth);
        EXPECT_GT(std::abs(HeightInView(mission) - ofSign), HalfOfBoth);
        // The sign of this difference counts: the hint must be above the mission and not just
        // clear of it. The middles must be at least half of both heights apart, so plates of 40
        // and 60 need 50.
        const float apart = hint->transform.LocalPosition().y - mission.transform.LocalPosition().y;
        EXPECT_GE(apart, (hint->Get<Box>()->Extent().y + mission.Get<Box>()->Extent().y) / 2);
    });
}

// Runs with a mouse and in a headset, as the lines and banners are placed differently there, and
// in each of 11 languages, as longer words may take more rows and so more height.
TEST(Hud, MissionAndErrandLieOnNoBanner) {
    for (const Story::Gear gear : {Story::Gear::Mouse, Story::Gear::Headset}) {
        Story story;
        Story::Player& ann = AloneIn(story, "DesertProtectVuxo", GameType::Protect, {}, gear);
        ann.game.Do(HoldBackWaves);
        ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress \n look ~0,1,-9 \n wait 1"));
        for (int language = 0; language < 11; ++language) {
            SCOPED_TRACE(language);
            ann.game.Do([&] {
                LocalizationManager::instance->SetLanguage(language);
                // The words and the banner are put up again after each change of language.
                // Otherwise they could have timed out by now, and a line that is hidden would
                // prove nothing; hence also the check below that both are active.
                FindFirst<MissionLine>()->line->SetText(PlayedMission());
                Hud().ShowNewObjective();
            });
            story.peers.Run(0.5f);
            ann.game.Do([] {
                const SceneObject& lines = FindFirst<MissionLine>()->object;
                // The lines and the banner may have different parents, so their places are brought
                // into the space of the canvas before they are compared. The heights from Extent
                // are set against that distance, which needs both to be in the same units.
                const Transform& view = lines.GetAbove<Canvas>()->transform;
                const Box& banner = *Hud().WaveClearPanel->Get<Box>();
                for (const char* name : {"Mission", "Lesson"}) {
                    const Ref<SceneObject> line = lines.FindChild(name);
                    ASSERT_TRUE(line->IsActive()) << name;
                    const Box& words = *line->Get<Box>();
                    const float apart = view.PointToLocal(words.transform.Position()).y -
                                        view.PointToLocal(banner.transform.Position()).y;
                    EXPECT_GT(std::abs(apart), (words.Extent().y + banner.Extent().y) / 2) << name;
                }
            });
        }
    }
}

/// How far before the eyes the lines hang.
float AwayOfLines() {
    const Ref<HeadDisplay> lines = FindFirst<MissionLine>()->object.GetAbove<HeadDisplay>();
    // The depth straight ahead and not the length of the way: a display 2 ahead and 1 aside gives
    // 2. That makes it comparable with the distances at which the tests put obstacles.
    return Viewer()->transform.PointToLocal(lines->transform.Position()).z;
}

// With nothing in the way the lines hang 2 ahead. Words drawn behind a nearer thing are hard to
// look at with two eyes, so they have to come closer than whatever stands there.
TEST(Hud, ItsLinesHangBeforeAnyNearPostInAHeadset) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("press Start \n look ~0,1.7,20 \n wait 1"));
    EXPECT_NEAR(ann.Ask(AwayOfLines), 2, 0.05f);
    // A prop, and then a building that is nearer still.
    for (const auto& [layer, ahead] : {std::pair("Default", 1.3f), std::pair("Alive", 1.0f)}) {
        SCOPED_TRACE(layer);
        ann.game.Do([&] {
            // Put aside by a fifth of its distance, 0.26 at 1.3 ahead. The post is only 0.16 wide,
            // so a single ray straight ahead would pass it by; the lines are wider than such a ray
            // and have to notice it.
            const Vector3 place = Viewer()->transform.PointToWorld({0.2f * ahead, 0, ahead});
            const Ref<SceneObject> post = CreateEmpty("Post", {.position = place});
            post->layer = Game::Current()->content.Layer(layer);
            post->Add<BoxCollider>()->SetSize({0.16f, 3, 0.16f});
        });
        story.peers.Run(0.2f);
        // The near side of the post is about 0.08 closer than its middle, so 0.1 asks for lines
        // that hang before all of it. The first post stays for the second round, which is why the
        // second one has to be nearer to show that it is noticed too.
        EXPECT_LT(ann.Ask(AwayOfLines), ahead - 0.1f);
    }
}

TEST(Hud, ItsLinesHangStillBeforeALadderThatStopsNoRay) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("press Start \n look ~0,1.7,20 \n wait 1"));
    // At the height of the eyes, from the middle of the tower.
    constexpr float Ladder = 2.12f, Eyes = 1.7f, Ahead = 0.8f;
    Ref<SceneObject> tower;
    const auto place = [&](float aside) {
        // Places the tower by its ladder: the middle goes to 0.8 + 2.12 = 2.92 ahead, so that the
        // ladder is 0.8 from the eyes. It is lowered by 1.7 to bring the ladder's measured height
        // level with them. Moving aside then slides it across the view at the same depth.
        tower->transform.SetPosition(Viewer()->transform.PointToWorld({aside, -Eyes, Ahead + Ladder}));
    };
    ann.game.Do([&] {
        tower = Create(*Template("Map tower"), {.rotation = Viewer()->transform.Rotation()});
        place(0);
    });
    EXPECT_TRUE(ann.SeesOnDisk([] { return AwayOfLines() < Ahead; }));
    story.peers.Run(1);
    // As it passes, its rungs and rails come and go before the words.
    const float before = ann.Ask(AwayOfLines);
    // Moves by 0.01 every 0.03 seconds, about a third of a unit a second. Each step is compared
    // with the depth before the first one and not with the last step, so a slow drift is caught as
    // well as a jump. Gaps between rungs must not let the words spring back.
    for (float aside = 0; aside < 0.6f; aside += 0.01f) {
        ann.game.Do([&] { place(aside); });
        story.peers.Run(0.03f);
        ASSERT_NEAR(ann.Ask(AwayOfLines), before, 0.1f) << aside;
    }
    ann.game.Do([&] { tower->Destroy(); });
    // The lines must also return once the way is clear, to nearly their usual 2. The way back may
    // take up to 3 seconds, as it needs no hurry.
    EXPECT_TRUE(ann.Sees([] { return AwayOfLines() > 1.9f; }, 3));

    // Scenery without any collider, such as a reed.
    ann.game.Do([&] {
        tower = CreateEmpty("Scenery", {.rotation = Viewer()->transform.Rotation()});
        tower->Add<StaticBatch>();
        // The same model, but put on an empty object to which no collider is added. Whatever finds
        // it has to go by the shape that is drawn, since a ray through the physics would meet
        // nothing.
        tower->Add<Model>()->name = {"tower"};
        place(0);
    });
    EXPECT_TRUE(ann.SeesOnDisk([] { return AwayOfLines() < Ahead; }));
}

// In a headset the fallen can look round for who killed them. The arc helps only while the killer
// is out of view, and it has to come back when he leaves the view again.
TEST(Hud, TellsTheFallenInAHeadsetWhereToLook) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("press Start \n wait 0.5"));
    ann.game.Do([] { Hurt(1000); });
    story.peers.Run(2.5f);
    // Moves the killer to a place given from the eyes, to the right, up and ahead, gives the HUD a
    // tenth of a second and tells whether the arc is shown. The place is worked out anew each
    // time, so it holds if the head has moved.
    const auto hasArcFor = [&](Vector3 killer) {
        ann.game.Do([&] {
            const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
            ZelvorCharacter::Local()->LastHitByPosition = eyes.PointToWorld(killer);
        });
        story.peers.Run(0.1f);
        return ann.Ask([] { return Hud().HitDirection->object.IsActive(); });
    };
    // Three places in turn: behind on the left, then 1 aside at 8 ahead, which is only about 7
    // degrees off, then straight to the right. The last shows that the arc was not just switched
    // off for good by the second.
    EXPECT_TRUE(hasArcFor({-6, 0, -2}));
    EXPECT_FALSE(hasArcFor({1, 0, 8})) << "it is in view";
    EXPECT_TRUE(hasArcFor({6, 0, 0}));
    ASSERT_TRUE(ann.Plays("until shown RESPAWNED!"));
    EXPECT_FALSE(ann.Ask([] { return Hud().HitDirection->object.IsActive(); }));
}

TEST(Hud, TellsOfNoCrateThatAMapHasPutBehindAWall) {
    Story story;
    Story::Player& ann = story.Alone();
    ASSERT_TRUE(ann.Plays("press Start \n until shown \"Wave 1 /\""));
    ann.game.Do([] {
        // The height is dropped and the length made 1 again, so that the distances below are true
        // along the ground even if the player looks up or down. The crate stands at 8 and the wall
        // at 4, between them and 12 high.
        const Vector3 ahead = ZelvorPlayerController::instance->centerEyeAnchor->transform.Forward().Flat();
        network->Create("LootBox", Senses::Feet() + ahead.Normalized() * 8, {}, OwnedBy::Room,
                        {"Box", false, 0, "Health,True"});
        CreateEmpty("Wall", {.position = Senses::Feet() + ahead.Normalized() * 4})
            ->Add<BoxCollider>()
            ->SetSize({4, 12, 4});
        // Takes 60 of every 100 points, so a player at full health keeps 40: hurt enough to be
        // sent to a crate with health, and still alive.
        Hurt(int(ZelvorCharacter::Local()->StartingHealth * 0.6f));
    });
    const auto told = [&] {
        return ann.Ask([] {
            // The size is asked for, since a sign may be there and yet be shrunk to nothing. The
            // sign and the words are returned together because they have to agree: words about a
            // crate that has no sign would send the player searching.
            const bool isSignShown = FindByName("Box")->FindChild("Sign")->transform.WorldScale().x > 0.1f;
            return std::pair(isSignShown, Senses::Reads(LocalizationManager::GetText("HealAtCrate")));
        });
    };
    story.peers.Run(1);
    EXPECT_EQ(told(), std::pair(false, false));
    // Only the wall goes; the crate, the distance and the health stay as they were. So what
    // changes afterwards is due to the wall alone.
    ann.game.Do([] { FindByName("Wall")->Destroy(); });
    story.peers.Run(1);
    EXPECT_EQ(told(), std::pair(true, true));
}

TEST(Hud, AnEmptyGunSaysHowItIsReloadedUntilItIs) {
    using enum Story::Gear;
    const struct {
        Story::Gear gear;
        const char *shoot, *reload;
    } cases[] = {
        {Mouse, "tap MouseLeft 0.03", "tap R"},
        // Past the start panel, whose buttons the trigger would press.
        {Headset, "hand right 0.3,-0.3,0.4 0,60,0 \n tap RightTrigger", "hand right 0.2,-0.5,0.4 70,0,0"}};
    for (const auto& [gear, shoot, reload] : cases) {
        SCOPED_TRACE(shoot);
        Story story;
        Story::Player& ann = story.Alone(gear);
        // The first of the pair is the hint for a key and the second the one for a gesture. An
        // empty gun should give {true, false} with a mouse and {false, true} in a headset, and
        // {false, false} means that nothing is said.
        const auto shown = [&] {
            return ann.Ask([] {
                const ReloadHint& hint = *FindFirst<ReloadHint>();
                return std::pair(hint.key->IsActive(), hint.gesture->IsActive());
            });
        };
        ASSERT_TRUE(ann.Plays("wait 3 \n draw \n wait 1"));
        ann.game.Do([] {
            const Ref<VRInteractableItem> held = ZelvorPlayerController::instance->RightHand->heldItem;
            // Empties the magazine only. The round in the chamber can still be fired, so the hint
            // has to wait for the shot that follows; a hint that went by the magazine alone would
            // come one shot too early.
            held->object.Get<VRGunHandler>()->magazine->SetBulletCount(0);
        });
        EXPECT_EQ(shown(), std::pair(false, false)) << "One round is in the chamber";
        ASSERT_TRUE(ann.Plays(std::string(shoot) + "\n wait 0.2"));
        EXPECT_EQ(shown(), std::pair(gear == Mouse, gear == Headset));
        ann.game.Do([] {
            // Counts down so that it ends with language 0, which is then in force for the rest of
            // the round. Each language is checked while the hint is showing, as its words have to
            // fit its plate.
            for (int language = 10; language >= 0; --language) {
                LocalizationManager::instance->SetLanguage(language);
                EXPECT_THAT(Misfits(FindFirst<ReloadHint>()->object), IsEmpty()) << language;
            }
        });
        // The hint must go as soon as the reload begins and not when it ends, or it would tell the
        // player to do what he is doing. After another 1.3 seconds it has to be still away, which
        // shows that the reload has worked.
        ASSERT_TRUE(ann.Plays(std::string(reload) + "\n wait 0.2"));
        EXPECT_EQ(shown(), std::pair(false, false)) << "It is being reloaded";
        ASSERT_TRUE(ann.Plays("wait 1.3"));
        EXPECT_EQ(shown(), std::pair(false, false));
    }
}

TEST(Hud, AnEmptyFlamethrowerSaysHowItIsRefuelledUntilItIs) {
    Range range(Story::Gear::Headset, "Flamethrower");
    ASSERT_TRUE(range.Draws());
    const auto isShown = [&] {
        return range.player.Ask([] { return FindFirst<ReloadHint>()->slide->IsActive(); });
    };
    // The trigger is held from here on into the next script. After one second there is fuel left
    // and nothing to say; after six more there is none, and the words come once the trigger is let
    // go.
    ASSERT_TRUE(range.Plays("hold RightTrigger \n wait 1"));
    EXPECT_FALSE(isShown());
    ASSERT_TRUE(range.Plays("wait 6 \n release RightTrigger \n expect shown \"Pull the slide\""));
    ASSERT_TRUE(range.Plays(range.Racking()));
    EXPECT_FALSE(isShown());
}

TEST(Hud, WhoForgetsThePumpIsTold) {
    Range range(Story::Gear::Headset, "KL228");
    ASSERT_TRUE(range.Draws());
    const auto isShown = [&] {
        return range.player.Ask([] { return FindFirst<ReloadHint>()->action->IsActive(); });
    };
    // The first shot needs no pump, and forgetting it afterwards is not yet worth a word. Only
    // when the trigger is pulled again without it does the hint appear, so those who know the gun
    // are never bothered.
    ASSERT_TRUE(range.Plays("tap RightTrigger \n wait 1"));
    EXPECT_FALSE(isShown());
    ASSERT_TRUE(range.Plays("tap RightTrigger \n wait 1 \n expect shown \"load the next shot\""));
    ASSERT_TRUE(range.Plays(range.Racking()));
    EXPECT_FALSE(isShown());
    // Racking loads the next shot from what the gun already holds, so the counter must not jump
    // back to a full load.
    EXPECT_EQ(range.Counter(), "5") << "that is no reload";
}

TEST(Hud, ACrateThatDoublesDamageAsksEmptyHandsForAGunAndDriversToGetOff) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    // The damage is dealt in the name of the player's avatar, because what a crate does depends on
    // who has broken it. The crate is looked up by name at each call and must be there, as the
    // result is used unchecked.
    const auto shoot = [&](const std::string& crate) {
        ann.game.Do([&] {
            FindByName(crate)->Get<ZelvorActor>()->TakeDamage(1000, DamageType::Bullet, 0,
                                                              ZelvorCharacter::Local()->Avatar, nullptr);
        });
    };
    // What is inside is fixed right after the crate is made and before it is shot at, so that
    // chance has no part in it. Breaking it leaves a reward, which the next shot is aimed at.
    ann.game.Do([] {
        network->Create("Dropship_Rewards", {0, 0, 20}, {}, OwnedBy::Room)
            ->Get<DropshipParachute>()
            ->predefinedRewards = "PowerUp,IncreasedDamage,True";
    });
    ASSERT_TRUE(ann.Plays("wait 0.2"));
    shoot("Dropship_Rewards(Clone)");
    ASSERT_TRUE(ann.Plays("wait 0.5"));
    shoot("Reward(Clone)");
    // Counting the reward is half of the check: the shot must not use it up while the player has
    // no gun to profit from it. The same crate is shot again below, which works only because it is
    // still there.
    EXPECT_TRUE(ann.Plays("wait 0.2 \n expect shown \"Take a gun\" \n expect count Reward is 1"));
    ann.game.Do([] { ZelvorPlayerController::instance->isOnVehicle = true; });
    shoot("Reward(Clone)");
    EXPECT_TRUE(ann.Plays("wait 0.2 \n expect shown \"Get off first\" \n expect count Reward is 1"));
}

TEST(Hud, EachBannerAndRowHasItsOwnTimeAndAllFitInEveryLanguage) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    // This comes before the match has begun, when the HUD should keep silent about who joins.
    // Afterwards the same call has to show a row.
    ann.game.Do([] { Hud().ShowPlayerConnected("Early"); });
    ASSERT_TRUE(ann.Plays("wait 0.2"));
    EXPECT_FALSE(ann.Ask([] { return Senses::Reads("Early"); })) << "The menu of the match lists her already";
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    ann.game.Do([] {
        Hud().ShowJetPackTrajectory("first");
        // Three names in a row, oldest first. When a fourth comes 1.5 seconds later, the oldest
        // has to make way for it.
        for (const char* name : {"Oldest", "Bo", "Cy"})
            Hud().ShowPlayerConnected(name);
    });
    story.peers.Run(1.5f);
    ann.game.Do([] {
        Hud().ShowGotPowerUp("second");
        Hud().ShowPlayerDisconnected("<b>Di");
        EXPECT_FALSE(Senses::Reads("Oldest"));
    });
    // By now the row for Cy is 3.5 seconds old and the one for Di 2. One has gone and the other
    // stays, so each row runs on its own clock, and a newer one neither prolongs nor cuts short
    // the others.
    story.peers.Run(2);
    ann.game.Do([] {
        EXPECT_TRUE(Senses::Reads("second"));
        EXPECT_TRUE(Senses::Reads(WithoutTags("<b>Di")));
        EXPECT_FALSE(Senses::Reads("Cy"));
        AppSettings::instance->ShowPermanentHUD = true;
        AppSettings::instance->autoHideIntercom = false;
        GameControllerBase& hub = *GameControllerBase::instance;
        // Wide numbers, so that each field is tried with about as much as it may have to hold.
        // They stay in force for all the languages below.
        hub.purse.minerals = 15'000;
        hub.waveManager->pendingSpawners = 12;
        hub.respawnLimit = 30;
        hub.hasRespawnLimit = true;
    });

    // Every language meets each of the 6 banners, 66 rounds in all. The nests, the larva, a kill
    // and a death are shown in each round as well, so the banner is checked in a crowded view.
    for (int language = 0; language < 11; ++language)
        for (const auto banner : {&HudBanners::ShowWaveStarted, &HudBanners::ShowNewObjective,
                                  &HudBanners::ShowAllBasesCapturedByEnemy, &HudBanners::CheckPointReached,
                                  &HudBanners::ShowShipComing, &HudBanners::ShowNestsLeft}) {
            ann.game.Do([&] {
                LocalizationManager::instance->SetLanguage(language);
                Hud().ShowNestFounded();
                Hud().ShowLarvaLeaves();
                (Hud().*banner)();
                // No real name is this long, and W is among the widest letters. A name comes from
                // another player and can't be relied on to be short, so the row has to shorten or
                // shrink it.
                Hud().ShowPlayerKilled(std::string(200, 'W'));
                Hud().ShowPlayerDied();
            });
            story.peers.Run(0.25f);
            ann.game.Do([&] {
                EXPECT_THAT(Misfits(Hud().object), IsEmpty()) << language;
                InterComManager& intercom = *FindFirst<InterComManager>();
                EXPECT_EQ(intercom.lives->Get(), "30");
                intercom.timer->SetText("00:00");
                // The two longest parts are joined by hand, whatever the match would say now, so
                // the fit does not depend on the wave or the mode that happens to be on.
                intercom.message->SetText(LocalizationManager::GetText("ENEMIES INCOMING!") + "<br>" +
                                          WaveLine(*GameControllerBase::instance));
                EXPECT_THAT(Misfits(intercom.object), IsEmpty()) << language;
                for (const char* task : {"Destroy the rival gate", "Get more kills than the rivals",
                                         "RivalsGone", "Get the most points", "Doors sealed. Aliens left: ",
                                         "Reach the escape pod", "Capture all bases", "OutOfLives"}) {
                    intercom.message->SetText(LocalizationManager::GetText(task));
                    EXPECT_THAT(Misfits(intercom.object), IsEmpty()) << language << ", " << task;
                }
            });
        }
    // What drivers read, and who carries too much.
    for (int language = 0; language < 11; ++language)
        for (const char* reason : {"InTheWay", "NoWayThrough", "PayloadGrounds", "NoRoomForWeapon"}) {
            ann.game.Do([&] {
                LocalizationManager::instance->SetLanguage(language);
                // The name of a building is put into each reason, as a driver would read it. The
                // reason and the name are both in the language just set, so the language has to be
                // changed first.
                Hud().ShowJetPackTrajectory(Filled(reason, LocalizationManager::GetText("Cannon Tower")));
            });
            story.peers.Run(0.1f);
            ann.game.Do([&] { EXPECT_THAT(Misfits(Hud().object), IsEmpty()) << language << reason; });
        }
}

TEST(Hud, SaysOnceWhomThePlayerHasKilledAndOfBotsOnlyInTheMatch) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    // Tells of the first row of news only, which is enough because the waits below let each row
    // run out before the next is due.
    const auto news = [] { return Hud().playerNotifications.front()->object.IsActive(); };
    const auto addBot = [&] {
        ann.game.Do([] { GameControllerBase::instance->AddBot(); });
        story.peers.Run(0.5f);
    };
    ann.game.Do([] { AppSettings::instance->gameType = GameType::TeamDeathMatch; });
    addBot();
    EXPECT_FALSE(ann.Ask(news)) << "the menu before the player names them, and has buttons there";
    ann.game.Do([] { GameControllerBase::instance->StartGameBase(); });
    addBot();
    EXPECT_TRUE(ann.Ask(news));
    for (const bool isSeen : {true, false}) {
        // Waits until the row of the last round has gone. Otherwise it would be taken for a new
        // one and the case in which the fallen is seen would fail.
        story.peers.Run(4);
        ann.game.Do([&] {
            const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
            const VisualStatus& fallen = *FindFirst<BotController>()->myCharacter->object.Get<VisualStatus>();
            // The head is put 6 ahead or 6 behind. Ahead, the words float over the fallen and the
            // news keep silent; behind, nobody would see them, so the news tell it instead. One
            // kill is never told in both places.
            fallen.head->transform.SetPosition(eyes.PointToWorld({0, 0, isSeen ? 6.0f : -6.0f}));
            fallen.ShowCombatText();
        });
        story.peers.Run(0.1f);
        EXPECT_EQ(ann.Ask([] { return Senses::Reads("You killed BOT"); }), isSeen);
        EXPECT_EQ(ann.Ask(news), !isSeen);
    }
}

TEST(Hud, TheWristShowsWhileItIsLookedAtAndTheGateCallsForHelp) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays(R"(
        expect shown "Press start" is 0
        hand left 0.1,-0.08,0.34 0,90,-125
        until shown "Press start"
        expect count Intercom/Radar is 1)"));
    ann.game.Do([] {
        using Alert = MatchAlerts::Alert;
        AppSettings::instance->ShowPermanentHUD = true;
        // Two alerts of the same kind, so that the display has to take turns. The gate then loses
        // a single point, which is enough for the alarm and leaves it standing.
        GameControllerBase::instance->activeAlerts = {{Alert::AlertType::Base, "North"},
                                                      {Alert::AlertType::Base, "South"}};
        GameControllerBase::instance->MainObjective->Get<ZelvorActor>()->TakeDamage(
            1, DamageType{}, 0, CreateEmpty("Attacker"), nullptr);
    });
    EXPECT_TRUE(ann.Plays(R"(
        until shown North
        expect count Alert/Marker is 1
        expect shown "Under attack")"));
    ann.game.Do([] {
        // At rest the arrow points right, so turning that direction by its rotation tells where it
        // points now. The view from above is laid onto the display: what is ahead becomes up. A
        // gate straight ahead gives {0, 1}, and the arrow should point up; 0.98 allows about 11
        // degrees of error.
        const Vector3 arrow = FindFirst<HudNumbers>()->alarmArrow->transform.LocalRotation() * Vector3::Right;
        const Vector3 gate = Viewer()->transform.PointToLocal(
            GameControllerBase::instance->MainObjective->transform.Position());
        EXPECT_GT(Dot(arrow, Vector3{gate.x, gate.z, 0}.Normalized()), 0.98f);
    });
    // After 5.1 seconds it is the other alert's turn, and the alarm has ended as no further hit
    // came. Then only the roll of the hand changes, from -125 to 0, and the display must go dark.
    EXPECT_TRUE(ann.Plays(R"(
        wait 5.1
        expect shown South
        expect count Alert/Marker is 0
        expect shown "Under attack" is 0
        hand left 0.1,-0.08,0.34 0,90,0
        until shown South is 0)"));
}

TEST(Hud, EitherWristLightsUpHoweverPeopleReadAWatch) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    for (const float side : {1.0f, -1.0f}) {
        const char* const hand = side > 0 ? "left" : "right";
        // The display is worn on the hand that is not the main one, so choosing the right as main
        // puts it on the left wrist.
        ann.game.Do([&] { YardRun::ChooseMainHand(side > 0 ? Side::Right : Side::Left); });
        // Poses are written for the left hand and mirrored for the right: the place changes its
        // sign across, and the turns about the upright and the forward axis change theirs. So {0,
        // 90, -60} becomes {0, -90, 60}, while the nod and the height stay.
        const auto isLit = [&](Vector3 place, Vector3 turn) {
            std::ostringstream pose;
            pose << "hand " << hand << " " << place.x * side << "," << place.y << "," << place.z << " "
                 << turn.x << "," << turn.y * side << "," << turn.z * side << " 0.3 \n wait 0.3";
            EXPECT_TRUE(ann.Plays(pose.str()));
            return ann.Ask([] { return FindFirst<InterComManager>(Inactive::Include)->screen->IsActive(); });
        };
        // Two heights, three turns of the arm and three of the wrist make 18 poses for each hand,
        // all of which have to light it. People hold a watch in many ways, and a narrow range
        // would seem broken to some.
        for (const Vector3 place : {Vector3{0.05f, -0.27f, 0.34f}, Vector3{0.08f, -0.16f, 0.34f}})
            for (const float arm : {50, 70, 90})
                for (const float wrist : {-60, -90, -120})
                    EXPECT_TRUE(isLit(place, {0, arm, wrist}))
                        << hand << place.y << " " << arm << " " << wrist;
        EXPECT_FALSE(isLit({-0.2f, -0.2f, 0.4f}, {})) << "It points ahead.";
        EXPECT_FALSE(isLit({-0.25f, -0.7f, 0.1f}, {60, 0, 0})) << "It hangs down.";
        // The arm is where it was when the display was lit, and only the wrist is rolled the other
        // way. So the place of the hand alone must not be enough.
        EXPECT_FALSE(isLit({0.05f, -0.16f, 0.34f}, {0, 90, 60})) << "It shows its palm.";
    }
}

TEST(Hud, TheWristCountsTheNestsAtOnce) {
    Story story;
    Story::Player& ann = story.Alone(Story::Gear::Headset);
    ASSERT_TRUE(ann.Plays("press Start \n until state is GameInProgress"));
    // Two and then one, as the single nest has a form of its own. The count is changed in a
    // running game and has to be on the wrist 0.2 seconds later.
    for (const auto& [nests, text] : {std::pair{2, "2 nests remaining"}, std::pair{1, "1 nest remaining"}}) {
        ann.game.Do([nests = nests] {
            AppSettings::instance->autoHideIntercom = false;
            GameControllerBase& hub = *GameControllerBase::instance;
            hub.activeAlerts = {{MatchAlerts::Alert::AlertType::Spawner, ""}};
            hub.waveManager->pendingSpawners = nests;
        });
        story.peers.Run(0.2f);
        EXPECT_EQ(ann.Ask([] { return FindFirst<InterComManager>(Inactive::Include)->alertText->Get(); }),
                  text);
    }
}

TEST(Hud, AVersusMatchShowsWhoLeads) {
    Story story;
    Story::Player& ann = story.Alone();
    const auto shown = [] {
        const Ref<ScoreLine> line = FindFirst<ScoreLine>();
        return line->content->IsActive() ? line->own->Get() + ":" + line->rivals->Get() : "";
    };
    ann.game.Do([] {
        GameControllerBase::instance->StartGameBase();
        // Bot 1 is put on team 0 and the others on team 1, with kills 1, 2, 3 and scores 100, 200,
        // 300. So the teams have 1 against 2 + 3 = 5 kills, and the best single rival has 300
        // points against the player's 50.
        for (int bot = 1; bot <= 3; ++bot) {
            BotKeys::BotName.Write(bot, "Bot");
            BotKeys::Team.Write(bot, bot == 1 ? 0 : 1);
            BotKeys::Kills.Write(bot, bot);
            BotKeys::Score.Write(bot, 100 * bot);
        }
        RoomKeys::BotCount.Write(3);
        PlayerKeys::Score.Write(network->Room().Me(), 50);
        GameControllerCTF& gates = *GameControllerBase::instance->object.Get<GameControllerCTF>();
        gates.TeamABase = GameControllerBase::instance->MainObjective;
        // The player himself serves as the other gate, as he too has health that can be read. He
        // is set to half of it, which gives the 50% expected below, while the real gate is whole
        // and gives 100%.
        gates.TeamBBase = ZelvorCharacter::Local()->object;
        ZelvorCharacter::Local()->CurrentHealth = ZelvorCharacter::Local()->StartingHealth / 2;
    });
    for (const auto& [mode, score] :
         {std::pair("Defense", ""), std::pair("TeamDeathMatch", "1:5"),
          std::pair("CaptureTheFlag", "100%:50%"), std::pair("DeathMatch", "50:300")}) {
        ann.game.Do([&] { AppSettings::instance->SetGameConfig(mode); });
        story.peers.Run(1);
        EXPECT_EQ(ann.Ask(shown), score) << mode;
    }
    // Dying brings up the board. Its first child is what is asked for afterwards, because the
    // panel may stay on while its content makes way for the hand menu.
    ann.game.Do([] { Hurt(1000); });
    EXPECT_TRUE(ann.Sees([] { return Hud().HUDScoreboardPanel->IsActive(); }, 3)) << "while there is time";
    const auto isBoardSeen = [] { return Hud().HUDScoreboardPanel->Children().front()->IsActive(); };
    EXPECT_TRUE(ann.Ask(isBoardSeen));
    ann.game.Do([] {
        AppSettings::instance->FPSMode = true;
        ContextualUIController::instance->OpenUI(false);
    });
    story.peers.Run(0.1f);
    EXPECT_FALSE(ann.Ask(isBoardSeen)) << "the hand menu would lie over it";
}

TEST(Hud, TheMissionIsToldWhenTheLoadingScreenHasGone) {
    Story story;
    Story::Player& ann = story.Alone();
    const auto isTold = [] { return FindFirst<MissionLine>()->line->object.IsActive(); };
    ann.game.Do([] {
        // The loading screen is put up in the same block in which the match begins, so there is no
        // frame in which the mission could slip through before it.
        LoadingCompositorManager::instance->ShowAtOnce();
        AppSettings::instance->gameState = GameState::GameInProgress;
    });
    story.peers.Run(0.2f);
    EXPECT_FALSE(ann.Ask(isTold));
    const auto isSeen = [] {
        // The alpha of the whole display is asked for, which carries all its lines with it.
        // Checking the mission alone would miss other words that show through the loading screen.
        return FindFirst<MissionLine>()->object.GetAbove<HeadDisplay>()->object.Get<Group>()->Alpha() > 0;
    };
    EXPECT_FALSE(ann.Ask(isSeen)) << "nor are the news and the task of who joins a match";
    ann.game.Do([] { LoadingCompositorManager::instance->HideLoadingScreen(); });
    EXPECT_TRUE(ann.Sees(isTold, 2));
    EXPECT_TRUE(ann.Ask(isSeen));
}

TEST(Hud, TheHandMenuHidesNoWords) {
    Story story;
    Story::Player& ann = story.Add("Ann", Story::Gear::Headset, "Desert");
    ann.game.Do([] { AppSettings::instance->PrepareSoloMatch("Desert"); });
    ASSERT_TRUE(
        ann.Plays("until health > 0 \n wait 1.5 \n press Start \n until state is GameInProgress \n"
                  "hand left -0.12,-0.25,0.38 -30,20,0 \n tap RightLower \n wait 1.5"));
    ann.game.Do([] { Hud().ShowNewObjective(); });
    story.peers.Run(0.5f);
    ann.game.Do([] {
        const Text& mission = *FindFirst<MissionLine>()->line;
        ASSERT_TRUE(mission.object.IsActive());
        const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
        // All three plates are measured from the same eyes, so they can be compared although they
        // hang at different depths and belong to different parents.
        const SeenPlate words(*mission.object.Get<Box>(), eyes),
            menu(*FindFirst<MenuPlacement>()->frame, eyes), banner(*Hud().WaveClearPanel->Get<Box>(), eyes);
        // If the menu were beside the words, comparing heights would prove nothing. From below
        // upward the order has to be menu, words, banner, each with its lower edge above the upper
        // edge of the one before.
        EXPECT_FALSE(words.IsBeside(menu));
        EXPECT_GT(words.middle.y - words.half.y, menu.middle.y + menu.half.y);
        EXPECT_GT(banner.middle.y - banner.half.y, words.middle.y + words.half.y);
    });
}

TEST(Hud, WhoMinesNothingIsToldHow) {
    const auto isTold = [] { return Senses::Reads(LocalizationManager::GetText("MineFirst")); };
    enum class Case { MinesNothing, Mines, MayNotMine, HasPayload };
    // Only the first case may bring the hint. The others each take away one reason for it: an
    // extractor is there, none may be built, or the mission is about a payload.
    for (const Case now : {Case::MinesNothing, Case::Mines, Case::MayNotMine, Case::HasPayload}) {
        SCOPED_TRACE(int(now));
        Story story;
        const std::string level = now == Case::HasPayload ? "DesertProtectVuxo" : "Desert";
        Story::Player& ann = story.Add("Ann", Story::Gear::Mouse, level);
        ann.game.Do([&] { AppSettings::instance->PrepareSoloMatch(level); });
        ASSERT_TRUE(
            ann.Plays("until health > 0 \n wait 1.5 \n press Start \n until state is GameInProgress"));
        ann.game.Do([=] {
            const Ref<WaveManager> director = GameControllerBase::instance->waveManager;
            // Up to 50 seconds pass in each case. The director is switched off and what it has
            // already begun is stopped, so that no wave ends the match or hides the hint
            // meanwhile.
            director->SetEnabled(false);
            director->StopRoutines();
            if (now == Case::Mines)
                network->Create("MineralExtractor", {0, 0, 8}, {});
            if (now == Case::MayNotMine)
                CreateEmpty("Map")->Add<WorldBuilder>()->currentWorld.gameplayParameters.allowedUnits = {
                    "Turret"};
        });
        // The hint must give the player time to find out by himself: not within the first 20
        // seconds, but within the next 30. In the other cases the whole 30 are waited out, as its
        // absence shows only at the end.
        story.peers.Run(20);
        EXPECT_FALSE(ann.Ask(isTold));
        EXPECT_EQ(ann.Sees(isTold, 30), now == Case::MinesNothing);
    }
}

TEST(Hud, TimersAndMessagesFollowModeAndState) {
    using enum GameType;
    using enum WaveManager::Spawnstate;
    Story story;
    story.Alone().game.Do([] {
        GameControllerBase& hub = *GameControllerBase::instance;
        hub.waveManager->waves.resize(10);
        // The index counts from 0, so 2 is told as wave 3 of 10. The countdown of 12 is shown as
        // 00:12, and 272 seconds are 4 * 60 + 32, shown as 04:32.
        hub.waveManager->currentWaveIndex = 2;
        hub.waveManager->waveCountdown = 12;
        hub.waveManager->gameCountDown = 272;
        const struct {
            GameType mode;
            WaveManager::Spawnstate state;
            std::string hud, wrist, message;
        } cases[] = {
            {Defense, WaitingToStart, "00:12", "00:00", "Press start"},
            {Defense, CoolDown, "00:12", "00:12", "Wave 3 / 10"},
            {Defense, Spawning, "", "", "ENEMIES INCOMING!<br>Wave 3 / 10"},
            {Domination, CoolDown, "", "", ""},
            {Survival, Spawning, "", "", "ENEMIES INCOMING!<br>Wave 3 / 10"},
            {TeamDeathMatch, Spawning, "04:32", "04:32", ""},
            {CaptureTheFlag, Spawning, "", "", ""},
            {Conquer, Spawning, "00:00", "00:00", "Wave 3 / 10"},
            {Roguelite, Spawning, "00:00", "00:00", ""},
        };
        // The mode is set before the state, and the lines are asked for directly with no frame
        // between, so nothing in the running match can change the values. An empty text means that
        // the field has nothing to say.
        for (const auto& each : cases) {
            SCOPED_TRACE(std::string(NameOf(each.mode)) + " " + std::string(NameOf(each.state)));
            AppSettings::instance->SetGameConfig(std::string(NameOf(each.mode)));
            hub.waveManager->state = each.state;
            EXPECT_EQ(HudTimer(hub), each.hud);
            EXPECT_EQ(IntercomTimer(hub), each.wrist);
            EXPECT_EQ(IntercomMessage(hub), each.message);
        }

        AppSettings::instance->gameType = Defense;
        hub.waveManager->state = CoolDown;
        AppSettings::instance->gameState = GameState::GameEnded;
        EXPECT_EQ(IntercomTimer(hub), "") << "No next wave comes.";

        using Alert = MatchAlerts::Alert;
        AppSettings::instance->gameState = GameState::GameInProgress;
        hub.waveManager->state = WaitingToStart;
        EXPECT_EQ(IntercomTimer(hub), "") << "Between two stages it would stand still.";
        hub.waveManager->state = CoolDown;
        EXPECT_EQ(TaskLine(hub), "Defend the base");
        // Nests come before the usual task of the mode: with two left, the task, the count and the
        // banner for a cleared wave all speak of them. Each value is put back before the next
        // check, as all of them share this one match.
        hub.waveManager->pendingSpawners = 2;
        EXPECT_EQ(TaskLine(hub), "Destroy the nests");
        EXPECT_EQ(NestsLine(hub), "2 nests remaining");
        Hud().ShowWaveCleared();
        EXPECT_EQ(Hud().mainMessage->Get(), "2 nests remaining") << "They breed on, so nothing is cleared.";
        hub.waveManager->pendingSpawners = 0;
        Hud().ShowWaveCleared();
        EXPECT_EQ(Hud().mainMessage->Get(), "ENEMIES CLEARED");
        hub.waveManager->haveNestsFallen = true;
        Hud().ShowWaveCleared();
        EXPECT_EQ(Hud().mainMessage->Get(), "The last nest is destroyed") << "What it has bred still bites.";
        hub.waveManager->haveNestsFallen = false;
        hub.waveManager->pendingSpawners = 2;
        hub.activeAlerts = {{Alert::AlertType::Base, "North"}, {Alert::AlertType::Spawner, ""}};
        // No time passes here, so it is the asking that moves on to the next alert: base, spawner
        // and base again. The text is read before the icon, and both have to be about the same
        // alert.
        for (int step = 0; step < 3; ++step) {
            const bool isBase = hub.GetCurrentAlertText() == "North";
            EXPECT_EQ(isBase, step % 2 == 0);
            EXPECT_EQ(hub.GetCurrentAlertIcon(), isBase ? "" : "alien");
        }
    });
}

TEST(TargetSigns, StandAboveEachOtherInOneLineAndElseSideBySide) {
    Story story;
    Story::Player& ann = story.Alone();
    std::vector<Ref<TargetUI>> signs;
    const auto eyes = [] { return ZelvorPlayerController::instance->centerEyeAnchor->transform.Position(); };
    ann.game.Do([&] {
        // Each is aside by a hundredth of its distance, so all three lie in the same direction and
        // would cover each other. Their distances differ, which decides the order: the farther,
        // the higher.
        for (const float metres : {60.0f, 90.0f, 140.0f})
            signs.push_back(
                Create(*Template("Distance sign"), {.position = eyes() + Vector3{0.01f * metres, 0, metres}})
                    ->Get<TargetUI>());
    });
    // As seen from the eyes: its middle, and half of its height.
    const auto span = [&](size_t sign) {
        // Both values are divided by the distance along the ground, which makes slopes of them, so
        // signs at 60 and at 140 can be compared as they are seen. The scale is counted in, since
        // a sign may grow with its distance.
        const Transform& panel = signs[sign]->panel->transform;
        const Vector3 away = panel.Position() - eyes();
        const float height = panel.object.FindChild("Plate")->Get<Box>()->Extent().y * panel.WorldScale().y;
        return Vector2{away.y, height / 2} / away.Flat().Length();
    };
    const auto gap = [&](size_t lower, size_t upper) {
        const Vector2 one = span(lower), other = span(upper);
        // The clear space between two signs: the distance of the middles less half of each height.
        // Middles at 0.10 and 0.13 with halves of 0.01 leave 0.01. Below 0 they overlap, or the
        // order is the other way round.
        return other.x - one.x - one.y - other.y;
    };
    const auto lookFromThere = [&](Vector3 way) {
        const Vector3 at = ann.Ask(eyes) + way * 100;
        return ann.Plays("look " + std::to_string(at.x) + "," + std::to_string(at.y) + "," +
                         std::to_string(at.z) + " \n wait 2");
    };
    ASSERT_TRUE(lookFromThere({0, 0.1f, 1}));
    ann.game.Do([] { Panels::Current().Update(); });
    story.peers.Run(2);
    ann.game.Do([&] {
        EXPECT_GT(gap(0, 1), 0);
        EXPECT_GT(gap(1, 2), 0);
        // They must be clear of each other and still close together, with less than half a sign
        // between them, or nobody would see that they belong to one direction.
        EXPECT_LT(gap(1, 2), span(1).y);
        signs[1]->transform.SetPosition(eyes() + Vector3{40, 0, 80});
    });
    story.peers.Run(2);
    ann.game.Do([&] {
        // The second sign is now about 27 degrees aside and needs no room above the first, so it
        // comes down to the same height. The third has to close the gap it has left.
        EXPECT_NEAR(span(1).x, span(0).x, 0.002f);
        EXPECT_GT(gap(0, 2), 0);
        EXPECT_LT(gap(0, 2), span(0).y);
    });
    // What floats over a thing stays there, so a sign behind it makes way too.
    Ref<SceneObject> extractor;
    ann.game.Do([&] {
        // The second sign goes behind the player, so that only the first and the label of the
        // extractor compete for the place ahead. The extractor is 1.7 below the eyes, on the
        // ground.
        signs[1]->transform.SetPosition(eyes() + Vector3{0, 0, -90});
        extractor = Create(*Template("MineralExtractor"), {.position = eyes() + Vector3{0.1f, -1.7f, 14}});
    });
    story.peers.Run(2);
    ann.game.Do([&] {
        const Transform& label = extractor->FindChild("Label")->FindChild("Panel")->transform;
        const Vector3 away = label.Position() - eyes();
        const float half = label.object.Children().front()->Get<Box>()->Extent().y * label.WorldScale().y / 2;
        // Makes sure that the label has a size at all. With an empty one, the comparison below
        // could pass although nothing was shown.
        EXPECT_GT(half, 0.05f);
        EXPECT_GT(span(0).x - span(0).y, (away.y + half) / away.Flat().Length());
    });
    // In the corner it would hide half below the task.
    ASSERT_TRUE(lookFromThere({0.5f, -0.25f, 0.87f}));
    EXPECT_FALSE(ann.Ask([&] { return signs[0]->panel->IsActive(); }));
    // No edge of the window cuts it off.
    ASSERT_TRUE(lookFromThere({0, 0.1f, 1}));
    const auto view = [] { return Viewer()->Get<Camera>(); };
    const float width = ann.Ask([] { return Panels::Current().window.x; });
    ann.game.Do([&] {
        // A ray 5 pixels inside the right edge, halfway up. A sign with its middle there would
        // lose nearly half of its width, so its panel has to move inward.
        const Camera::Ray edge = view()->RayThrough({width - 5, Panels::Current().window.y / 2});
        signs[0]->transform.SetPosition(edge.origin + edge.direction * 60);
    });
    story.peers.Run(2);
    ann.game.Do([&] {
        const Transform& panel = signs[0]->panel->transform;
        const float half = panel.object.FindChild("Plate")->Get<Box>()->Extent().x * panel.WorldScale().x / 2;
        EXPECT_TRUE(panel.object.IsActive());
        // The right end of the panel is found in the world and turned into a pixel, which has to
        // be left of the edge. Checking the middle alone would pass even if half of the words were
        // cut off.
        EXPECT_LT(view()->PixelOf(panel.Position() + view()->transform.Right() * half).x, width);
        const Camera::Ray edge = view()->RayThrough({width - 5, Panels::Current().window.y / 2});
        // The height of the label above the extractor is taken off, so that the label and not the
        // foot of the machine lies on the ray. This label has to keep inside the window just as
        // the sign does.
        const Vector3 height = extractor->FindChild("Label")->transform.LocalPosition();
        extractor->transform.SetPosition(edge.origin + edge.direction * 14 - height);
    });
    story.peers.Run(2);
    ann.game.Do([&] {
        const Transform& label = extractor->FindChild("Label")->FindChild("Panel")->transform;
        const float half = label.object.Children().front()->Get<Box>()->Extent().x * label.WorldScale().x / 2;
        EXPECT_GT(half, 0.1f);
        EXPECT_LT(view()->PixelOf(label.Position() + view()->transform.Right() * half).x, width);
    });
}

TEST(TargetSigns, OverACrateHangBelowTheWordsOnTop) {
    Story story;
    Story::Player& ann = story.Alone();
    Ref<SceneObject> sign;
    ann.game.Do([&] {
        Hud().ShowWaveCleared();
        sign = Create(*Template("Dropship_Rewards"), {.position = Vector3{0, 0, 40}})->FindChild("Sign");
    });
    story.peers.Run(0.5f);
    ann.game.Do([&] {
        const Vector2 window = Panels::Current().window;
        const Camera& view = *Viewer()->Get<Camera>();
        Vector3 place;
        // Goes down the middle of the window in steps of 10 pixels until a point 7 away is covered
        // by the words. Each round tests the point of the round before, so the loop leaves a
        // covered one in place. It also ends at the bottom with none found, hence the check after
        // it.
        for (float y = window.y; y > 0 && !HudWords::Cover(place, {}); y -= 10) {
            const Camera::Ray ray = view.RayThrough({window.x / 2, y});
            place = ray.origin + ray.direction * 7;
        }
        ASSERT_TRUE(HudWords::Cover(place, {}));
        sign->transform.SetPosition(place);
    });
    story.peers.Run(0.5f);
    ann.game.Do([&] {
        const SceneObject& panel = *sign->FindChild("Panel");
        const Vector2 half =
            panel.FindChild("Plate")->Get<Box>()->Extent() * (panel.transform.WorldScale().x / 2);
        EXPECT_TRUE(sign->Get<FloatingSign>()->IsShown());
        EXPECT_GT(half.x, 0.1f);
        // The sign itself is still where the words are, and only its panel has moved out from
        // under them. Both are tested with the same half size, so the difference comes from the
        // place alone.
        EXPECT_TRUE(HudWords::Cover(sign->transform.Position(), half));
        EXPECT_FALSE(HudWords::Cover(panel.transform.Position(), half));
    });
}

TEST(ExtractorLabels, ShowOnlyThatWhichIsLookedAtFromNear) {
    Story story;
    Story::Player& ann = story.Alone();
    std::vector<Ref<FloatingSign>> labels;
    ann.game.Do([&] {
        const Vector3 feet = ZelvorPlayerController::instance->transform.Position();
        // Their distances are about 12, 17, 17 and 30. The first two are close together in
        // direction, so that the choice between them depends on the look and not on which is
        // nearer.
        for (const Vector3 way :
             {Vector3{-1, 0, 12}, Vector3{1, 0, 17}, Vector3{12, 0, 12}, Vector3{0, 0, 30}})
            labels.push_back(Create(*Template("MineralExtractor"), {.position = feet + way})
                                 ->FindChild("Label")
                                 ->Get<FloatingSign>());
    });
    const auto shownFrom = [&](const std::string& look) {
        EXPECT_TRUE(ann.Plays("look " + look + " \n wait 0.5"));
        std::string shown;
        ann.game.Do([&] {
            // Writes one digit for each label in the order in which they were made, so "0100"
            // means that only the second is shown. A label still shrinking below half its size
            // counts as hidden.
            for (const Ref<FloatingSign>& label : labels)
                shown += label->IsShown() && label->transform.WorldScale().x > 0.5f ? '1' : '0';
        });
        return shown;
    };
    const Vector3 eyes =
        ann.Ask([] { return ZelvorPlayerController::instance->centerEyeAnchor->transform.Position(); });
    const auto toward = [&](float x, float z) {
        return std::to_string(eyes.x + x) + "," + std::to_string(eyes.y + 1) + "," +
               std::to_string(eyes.z + z);
    };
    EXPECT_EQ(shownFrom(toward(-1, 12)), "1000");
    EXPECT_EQ(shownFrom(toward(1.5f, 17)), "0100");
    EXPECT_EQ(shownFrom(toward(12, 12)), "0010");
    // With the fourth out of reach, the choice falls on the one nearest to the line of sight: the
    // second is about 3 degrees off it and the first about 5, although the first is closer.
    EXPECT_EQ(shownFrom(toward(0, 30)), "0100") << "The one that is looked at is too far away.";
    ann.game.Do([&] {
        // The rock goes halfway to the third label and hides it without touching it. The player
        // looks the same way as before, so only the blocked view can change the answer.
        const Vector3 between = (eyes + labels[2]->transform.Position()) / 2;
        CreateEmpty("Rock", {.position = between})->Add<BoxCollider>()->SetSize({2, 2, 2});
    });
    EXPECT_EQ(shownFrom(toward(12, 12)), "0100") << "The one behind the rock holds no other back.";
}

TEST(NameTags, OfFriendsInARowStandAboveEachOther) {
    Story story;
    Story::Player& ann = story.Alone();
    std::vector<Ref<SceneObject>> tags;
    ann.game.Do([&] {
        const Transform& eyes = Viewer()->transform;
        // The second is behind the first and only 2 degrees aside, so their names would cover each
        // other. The third is just as far away but 40 degrees aside. All bear the same name, so
        // their width makes no difference.
        for (const Vector3 place : {Vector3{0, 0, 4}, Vector3{0.2f, 0, 6}, Vector3{5, 0, 6}}) {
            const Ref<SceneObject> plate =
                Create(*Template("Name plate"), {.position = eyes.PointToWorld(place)});
            plate->Get<WorldPlayerUI>()->SetPlayerName("Commander Ann");
            tags.push_back(plate->FindChild("Tag"));
        }
    });
    ann.game.Do([] { Panels::Current().Update(); });
    ASSERT_TRUE(ann.Plays("wait 0.2"));
    const auto rise = [&](std::size_t tag) {
        // The height of the tag above its usual place on the plate, so 0 means that it has not
        // given way. The nearest must not move at all, and the one behind it has to rise.
        return ann.Ask([&] { return tags[tag]->transform.LocalPosition().y; });
    };
    EXPECT_EQ(rise(0), 0);
    EXPECT_GT(rise(1), 0.05f);
    EXPECT_EQ(rise(2), 0) << "There is room beside them.";
}

}  // namespace
