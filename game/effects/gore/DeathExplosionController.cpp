/*
 * Chooses, each time it is switched on, which parts of a death to show. The frame rate comes
 * first, then the distance to the main camera. The choice is kept in flags, which are passed on to
 * the part objects, and the ground part is laid on the floor last. Every part must be set, as none
 * is checked for being there.
 */
#include "game/effects/gore/DeathExplosionController.h"

#include "engine/physics/Layers.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Camera.h"
#include "game/foundation/settings/AppSettings.h"

void DeathExplosionController::Describe(ClassOf<DeathExplosionController>& it) {
    it.Field("BloodDropsOn", &DeathExplosionController::BloodDropsOn);
    it.Field("Flesh_Drops_AOn", &DeathExplosionController::Flesh_Drops_AOn);
    it.Field("Flesh_Drops_BOn", &DeathExplosionController::Flesh_Drops_BOn);
    it.Field("Blood_Spatter_AOn", &DeathExplosionController::Blood_Spatter_AOn);
    it.Field("Blood_Spatter_BOn", &DeathExplosionController::Blood_Spatter_BOn);
    it.Field("Gibs_AOn", &DeathExplosionController::Gibs_AOn);
    it.Field("GroundTransformOn", &DeathExplosionController::GroundTransformOn);
    it.Field("BloodDrops", &DeathExplosionController::BloodDrops);
    it.Field("Flesh_Drops_A", &DeathExplosionController::Flesh_Drops_A);
    it.Field("Flesh_Drops_B", &DeathExplosionController::Flesh_Drops_B);
    it.Field("Blood_Spatter_A", &DeathExplosionController::Blood_Spatter_A);
    it.Field("Blood_Spatter_B", &DeathExplosionController::Blood_Spatter_B);
    it.Field("Gibs_A", &DeathExplosionController::Gibs_A);
    it.Field("GroundTransform", &DeathExplosionController::GroundTransform);
}

void DeathExplosionController::OnEnabled() {
    // Without settings the full frame rate is assumed.
    const int rate = AppSettings::instance ? AppSettings::instance->FPSCounter() : AppSettings::FullFrameRate;
    // At 50 or less nothing is touched, so the parts stay as they were.
    if (rate <= 50)
        return;
    GroundTransformOn = true;
    const Ref<Camera> eyes = Camera::Main();
    // At 60 only the ground part is added. At 72 the others come too if the camera is 6 metres
    // away, but not at 3. Flags are only ever set here, so parts chosen once show again at a later
    // 55.
    if (rate > 62 && (!eyes || Distance(eyes->transform.Position(), transform.Position()) > 5))
        BloodDropsOn = Flesh_Drops_AOn = Flesh_Drops_BOn = Blood_Spatter_AOn = Blood_Spatter_BOn = Gibs_AOn =
            true;
    BloodDrops->SetActive(BloodDropsOn);
    Flesh_Drops_A->SetActive(Flesh_Drops_AOn);
    Flesh_Drops_B->SetActive(Flesh_Drops_BOn);
    Blood_Spatter_A->SetActive(Blood_Spatter_AOn);
    Blood_Spatter_B->SetActive(Blood_Spatter_BOn);
    Gibs_A->SetActive(Gibs_AOn);
    LayOnGround();
}

// Looks straight down for up to 4 metres and sets the ground part 6 centimetres above what it
// hits, clear of the surface. Where no ground is found the part is hidden, even though its flag is
// on.
void DeathExplosionController::LayOnGround() {
    constexpr float OffGround = 0.06f, Reach = 4;
    // Bodies burst at the height of their middle.
    const std::optional<Hit> ground =
        physics->Ray(transform.Position(), -Vector3::Up, Reach, LayersNamed({"Ground"}), Triggers::Skip);
    if (ground)
        GroundTransform->transform.SetPosition(ground->point + Vector3::Up * OffGround);
    GroundTransform->SetActive(GroundTransformOn && ground);
}
