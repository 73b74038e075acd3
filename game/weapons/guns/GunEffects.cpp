/*
 * Shows and sounds each shot that `VRGunHandler` reports. `FXOnFire` comes first: it decides
 * whether the shot is shown at all and leaves the answer in `isShown`, which `ShowTraceFX` obeys
 * for every ray of that shot. Shots of other guns draw on one allowance that all guns share, while
 * the player's own are free. Flares are copied once and kept by the gun; tracers and casings come
 * from the pool. Each late frame also aims the laser and measures how fast the holder travels,
 * which `EjectCasing` adds to its casings.
 */
#include "game/weapons/guns/GunEffects.h"

#include "engine/Game.h"
#include "engine/PerGame.h"
#include "engine/animation/Animator.h"
#include "engine/effects/Tracer.h"
#include "engine/effects/WorldLine.h"
#include "engine/log/Log.h"
#include "engine/objects/Create.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/visuals/SideGlow.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/interaction/pool/PoolingManager.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/effects/Casing.h"
#include "game/weapons/effects/ImpactManager.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

constexpr int LeastRateForCasings = 65;
constexpr int MostCasings = 80;
constexpr float CasingsSeen = 15;
/// Where a hundred guns fire at once nobody misses a shot, but all of their flashes would take longer than
/// the rest of the frame.
constexpr float FarthestShown = 150, ShownInASecond = 120, ShownAtOnce = 12;

// An allowance that refills with time: 120 shots a second, but never more than 12 saved up, so it
// is full again after a tenth of a second.
struct Turns {
    float left = ShownAtOnce;
    double since = 0;
};
// Shared by all guns; one for each gun would not limit a crowd.
PerGame<Turns> turns;
/// What is faster was a teleport.
constexpr float FastestTravel = 20;
/// Of a flash that is an arm's length from the eyes, and comes more than three times a second.
constexpr float ScaleOfQuickInAHand = 0.5f;

}  // namespace

void GunEffects::Describe(ClassOf<GunEffects>& it) {
    it.Field("spawnOnFire", &GunEffects::spawnOnFire);
    it.Field("flashScale", &GunEffects::flashScale);
    it.Field("tracer", &GunEffects::tracer);
    it.Field("bulletDecalPrefab", &GunEffects::bulletDecalPrefab);
    it.Field("spentBulletPrefab", &GunEffects::spentBulletPrefab);
    it.Field("loadedBulletPosition", &GunEffects::loadedBulletPosition);
    it.Field("bulletEjectionDirection", &GunEffects::bulletEjectionDirection);
    it.Field("report", &GunEffects::report);
    it.Field("playOnFire", &GunEffects::playOnFire);
    it.Field("playOnSuccessfulFire", &GunEffects::playOnSuccessfulFire);
    it.Field("laserPointerLine", &GunEffects::laserPointerLine);
    it.Field("laserPointerEnabled", &GunEffects::laserPointerEnabled);
    it.Method("SetLaserPointerEnabled", &GunEffects::SetLaserPointerEnabled);
}

void GunEffects::OnCreated() {
    gun = object.Get<VRGunHandler>();
}

void GunEffects::OnLateFrame() {
    if (laserPointerLine)
        PointLaser();
    // A frame without duration would divide by zero below.
    if (!gun->heldBy || FrameTime() == 0)
        return;
    const Vector3 place = object.Root()->transform.Position();
    // A step of 0.1 m in 0.02 s is 5 m/s and counts; a step of 1 m would be 50 m/s and is dropped.
    // `lastPlace` moves on either way, so a teleport spoils one frame at most. The first frame
    // after a pickup still compares with where the gun was last held.
    travel = (place - std::exchange(lastPlace, place)) / FrameTime();
    if (travel.Length() > FastestTravel)
        travel = Vector3::Zero;
}

void GunEffects::OnDisabled() {
    // They would flare once more when the gun is drawn.
    for (const Flare& flare : flares)
        if (flare.copy && !object.IsDying())
            flare.copy->SetActive(false);
}

void GunEffects::SetLaserPointerEnabled(bool on) {
    laserPointerEnabled = on;
    if (on && !laserPointerLine)
        LogWarning(Path() + ": No laser pointer material set");
}

// Needs `laserPointerLine`, which the caller checks. The line starts at its own object but ends
// where `Aim` meets something, so it shows where a shot would land, not merely where the barrel
// points.
void GunEffects::PointLaser() const {
    const bool shines = laserPointerEnabled && gun->heldBy && !gun->IsHeldOnScreen();
    laserPointerLine->SetEnabled(shines);
    if (!shines)
        return;
    const ShotRay ray = gun->Aim();
    laserPointerLine->points = {laserPointerLine->transform.Position(), ray.End(ray.Cast())};
}

void GunEffects::PlayOnFire() {
    for (const Ref<Animator>& animator : playOnFire)
        animator->Play("Fire");
}

