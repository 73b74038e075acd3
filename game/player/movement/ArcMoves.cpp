// How an `ArcTeleporter` takes the rig to its landing spot, and what that costs.

#include <algorithm>

#include "engine/maths/Numbers.h"
#include "engine/scenery/Vignette.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/RigTravel.h"

namespace {

constexpr float TeleportCost = 0.15f, LeastEnergy = 0.1f;
/// The energy that comes back in a tenth of a second.
constexpr float VersusRegenRate = 0.1f, CoopRegenRate = 0.5f;
/// A dash shows its effect when it is so near.
constexpr float ArrivalDistance = 5;

}  // namespace

// From full energy, six moves in a row lead down to 0.1, where it stays. As the reach is scaled by
// the energy, it never shrinks to nothing.
void ArcTeleporter::SpendEnergy() {
    float& energy = AppSettings::instance->teleportEnergy;
    energy = std::max(energy - TeleportCost, LeastEnergy);
    // Without this, an earlier refill would go on beside the new one, filling faster and skipping
    // the pause.
    teleportEnergyRegen.Stop();
    teleportEnergyRegen = Start(RegenTeleportEnergy());
}

Routine ArcTeleporter::RegenTeleportEnergy() {
    const Ref<AppSettings> settings = AppSettings::instance;
    const bool isVersus = settings->IsPlayingInVersusMode();
    const float rate = isVersus ? VersusRegenRate : CoopRegenRate;
    co_await Seconds(isVersus ? 2 : 0.5f);
    // From 0.1, versus needs about nine steps after its pause; co-op needs two, 0.6 and then 1,
    // where the cap cuts off the excess.
    while (settings->teleportEnergy < 1) {
        settings->teleportEnergy = std::min(settings->teleportEnergy + rate, 1.0f);
        co_await Seconds(0.1f);
    }
}

void ArcTeleporter::MoveToTarget(const Landing& to) {
    // Taken before the move, as afterwards the feet are at the target and no direction is left.
    const Vector3 way = to.point - RigTravel::Feet(*rig);
    Face(to.rotation);
    Arrive(to.point);
    ShowArrival(way);
}

// Takes its landing by value, because the routine outlives the call that started it.
Routine ArcTeleporter::dashTransition(Landing to) {
    dashActive = true;
    Face(to.rotation);
    Vector3 feet = RigTravel::Feet(*rig);
    const Vector3 way = to.point - feet;
    bool hasShown = false;
    // Death ends it; but a ghost that may look around dashes too.
    const bool wasDead = rig->IsDead();
    while (Distance(feet, to.point) > 0.01f && (wasDead || !rig->IsDead())) {
        feet = MoveToward(feet, to.point, dashSpeed * FrameTime());
        // Shifts the rig by what parts the actual feet from the planned spot, which also makes up
        // for steps the player takes during the dash.
        rig->transform.SetPosition(rig->transform.Position() + feet - RigTravel::Feet(*rig));
        if (Distance(feet, to.point) < ArrivalDistance && !std::exchange(hasShown, true))
            ShowArrival(way);
        co_await NextFrame();
    }
    dashActive = false;
    // A dash cut short by death doesn't count as an arrival.
    if (Distance(feet, to.point) <= 0.01f)
        Arrive(to.point);
}

Routine ArcTeleporter::fadeTransition(Landing to) {
    const Ref<Vignette> fade = rig->trackingSpaceRoot->GetBelow<Vignette>();
    transitioning = true;
    bool hasMoved = false;
    // Runs on until the move is made, even if one long frame skips the second half or the duration
    // is zero.
    for (float time = 0; time < fadeDuration || !hasMoved; time += FrameTime()) {
        if (time >= fadeDuration / 2 && !std::exchange(hasMoved, true))
            MoveToTarget(to);
        // Rises to full darkness at half time, just when the rig jumps, and falls back to zero by
        // the end.
        if (fade && fadeDuration > 0)
            fade->darkness = PingPong(2 * time / fadeDuration, 1);
        co_await NextFrame();
    }
    if (fade)
        fade->darkness = 0;
    transitioning = false;
}

// Turns the rig about the player's feet rather than its own origin. With the feet 1 m ahead of the
// origin, half a turn would throw them 2 m back, so the rig is moved by that much.
void ArcTeleporter::Face(Quaternion rotation) const {
    const Vector3 feet = RigTravel::Feet(*rig);
    rig->transform.SetRotation(rotation);
    rig->transform.SetPosition(rig->transform.Position() + feet - RigTravel::Feet(*rig));
}

void ArcTeleporter::Arrive(Vector3 point) {
    RigTravel::StandAt(*rig, point);
    rig->OnTeleportCompleted();
}

void ArcTeleporter::ShowArrival(Vector3 way) const {
    if (teleportArrivalEffectPrefab && AppSettings::instance->TeleportEffect)
        RigTravel::ShowEffect(*teleportArrivalEffectPrefab, rig->centerEyeAnchor->transform.Position(),
                              Quaternion::Look(way));
}
