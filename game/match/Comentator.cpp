/*
 * Turns what happens in a match into spoken clips. On its first frame it subscribes to the hub and
 * the wave manager; from then on their events, and a look at the countdown in each frame, decide
 * what is said. Remarks go through `Say` to the sound source of this object, while alerts about
 * time and bases go through `SoundManager`. Every clip is passed on with an urgency that fits its
 * kind.
 */
#include "game/match/Comentator.h"

#include <array>

#include "engine/Game.h"
#include "engine/content/Scenes.h"
#include "engine/sound/SoundSource.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/utilities/Dice.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/BasesMode.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/results/PlayedLevel.h"

namespace {

// In falling order. The place of a mark is also the index of its clip in `alertClips`, so a mark
// added or removed here shifts the clips of those after it.
constexpr std::array<float, 11> SecondsOfAlerts{240, 180, 120, 60, 30, 10, 5, 4, 3, 2, 1};

/// Their own countdown runs then, and decides the match.
bool AreAllBasesHeld() {
    const Ref<BasesMode> bases = MatchMode::Played<BasesMode>();
    return bases && bases->allBasesOn();
}

const Sound* ClipAt(const std::vector<Sound>& clips, int index) {
    // Null also stands for a missing `SoundManager`, so whoever gets a clip from here may use the
    // manager without a check of their own.
    return SoundManager::instance && index >= 0 && index < std::ssize(clips) ? &clips[index] : nullptr;
}

}  // namespace

void Comentator::Introduction::Describe(ClassOf<Introduction>& it) {
    it.Field("scene", &Introduction::scene);
    it.Field("clip", &Introduction::clip);
}

void Comentator::ClipIndex::Describe(ClassOf<ClipIndex>& it) {
    it.Field("stageIndex", &ClipIndex::stageIndex);
    it.Field("waveIndex", &ClipIndex::waveIndex);
    it.Field("clip", &ClipIndex::clip);
}

void Comentator::Describe(ClassOf<Comentator>& it) {
    // `OnFrame` reads the countdown of the wave manager, which has had its turn by then.
    it.RunsAfter<WaveManager>();
    it.Field("initialExplanation", &Comentator::initialExplanation);
    it.Field("introductions", &Comentator::introductions);
    it.Field("messageOnVictory", &Comentator::messageOnVictory);
    it.Field("messageOnDefeat", &Comentator::messageOnDefeat);
    it.Field("messagesOnWaveClear", &Comentator::messagesOnWaveClear);
    it.Field("bossSpawned", &Comentator::bossSpawned);
    it.Field("bossKilled", &Comentator::bossKilled);
    it.Field("dropShipRewardComing", &Comentator::dropShipRewardComing);
    it.Field("goodKill", &Comentator::goodKill);
    it.Field("probCongratulateRegularKill", &Comentator::probCongratulateRegularKill);
    it.Field("alertClips", &Comentator::alertClips);
    it.Field("yourTeamCaptureClips", &Comentator::yourTeamCaptureClips);
    it.Field("rivalTeamCaptureClips", &Comentator::rivalTeamCaptureClips);
    it.Field("allBasesOnClips", &Comentator::allBasesOnClips);
}

void Comentator::OnFirstFrame() {
    // `Say` dereferences this unchecked, so the object needs a `SoundSource`.
    audioSource = object.Get<SoundSource>();
    GameControllerBase& hub = *GameControllerBase::instance;
    hub.GameEnded.Add(*this, &Comentator::NotifyGameEnded);
    // The hub and its wave manager have to exist by the first frame, as neither is checked here.
    WaveManager& director = *hub.waveManager;
    director.WaveClearedEvent.Add(*this, &Comentator::NotifyWaveCleared);
    director.BossSpawnedEvent.Add(*this, &Comentator::NotifyBossSpawned);
    director.BossKilledEvent.Add(*this, &Comentator::NotifyBossKilled);
    director.DropshipRewardEvent.Add(*this, &Comentator::NotifyRewardComing);
    director.KilledByMe.Add(*this, &Comentator::CongratulateRegularKill);
    if (IsSinglePlayerMode() && !AppSettings::instance->disableCommentator)
        Introduce();
}

void Comentator::Introduce() {
    const Introduction* own =
        FindIn(introductions, &Introduction::scene, Game::Current()->scenes.Active().Name());
    // A scene without an entry of its own gets the general explanation.
    Start(SayAfterBreath(own ? own->clip : initialExplanation, Speech::Urgency::Story));
}

void Comentator::OnFrame() {
    const AppSettings& settings = *AppSettings::instance;
    if (!GameControllerBase::IsRunning() || !settings.IsPlayingInVersusMode() ||
        settings.durationType != DurationType::FixedTime)
        return;
    const float left = GameControllerBase::instance->waveManager->gameCountDown;
    if (AreAllBasesHeld())
        secondsLeft = left;
    else
        TellTimeLeft(left);
}

