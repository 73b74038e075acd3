/*
 * Tests voice chat between several games in one room, each with its own settings and a microphone
 * that gives a steady tone. Join adds a player with an avatar, and SeesSpeaking asks in one game
 * whether the name plate of a given player lights up. The tests number the players from 1 in the
 * order of joining, so VoiceOf(2) is the second player's avatar as the asking game has it. What
 * touches a game's globals runs inside that game's Do.
 */
#include <gmock/gmock.h>

#include "engine/content/Templates.h"
#include "engine/input/Input.h"
#include "engine/input/ScriptedInput.h"
#include "engine/network/Network.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/physics/BoxCollider.h"
#include "engine/sound/SoundSource.h"
#include "engine/voice/VoiceChat.h"
#include "game/Classes.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/effects/cameras/CameraFlyByController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/multiplayer/voice/PlayerVoiceManager.h"
#include "game/multiplayer/voice/PushToTalk.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"

namespace {

// If no character has this owner, the index equals the size of the list and at() throws, instead
// of reading past its end.
PlayerVoiceManager& VoiceOf(int player) {
    const std::vector<Ref<ZelvorCharacter>> all = FindAll<ZelvorCharacter>();
    const auto found =
        std::ranges::find(all, player, [](const auto& character) { return character->ownerId; });
    return *all.at(static_cast<std::size_t>(found - all.begin()))->voiceManager;
}

/// Players with avatars, who all hum.
class VoiceControl : public testing::Test {
protected:
    // The level is how loud the player hums: the default of 0.25 counts as speech, while 0.02 is
    // too soft.
    TestGame& Join(
        const std::function<void(AppSettings&)>& choose = [](AppSettings&) {}, float level = 0.25f) {
        TestGame& game = peers.Add();
        game.Do([&] {
            Create(*Template("Managers"));
            const Ref<SceneObject> floor = CreateEmpty("Floor", {.position = Vector3{0, -0.5f, 0}});
            floor->transform.SetLocalScale({20, 1, 20});
            floor->Add<BoxCollider>();
            Create(*Template("Player rig"));
            // Set before `choose`, so that a test can still change it. Both must come before the
            // avatar is created, because its first frame reads the settings.
            AppSettings::instance->GameMode = AppSettings::GameNetWorkModeTypes::MultiPlayer;
            choose(*AppSettings::instance);
            voiceChat->openMicrophone = [level] { return ToneMicrophone(440, level); };
        });
        peers.EnterRoom(game, "Player");
        game.Do([] { network->Create("PlayerAvatar", {}, {}); });
        peers.Run(0.1f);
        return game;
    }
    bool SeesSpeaking(TestGame& game, int player) {
        // The image changes only with a measurement, by default every 0.2 seconds, so several must
        // pass before it shows the present state. The limit of 0 then takes a single look without
        // waiting longer.
        peers.Run(0.8f);
        return peers.RunUntil(
            game, [&] { return VoiceOf(player).speakerImage->IsActive(); }, 0);
    }