// Must run before `ShowTraceFX` for the same shot, or the rays would obey the answer given to the
// shot before.
void GunEffects::FXOnFire() {
    isShown = GetsItsTurn();
    if (!isShown)
        return;
    // The same sample over and over would drone.
    if (report && !gun->fireSound.IsNone())
        report->PlayOnce(gun->fireSound, dice->Float(0.85f, 1), dice->Float(0.96f, 1.04f));
    // `fireRate` is the time between shots, so a smaller number is a faster gun: 0.1 means ten a
    // second and gets the smaller flash.
    const bool isQuickInAHand =
        gun->fireRate < 1 / 3.0f && AskPlayer::Owns(gun->heldBy) && !gun->IsHeldOnScreen();
    const float scale = isQuickInAHand ? flashScale * ScaleOfQuickInAHand : flashScale;
    for (const Ref<SceneObject>& original : spawnOnFire) {
        SceneObject& flare = FlareOf(original);
        // Off and on again restarts a flare that still burns from the last shot. Scale and place
        // are set in between, so it never shows at its old ones.
        flare.SetActive(false);
        flare.transform.SetLocalScale(Vector3::One * scale);
        flare.transform.SetPlace(gun->Muzzle(), Quaternion::Look(gun->Barrel()));
        SideGlow::Show(flare, gun->Instigator());
        flare.SetActive(true);
    }
    for (const Ref<Animator>& animator : playOnSuccessfulFire)
        animator->Play("Fire");
}

// Though const, it spends from the shared allowance, so ask once for each shot. The player's own
// shots and those out of sight range return before that and cost nothing.
bool GunEffects::GetsItsTurn() const {
    const Ref<SceneObject> eyes = AskPlayer::Eyes();
    if (!eyes || AskPlayer::Owns(gun->heldBy))
        return true;
    if (Distance(eyes->transform.Position(), gun->Muzzle()) > FarthestShown)
        return false;
    const double now = Game::Current()->clock.Now();
    // The time is booked even if the shot is then refused; what it earned stays in `left`. With
    // 0.5 left and 0.01 s gone, 1.2 is added, the shot passes and 0.7 remains. The first call
    // earns a huge sum, which the cap cuts to 12.
    const float earned = float(now - std::exchange(turns->since, now)) * ShownInASecond;
    turns->left = std::min(turns->left + earned, ShownAtOnce);
    if (turns->left < 1)
        return false;
    --turns->left;
    return true;
}

// Copies a template at its first shot and finds the copy by its original from then on. A template
// listed twice in `spawnOnFire` therefore shares one flare.
SceneObject& GunEffects::FlareOf(Ref<SceneObject> original) {
    if (const auto known = std::ranges::find(flares, original, &Flare::original); known != flares.end())
        return *known->copy;
    const Ref<SceneObject> copy = Create(*original, {.parent = object});
    flares.push_back({original, copy});
    return *copy;
}

void GunEffects::ShowTraceFX(const ShotRay& ray, const std::optional<Hit>& hit) const {
    if (!isShown)
        return;
    if (tracer) {
        const Ref<SceneObject> streak = PoolingManager::instance().GetInstance(*tracer);
        streak->transform.SetPosition(gun->Muzzle());
        SideGlow::Show(*streak, gun->Instigator());
        streak->Get<Tracer>()->FlyTo(ray.End(hit));
        streak->SetActive(true);
    }
    if (hit && (AskPlayer::Owns(gun->heldBy) || AskPlayer::WouldNotice(hit->point)))
        ImpactManager::Place(bulletDecalPrefab, *hit);
}

void GunEffects::EjectCasing() const {
    // The holder always sees casings; others only where they would notice them within
    // `CasingsSeen`.
    const bool isNear = AskPlayer::Owns(gun->heldBy) || AskPlayer::WouldNotice(gun->Muzzle(), CasingsSeen);
    if (!spentBulletPrefab || !isNear ||
        (AppSettings::instance && AppSettings::instance->FPSCounter() < LeastRateForCasings))
        return;
    PoolingManager& pool = PoolingManager::instance();
    const Ref<SceneObject> casing = pool.GetInstance(*spentBulletPrefab, MostCasings);
    pool.SetupDestroyInToReset(*casing, true);
    const Transform& weapon = gun->item->transform;
    casing->transform.SetPlace(weapon.PointToWorld(loadedBulletPosition), weapon.Rotation());
    casing->SetActive(true);
    // The hand's own velocity goes on top of the travel, so a casing leaves at the same speed
    // relative to a running player as to one who stands. Without a hand, as for a gun that a
    // character carries, `travel` would be out of date and is left out.
    const Vector3 carried = gun->heldBy ? travel + gun->heldBy->Velocity() : Vector3::Zero;
    casing->Get<Casing>()->Launch(carried + weapon.DirectionToWorld(bulletEjectionDirection) +
                                  dice->InSphere() * 0.3f);
}
