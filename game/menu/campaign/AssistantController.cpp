#include "game/menu/campaign/AssistantController.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/Game.h"
#include "engine/scenery/Model.h"
#include "game/foundation/utilities/Dice.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

constexpr float TurnRate = 4;
/// It looks at the chest: a stare into the eyes from so near is unpleasant.
constexpr float BelowTheEyes = 0.4f;
/// The mean height of a voice's wave at which the glow is full.
constexpr float FullVoice = 0.12f;

}  // namespace

void AssistantController::Describe(ClassOf<AssistantController>& it) {
    it.Field("tablePoints", &AssistantController::tablePoints);
    it.Field("eyesColor", &AssistantController::eyesColor);
    it.Field("welcomeClips", &AssistantController::welcomeClips);
    it.Field("meshRenderer", &AssistantController::meshRenderer);
    it.Field("timeLookPlayer", &AssistantController::timeLookPlayer);
    it.Field("timeLookTable", &AssistantController::timeLookTable);
}

void AssistantController::OnFirstFrame() {
    if (!welcomeClips.empty() && !explainingMission)
        object.Get<SoundSource>()->Play(dice->Pick(welcomeClips));
}

void AssistantController::Explain(const Sound& briefing) {
    object.Get<SoundSource>()->Play(briefing);
    explainingMission = true;
    briefingTime = 0;
    attentionPointIndex = dice->Int(0, static_cast<int>(tablePoints.size()));
}

void AssistantController::EndBriefing() {
    if (std::exchange(explainingMission, false))
        object.Get<SoundSource>()->Stop();
}

void AssistantController::OnFrame() {
    explainingMission &= object.Get<SoundSource>()->IsPlaying();
    Turn(Game::Current()->clock.RealFrameTime());
    Glow();
}

void AssistantController::Turn(float seconds) {
    briefingTime += seconds;
    const bool looksAtTable =
        explainingMission && std::fmod(briefingTime, timeLookPlayer + timeLookTable) > timeLookPlayer;
    const Vector3 target = looksAtTable
                               ? tablePoints.at(attentionPointIndex)->transform.Position()
                               : ZelvorPlayerController::instance->centerEyeAnchor->transform.Position() -
                                     Vector3::Up * BelowTheEyes;
    transform.SetRotation(Slerp(transform.Rotation(), Quaternion::Look(target - transform.Position()),
                                std::min(1.0f, seconds * TurnRate)));
}

void AssistantController::Glow() {
    std::shift_right(loudness.begin(), loudness.end(), 1);
    loudness.front() = object.Get<SoundSource>()->Loudness();
    const float voice = std::min(1.0f, std::reduce(loudness.begin(), loudness.end()) / 3 / FullVoice);
    const float breath = 0.15f + 0.15f * static_cast<float>(std::sin(Game::Current()->clock.RealNow()));
    const float share = std::max(voice, breath);
    const Colour silent = eyesColor.at(0), loud = eyesColor.at(1);
    meshRenderer->SetColour("colour",
                            {std::lerp(silent.r, loud.r, share), std::lerp(silent.g, loud.g, share),
                             std::lerp(silent.b, loud.b, share), std::lerp(silent.a, loud.a, share)});
}