    TestPeers peers{AllClasses(), CONTENT_FOLDER};
};

TEST_F(VoiceControl, TheNamePlateShowsWhoSpeaksUp) {
    TestGame& ann = Join();
    TestGame& bob = Join([](AppSettings& settings) { settings.audioMuted = true; });
    Join([](AppSettings&) {}, 0.02f);
    EXPECT_TRUE(SeesSpeaking(bob, 1));
    EXPECT_FALSE(SeesSpeaking(ann, 2));
    EXPECT_FALSE(SeesSpeaking(ann, 3));
    // Player 3 does reach Ann, only below the 0.02 that counts as speech. Without this, the test
    // would also pass if no sound came at all.
    ann.Do([] { EXPECT_GT(VoiceOf(3).clipLoudness, 0.005f); });

    // Each changes their own avatar, hence their own microphone, and the effect is looked for in
    // the other's game.
    ann.Do([] { VoiceOf(1).Mute(); });
    bob.Do([] { VoiceOf(2).UnMute(); });
    EXPECT_FALSE(SeesSpeaking(bob, 1));
    EXPECT_TRUE(SeesSpeaking(ann, 2));
    // Bob still speaks here; it is Ann's fly-by camera that hides the image in her game.
    ann.Do([] { AppSettings::instance->flyCamEnabled = true; });
    EXPECT_FALSE(SeesSpeaking(ann, 2));
}

TEST_F(VoiceControl, TeamTalkStaysInTheTeamWhoeverComes) {
    const auto teamChat = [](AppSettings& settings) { settings.teamChat = true; };
    TestGame& ann = Join(teamChat);
    TestGame& bob = Join(teamChat);
    // SetTeamAudioGroup only stores the number, which reaches the voice chat with Ann's next
    // frame; TeamChanged passes Bob's on at once.
    ann.Do([] { VoiceOf(1).SetTeamAudioGroup(1); });
    bob.Do([] { VoiceOf(2).TeamChanged(1); });
    TestGame& cat = Join(teamChat);
    // Ann's game also learns that player 3 is in group 2. That avatar isn't hers, so her own voice
    // chat has to stay in group 1.
    for (TestGame* game : {&cat, &ann})
        game->Do([] { VoiceOf(3).TeamChanged(2); });
    ann.Do([] { EXPECT_EQ(voiceChat->group, 1); });
    EXPECT_TRUE(SeesSpeaking(bob, 1));
    EXPECT_FALSE(SeesSpeaking(cat, 1));
    EXPECT_FALSE(SeesSpeaking(ann, 3));

    ann.Do([] { VoiceOf(1).GlobalVoiceChatActive(); });
    EXPECT_TRUE(SeesSpeaking(cat, 1));
}

TEST_F(VoiceControl, OnesTeamIsAlwaysHeardButNotWhoWasMuted) {
    TestGame& ann = Join([](AppSettings& settings) { settings.teamChat = true; });
    TestGame& bob = Join();
    TestGame& cat = Join();
    // Bob talks to everybody, yet his home group is 1, so he hears Ann's team talk. Cat has home
    // group 2 and doesn't.
    for (TestGame* game : {&ann, &bob})
        game->Do([&] { VoiceOf(game == &ann ? 1 : 2).TeamChanged(1); });
    cat.Do([] { VoiceOf(3).TeamChanged(2); });
    EXPECT_TRUE(SeesSpeaking(bob, 1));
    EXPECT_FALSE(SeesSpeaking(cat, 1));

    bob.Do([] { VoiceOf(1).SetHeard(false); });
    // Ann gets a new avatar with a new audio source. Bob's game can know only from the mute list
    // that its volume must be 0.
    ann.Do([] {
        network->Destroy(*VoiceOf(1).object.Root());
        network->Create("PlayerAvatar", {}, {});
    });
    peers.Run(0.3f);
    bob.Do([] { EXPECT_EQ(VoiceOf(1).audioSource->volume, 0); });
}

TEST_F(VoiceControl, AnAvatarThatAnotherPlayerHandsOverNeitherTalksNorChoosesTheGroup) {
    TestGame& ann = Join([](AppSettings& settings) { settings.teamChat = true; });
    TestGame& bob = Join();
    ann.Do([] { VoiceOf(1).TeamChanged(1); });
    // The new avatar still has team group 0. If it passed for Ann's own, it could put her voice
    // chat back to that group.
    bob.Do([] { network->Create("PlayerAvatar", {}, {})->Get<NetworkView>()->SetOwner(1); });
    peers.Run(0.2f);
    ann.Do([] {
        EXPECT_EQ(voiceChat->group, 1);
        // Talking to everybody comes first, so that the silence Bob finds at the end is due to the
        // mute and not to the group.
        VoiceOf(1).GlobalVoiceChatActive();
        VoiceOf(1).Mute();
    });
    EXPECT_FALSE(SeesSpeaking(bob, 1));
}

TEST_F(VoiceControl, ADroppedVoiceComesBackASecondAfterTheCheckButOnlyInMultiplayer) {
    TestGame& ann = Join();
    const auto check = [&](bool isSinglePlayer) {
        ann.Do([&] {
            AppSettings::instance->isSinglePlayer = isSinglePlayer;
            voiceChat->Disconnect();
            VoiceOf(1).CheckAndFixVoiceStatus();
        });
    };
    const auto isConnected = [] { return voiceChat->IsConnected(); };
    // Two seconds are more than the delay of one, so a reconnection wrongly started in single
    // player would show.
    check(true);
    EXPECT_FALSE(peers.RunUntil(ann, isConnected, 2));
    check(false);
    // The delay is one second: after 0.9 the voice must still be off, and by 1.1 it must be back.
    EXPECT_FALSE(peers.RunUntil(ann, isConnected, 0.9f));
    EXPECT_TRUE(peers.RunUntil(ann, isConnected, 0.2f));
}

TEST_F(VoiceControl, PushToTalkNeedsTheEmptySecondaryHandAtTheHead) {
    TestGame& ann = Join([](AppSettings& settings) { settings.pushToTalk = true; });
    TestGame& bob = Join();
    const auto player = std::make_shared<ScriptedInput>();
    ann.Do([&] {
        input->sources = {player};
        AppSettings::instance->FPSMode = false;
        FindFirst<FPSController>()->object.SetActive(false);
    });
    const auto pull = [&](Key trigger, float fromHead) {
        // Both hands go to the same place, so only the trigger decides which of them acts.
        const Vector3 head{0, 1.7f, 0}, hand{0, 1.7f, fromHead};
        player->Do(
            {.place = {{BodyPart::Head, head}, {BodyPart::LeftHand, hand}, {BodyPart::RightHand, hand}}});
        player->Do({.at = 0.1f, .seconds = 1, .hold = {trigger}});
    };
    // The trigger is held from 0.1 to 1.1 seconds. The first look comes after about 0.8, while it
    // is held, and the second after about 1.6, when it has been let go.
    const auto talks = [&](Key trigger, float fromHead) {
        pull(trigger, fromHead);
        const bool speaks = SeesSpeaking(bob, 1);
        EXPECT_FALSE(SeesSpeaking(bob, 1)) << "after letting go";
        return speaks;
    };
    EXPECT_FALSE(talks(Key::LeftTrigger, 0.31f));
    EXPECT_FALSE(talks(Key::RightTrigger, 0.29f));
    EXPECT_TRUE(talks(Key::LeftTrigger, 0.29f));

    // With the left as main hand, the right one becomes the secondary hand, and its trigger must
    // now open the microphone.
    ann.Do([] { AppSettings::instance->mainHand = AppSettings::MainHand::Left; });
    pull(Key::RightTrigger, 0.1f);
    peers.Run(0.2f);
    // The newcomer's avatar also has its first frame in Ann's game, and must not touch the
    // microphone that she is holding open.
    EXPECT_TRUE(SeesSpeaking(Join(), 1)) << "a newcomer closes nobody's microphone";
    peers.Run(1);

    ann.Do([] {
        const Ref<VRInteractableItem> cup = CreateEmpty("Cup")->Add<VRInteractableItem>();
        cup->item = cup->object;
        // At 0.1 from the head this hand would open the microphone if it were empty; the cup alone
        // prevents it.
        ZelvorPlayerController::instance->SecondaryHand()->heldItem = cup;
    });
    EXPECT_FALSE(talks(Key::RightTrigger, 0.1f));
}

TEST_F(VoiceControl, OtherActionsReachTheMapAndTheFlyByCamera) {
    Join([](AppSettings& settings) { settings.minmapShowsTacticalView = true; }).Do([&] {
        const Ref<PushToTalk> hand = FindFirst<PushToTalk>();
        hand->flycam->followCharacter = false;
        // Only a headset's map button may look from above.
        AppSettings::instance->FPSMode = false;
        // The same three actions run twice. While flying is forbidden they leave the player
        // looking from above and the camera at rest; once it is allowed, the camera flies with
        // some speed and the view from above is off.
        for (const bool isAllowed : {false, true}) {
            AppSettings::instance->flyCamEnabled = isAllowed;
            for (const char* action : {"PUSHTALK", "PUSHTALKReleased", "ACTION"})
                hand->InputReceived(action);
            EXPECT_EQ((*FPSController::active)->IsFromAbove(), !isAllowed);
            EXPECT_EQ(hand->flycam->FlyByActive, isAllowed);
            EXPECT_EQ(hand->flycam->speed > 0, isAllowed);
        }
    });
}

}  // namespace
