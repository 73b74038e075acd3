#include "game/command_ui/hud/MainObjectiveAttackAlert.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/scenery/Camera.h"
#include "game/actors/ZelvorActor.h"
#include "game/foundation/utilities/CoreUtils.h"

void MainObjectiveAttackAlert::Describe(ClassOf<MainObjectiveAttackAlert>& it) {
    it.Field("uiRoot", &MainObjectiveAttackAlert::uiRoot);
    it.Field("amplitude", &MainObjectiveAttackAlert::amplitude);
    it.Field("speed", &MainObjectiveAttackAlert::speed);
}

void MainObjectiveAttackAlert::OnFirstFrame() {
    ZelvorActor& actor = *ZelvorActor::Of(object);
    actor.DamageEvent.Add(*this, &MainObjectiveAttackAlert::DamageReceived);
    actor.DeathEvent.Add(*this, &MainObjectiveAttackAlert::HideDamageReceived);
}

void MainObjectiveAttackAlert::DamageReceived() {
    const ZelvorActor& actor = *ZelvorActor::Of(object);
    if (actor.IsDead || !actor.IsOnLocalTeam())
        return;
    uiRoot->SetActive(true);
    CancelDelays(&MainObjectiveAttackAlert::HideDamageReceived);
    Delay(5, &MainObjectiveAttackAlert::HideDamageReceived);
}

void MainObjectiveAttackAlert::HideDamageReceived() {
    uiRoot->SetActive(false);
}

void MainObjectiveAttackAlert::OnLateFrame() {
    constexpr float ScaleAMetre = 2.05f, LargestScale = 86.6f;
    const Ref<Camera> camera = uiRoot->IsActiveSelf() ? CoreUtils::MainCameraCached() : nullptr;
    if (!camera)
        return;
    const Vector3 away = transform.Position() - camera->transform.Position();
    const float pulse = 1 + amplitude * static_cast<float>(std::sin(speed * Game::Current()->clock.Now()));
    uiRoot->transform.SetLocalScale(Vector3::One *
                                    (std::min(ScaleAMetre * away.Length(), LargestScale) * pulse));
    uiRoot->transform.SetRotation(Quaternion::Look(away));
}