void Comentator::TellTimeLeft(float seconds) {
    // An alert is due when the time passes its mark between two looks. From 10.02 to 9.99 it
    // passes 10, which plays index 5; the next look starts from 9.99 and doesn't repeat it. A long
    // frame from 6 to 3.5 plays those for 5 and 4, and a time that goes up plays none.
    const float before = std::exchange(secondsLeft, seconds);
    for (int alert = 0; alert < std::ssize(SecondsOfAlerts); ++alert)
        if (before > SecondsOfAlerts[alert] && secondsLeft <= SecondsOfAlerts[alert])
            PlayAlert(alert);
}

void Comentator::Say(const Sound& clip, Speech::Urgency urgency) const {
    speech->Say(*audioSource, clip, urgency);
}

// Takes the clip by value, since the routine goes on after its caller has returned.
Routine Comentator::SayAfterBreath(Sound clip, Speech::Urgency urgency) {
    // The sound of what has happened ends first.
    co_await RealSeconds(1.6f);
    Say(clip, urgency);
}

void Comentator::NotifyWaveCleared() {
    if (!GameControllerBase::IsRunning() || !IsSinglePlayerMode() || AreAllBasesHeld())
        return;
    const int wave = GameControllerBase::instance->waveManager->currentWaveIndex;
    const Ref<GameControllerProtect> protect = object.Get<GameControllerProtect>();
    const bool hasStages = protect && protect->IsEnabled();
    // Without an enabled `GameControllerProtect` the wave alone decides, and `stageIndex` is
    // ignored. With it, a message for wave 3 of stage 1 is said only if both match. The check for
    // stages comes first, because `protect` may be null.
    for (const ClipIndex& message : messagesOnWaveClear)
        if (message.waveIndex == wave && (!hasStages || message.stageIndex == protect->currentLevel))
            Start(SayAfterBreath(message.clip, Speech::Urgency::Story));
}

void Comentator::NotifyGameEnded() {
    const bool hasWon = GameControllerBase::instance->LastGameWon;
    // A victory is told in single player whatever the mode; a defeat only where the board doesn't
    // tell it already.
    if (IsSinglePlayerMode() && (hasWon || !ModeNow().isDefeatToldByBoard))
        Start(SayAfterBreath(hasWon ? messageOnVictory : messageOnDefeat, Speech::Urgency::Outcome));
}

void Comentator::NotifyRewardComing() {
    // Advice is dropped, not put off, while this source is still speaking.
    if (!speech->IsSpeaking(audioSource))
        Say(dropShipRewardComing, Speech::Urgency::Advice);
}

void Comentator::NotifyBossSpawned() {
    Say(bossSpawned, Speech::Urgency::Warning);
}

void Comentator::NotifyBossKilled() {
    Say(bossKilled, Speech::Urgency::Story);
}

void Comentator::CongratulateRegularKill() {
    // Who hears it at every turn no longer does.
    constexpr double SecondsBetween = 40;
    const Clock& clock = Game::Current()->clock;
    // The dice come last, so they are thrown only when praise is possible at all, and an empty
    // list never reaches `Pick`. With a probability of 0.1, a throw of 0.25 stays silent. Such a
    // throw doesn't start the pause, so the next kill has its chance again.
    if (goodKill.empty() || !clock.HasReached(nextPraise) || !speech->IsSilent() ||
        dice->Float() > probCongratulateRegularKill)
        return;
    nextPraise = clock.Now() + SecondsBetween;
    Say(dice->Pick(goodKill), Speech::Urgency::Aside);
}

void Comentator::PlayAlert(int alertIndex) const {
    if (const Sound* clip = ClipAt(alertClips, alertIndex))
        SoundManager::instance->Announce(*clip, Speech::Urgency::Countdown);
}

void Comentator::PlayBaseAlert(int team, int gate) const {
    const bool isMyTeam = team == GameControllerBase::MyTeam();
    // Both lists are indexed by gate; the team only chooses between them. A gate without a clip
    // stays silent.
    const Sound* clip = ClipAt(isMyTeam ? yourTeamCaptureClips : rivalTeamCaptureClips, gate);
    if (clip)
        SoundManager::instance->Announce(*clip, Speech::Urgency::Warning);
}

void Comentator::PlayAllBasesOn(int team) const {
    // The first clip is for the local player's team, the second for any other.
    if (const Sound* clip = ClipAt(allBasesOnClips, team == GameControllerBase::MyTeam() ? 0 : 1))
        SoundManager::instance->Announce(*clip, Speech::Urgency::Warning);
}
