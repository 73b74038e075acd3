/*
 * Runs a speaking figure that turns between the player and points on a table. The first frame
 * starts a welcome unless a briefing has already begun. `Explain` starts a briefing by setting
 * `explainingMission` and putting `briefingTime` back to 0, and `EndBriefing` cuts it short. Each
 * frame drops that flag once the voice is silent, after which `Turn` leads the eyes back to the
 * player.
 */
#include "game/menu/campaign/AssistantController.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/scenery/Model.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/sound/Speech.h"
#include "game/foundation/utilities/Dice.h"
#include "game/menu/campaign/LevelProgress.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/arrival/IntroManager.h"

namespace {

constexpr float TurnRate = 4;
/// It looks at the chest: a stare into the eyes from so near is unpleasant.
constexpr float BelowTheEyes = 0.4f;

/// Of those after the campaign. Asking notes it.
bool IsFirstHomecoming() {
    constexpr std::string_view Key = "WelcomedHome";
    // Nothing is written before the campaign is won, so earlier visits don't use up the
    // homecoming.
    if (!HasWonCampaign() || Saved::Has(Key))
        return false;
    Saved::Write(Key, true);
    return true;
}

}  // namespace

void AssistantController::Describe(ClassOf<AssistantController>& it) {
    it.Field("tablePoints", &AssistantController::tablePoints);
    it.Field("eyesColor", &AssistantController::eyesColor);
    it.Field("welcomeClips", &AssistantController::welcomeClips);
    it.Field("homecomingClips", &AssistantController::homecomingClips);
    it.Field("meshRenderer", &AssistantController::meshRenderer);
    it.Field("timeLookPlayer", &AssistantController::timeLookPlayer);
    it.Field("timeLookTable", &AssistantController::timeLookTable);
}

void AssistantController::OnFirstFrame() {
    if (explainingMission || IntroManager::IsGuiding())
        return;
    // Asked only after the return above, so a homecoming that a briefing displaces is kept for
    // another time.
    const std::vector<Sound>& clips = IsFirstHomecoming() ? homecomingClips : welcomeClips;
    if (!clips.empty())
        speech->Say(*object.Get<SoundSource>(), dice->Pick(clips), Speech::Urgency::Story);
}

void AssistantController::Explain(const Sound& briefing) {
    // One guide is enough.
    if (IntroManager::IsGuiding())
        return;
    SoundSource& voice = *object.Get<SoundSource>();
    speech->Hush(voice);
    speech->Say(voice, briefing, Speech::Urgency::Story);
    explainingMission = true;
    briefingTime = 0;
}

void AssistantController::EndBriefing() {
    if (std::exchange(explainingMission, false))
        speech->Hush(*object.Get<SoundSource>());
}

void AssistantController::OnFrame() {
    // This can only clear the flag: a welcome that is being spoken never counts as a briefing.
    explainingMission &= speech->IsSpeaking(object.Get<SoundSource>());
    Turn(Game::Current()->clock.RealFrameTime());
    glow.Show(*meshRenderer, *object.Get<SoundSource>(), eyesColor);
}

void AssistantController::Turn(float seconds) {
    briefingTime += seconds;
    // With 7 and 4 seconds a cycle lasts 11: at 8 s it looks at the table, and at 12 s the
    // remainder is 1 and it looks at the player again.
    const bool looksAtTable =
        explainingMission && std::fmod(briefingTime, timeLookPlayer + timeLookTable) > timeLookPlayer;
    // A point is picked only when the phase changes, or the eyes would jump between points in
    // every frame.
    if (looksAtTable != bool(attentionPoint))
        attentionPoint = looksAtTable ? dice->Pick(tablePoints) : nullptr;
    const Vector3 target = attentionPoint
                               ? attentionPoint->transform.Position()
                               : ZelvorPlayerController::instance->centerEyeAnchor->transform.Position() -
                                     Vector3::Up * BelowTheEyes;
    // At 60 frames a second it turns by about 0.07 of the angle that is left. The cap keeps a
    // frame longer than 0.25 s from turning too far.
    transform.SetRotation(Slerp(transform.Rotation(), Quaternion::Look(target - transform.Position()),
                                std::min(1.0f, seconds * TurnRate)));
}
