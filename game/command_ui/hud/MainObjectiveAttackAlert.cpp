/*
 * Shows a marker when the actor that this belongs to is damaged, and hides it after a delay or on
 * the actor's death. The actor's two events switch uiRoot on and off, and OnLateFrame sizes the
 * marker and turns it to the viewer while it is on.
 */
#include "game/command_ui/hud/MainObjectiveAttackAlert.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "game/actors/AskMatch.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/visuals/Floating.h"

void MainObjectiveAttackAlert::Describe(ClassOf<MainObjectiveAttackAlert>& it) {
    it.Field("uiRoot", &MainObjectiveAttackAlert::uiRoot);
    it.Field("amplitude", &MainObjectiveAttackAlert::amplitude);
    it.Field("speed", &MainObjectiveAttackAlert::speed);
}

bool MainObjectiveAttackAlert::CallsForHelp(const SceneObject& objective) {
    const Ref<MainObjectiveAttackAlert> alert = objective.GetBelow<MainObjectiveAttackAlert>();
    return alert && alert->uiRoot->IsActive();
}

void MainObjectiveAttackAlert::OnFirstFrame() {
    ZelvorActor& actor = *ZelvorActor::Of(object);
    actor.DamageEvent.Add(*this, &MainObjectiveAttackAlert::DamageReceived);
    actor.DeathEvent.Add(*this, &MainObjectiveAttackAlert::HideDamageReceived);
}

void MainObjectiveAttackAlert::DamageReceived() {
    const ZelvorActor& actor = *ZelvorActor::Of(object);
    if (actor.IsDead || !actor.IsOnLocalTeam() || AskMatch::IsGivenUp(actor))
        return;
    uiRoot->SetActive(true);
    // Drops the hiding that an earlier hit has set, so that hits at 0 and 3 seconds hide the
    // marker at 8 and not at 5.
    CancelDelays(&MainObjectiveAttackAlert::HideDamageReceived);
    Delay(5, &MainObjectiveAttackAlert::HideDamageReceived);
}

void MainObjectiveAttackAlert::HideDamageReceived() {
    uiRoot->SetActive(false);
}

void MainObjectiveAttackAlert::OnLateFrame() {
    constexpr float ScaleAMetre = 2.05f, LargestScale = 86.6f;
    if (!uiRoot->IsActiveSelf() || !Viewer())
        return;
    const float distance = Distance(transform.Position(), Viewer()->transform.Position());
    const float pulse = 1 + amplitude * static_cast<float>(std::sin(speed * Game::Current()->clock.Now()));
    // Growing with distance keeps its apparent size the same up to about 42 metres (86.6 / 2.05);
    // farther away it looks smaller. The pulse comes after the limit, so an amplitude of 0.1 can
    // take the scale to about 95.
    uiRoot->transform.SetLocalScale(Vector3::One * (std::min(ScaleAMetre * distance, LargestScale) * pulse));
    FaceViewer(uiRoot->transform, distance);
}
