/*
 * Keeps a figure turned to the player and shows its caption to whoever looks back. Each frame
 * turns it first, then `FadeCaption` compares the player's gaze with the new direction and runs
 * two timers, and at last the glow follows the voice.
 */
#include "game/menu/campaign/AssistantRotationController.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/scenery/Model.h"
#include "engine/sound/SoundSource.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/units/TalvecAISystem.h"

void AssistantRotationController::Describe(ClassOf<AssistantRotationController>& it) {
    it.Field("eyesColor", &AssistantRotationController::eyesColor);
    it.Field("meshRenderer", &AssistantRotationController::meshRenderer);
    it.Field("canvas", &AssistantRotationController::canvas);
}

void AssistantRotationController::OnFirstFrame() {
    if (const Ref<TalvecAISystem> unit = object.Get<TalvecAISystem>())
        unit->isAssistant = unit->isIndestructible = true;
    canvas->SetAlpha(0);
}

void AssistantRotationController::OnFrame() {
    const Ref<ZelvorPlayerController> player = ZelvorPlayerController::instance;
    if (!player)
        return;
    Vector3 target = player->centerEyeAnchor->transform.Position();
    // The height of the player's own position, not of the eyes, so that it stays upright when both
    // stand at one level.
    target.y = player->transform.Position().y;
    transform.SetRotation(Quaternion::Look(target - transform.Position()));
    FadeCaption(Game::Current()->clock.RealFrameTime());
    glow.Show(*meshRenderer, *object.Get<SoundSource>(), eyesColor);
}

void AssistantRotationController::FadeCaption(float seconds) {
    // The cosine of 150 degrees: they face each other.
    constexpr float Facing = -0.866f;
    constexpr float SecondsToNotice = 0.5f, SecondsToForget = 3;

    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    // Opposite directions give -1 and count as seen; 140 degrees give -0.77 and don't.
    const bool isSeen = Dot(transform.Forward(), eyes.Forward()) < Facing;
    timeLookingAtMe = isSeen ? timeLookingAtMe + seconds : 0;
    timeNOTLookingAtMe = isSeen ? 0 : timeNOTLookingAtMe + seconds;
    if (timeLookingAtMe > SecondsToNotice || object.Get<SoundSource>()->IsPlaying()) {
        canvas->object.SetActive(true);
        // The caption starts at 0.3 after half a second and is full after 1.2. The maximum keeps a
        // short glance away from dimming it. A voice that nobody looks at activates the object but
        // adds no opacity.
        canvas->SetAlpha(std::max(canvas->Alpha(), std::clamp(timeLookingAtMe - 0.2f, 0.0f, 1.0f)));
    }
    if (timeNOTLookingAtMe > SecondsToForget)
        canvas->SetAlpha(0);
}
