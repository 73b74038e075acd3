/*
 * Ties a character's voice to the settings, the team and the name plate. At the first frame the
 * local character sets its microphone from the settings, while another's takes its volume from the
 * mute list. After that, each frame passes the local player's group on to the voice chat and
 * measures how loud the voice being played is, to switch the speaker image. The setters write to
 * the settings, from which PrepareVoice then reads.
 */
#include "game/multiplayer/voice/PlayerVoiceManager.h"

#include <algorithm>
#include <cmath>

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/voice/VoiceChat.h"
#include "engine/voice/VoiceRecorder.h"
#include "engine/voice/VoiceSpeaker.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/multiplayer/voice/MutedPlayers.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/VisualStatus.h"

void PlayerVoiceManager::Describe(ClassOf<PlayerVoiceManager>& it) {
    it.Field("teamGroup", &PlayerVoiceManager::teamGroup);
    it.Field("speakerImage", &PlayerVoiceManager::speakerImage);
    it.Field("audioSource", &PlayerVoiceManager::audioSource);
    it.Field("visualStatus", &PlayerVoiceManager::visualStatus);
    it.Field("updateStep", &PlayerVoiceManager::updateStep);
    it.Field("sampleDataLength", &PlayerVoiceManager::sampleDataLength);
}

// Team -1 gives group 0, team 0 gives 1, and 254 or more gives 255. The clamp comes before the
// addition, so the largest int can't overflow.
int PlayerVoiceManager::GroupOf(int team) {
    // The team is a property, in which a player can write any number.
    return std::clamp(team, -1, 254) + 1;
}

void PlayerVoiceManager::TeamChanged(int team) {
    teamGroup = team;
    PrepareVoice();
}

void PlayerVoiceManager::CheckAndFixVoiceStatus() {
    const std::string& scene = Game::Current()->scenes.Active().Name();
    const AppSettings& settings = *AppSettings::instance;
    if (scene == "MainMenu" || scene == "SceneLoader" || settings.isSinglePlayer ||
        settings.GameMode != AppSettings::GameNetWorkModeTypes::MultiPlayer || voiceChat->IsConnected())
        return;
    Delay(1, &PlayerVoiceManager::ConnectVoice);
}

void PlayerVoiceManager::ConnectVoice() {
    voiceChat->Connect();
    LogInfo("PlayerVoiceManager - Reconnecting voice");
}

void PlayerVoiceManager::OnFirstFrame() {
    if (IsLocal()) {
        const AppSettings& settings = *AppSettings::instance;
        // Must be read before SetMuted, which overwrites audioMuted: with push-to-talk on, that is
        // true afterwards even if the player hadn't muted the microphone.
        const bool waitsForGesture = !settings.audioMuted && settings.pushToTalk;
        SetMuted(settings.audioMuted || settings.pushToTalk);
        if (waitsForGesture && ZelvorPlayerController::instance)
            ZelvorPlayerController::instance->MutePushTalkMic(true);
    } else if (const RoomPlayer* speaker = Speaker()) {
        audioSource->volume = MutedPlayers::Contains(*speaker) ? 0 : 1;
    }
    CheckAndFixVoiceStatus();
}

void PlayerVoiceManager::OnFrame() {
    // The match gives out teams long after the character has come, and tells nobody.
    PrepareVoice();
    ShowSpeaking();
}

const RoomPlayer* PlayerVoiceManager::Speaker() const {
    return network->Room().FindPlayer(object.GetAbove<ZelvorCharacter>(Inactive::Include)->ownerId);
}

bool PlayerVoiceManager::IsLocal() const {
    return object.GetAbove<ZelvorCharacter>(Inactive::Include)->ownerId == network->Room().Me().number;
}

// The volume works at once. The mute list carries the choice over to the next avatar of the same
// person, which looks there at its first frame.
void PlayerVoiceManager::SetHeard(bool isHeard) {
    audioSource->volume = isHeard ? 1 : 0;
    if (const RoomPlayer* speaker = Speaker())
        MutedPlayers::Mute(*speaker, !isHeard);
}

void PlayerVoiceManager::SetMuted(bool muted) {
    AppSettings::instance->audioMuted = muted;
    object.Get<VoiceRecorder>()->transmits = !muted;
}

void PlayerVoiceManager::SetTeamChat(bool on) {
    AppSettings::instance->teamChat = on;
    PrepareVoice();
}

void PlayerVoiceManager::PrepareVoice() const {
    // The characters share one voiceChat, so those of other players must leave it alone, or the
    // last one to run would choose the group.
    if (!IsLocal())
        return;
    // With team chat on and team group 2, the player talks to group 2; with it off, to group 0.
    // The home group is the team's in both cases, so whoever talks to everybody still hears the
    // team.
    voiceChat->group = AppSettings::instance->teamChat ? teamGroup : 0;
    voiceChat->homeGroup = teamGroup;
    object.Get<VoiceRecorder>()->isReady = AppSettings::instance->pushToTalk;
}

void PlayerVoiceManager::ShowSpeaking() {
    if (!visualStatus->ShowingUI)
        return;
    const Ref<VoiceSpeaker> speaker = object.Get<VoiceSpeaker>();
    if (!speaker->IsPlaying() || AppSettings::instance->flyCamEnabled) {
        speakerImage->SetActive(false);
        return;
    }
    // Time adds up only while the voice plays and may be shown. Between two measurements the image
    // stays as it was.
    currentUpdateTime += FrameTime();
    if (currentUpdateTime < updateStep)
        return;
    currentUpdateTime = 0;
    clipSampleData = speaker->Samples(sampleDataLength);
    clipLoudness = 0;
    // The mean of the absolute values: a sine wave with a peak of 0.25 gives about 0.16, which
    // counts as speech, and one of 0.02 about 0.013, which doesn't. Without samples the loop is
    // skipped, so nothing is divided by zero.
    for (const float sample : clipSampleData)
        clipLoudness += std::abs(sample) / static_cast<float>(clipSampleData.size());
    speakerImage->SetActive(IsSpeech(clipLoudness));
}
