// Where an `ArcTeleporter` points, and whether one may land there.

#include <algorithm>
#include <chrono>

#include "engine/maths/Geometry.h"
#include "engine/objects/Find.h"
#include "engine/panels/Bar.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorActor.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/items/VRItemCollider.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/ArcLook.h"
#include "game/player/movement/ArcPath.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/RigTravel.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/vehicles/VehicleSeats.h"

namespace {

constexpr float LastGoodSpotValidFor = 0.5f;
constexpr int GoodSpotPulse = 35;
/// Who is stuck after a landing is put back at this opening of the arc.
constexpr int OpeningsUntilReset = 5;
/// How high they are above the feet, about.
constexpr float Eyes = 1.55f;

bool IsOnLayer(const Hit& hit, const std::string& layer) {
    return LayerBit(hit.collider->object.layer) & LayersNamed({layer});
}

/// On a vehicle or a tower. The stick leads nowhere from there, and not every mode has jet packs.
bool IsPerched(const ZelvorPlayerController& rig) {
    return rig.isOnVehicle ||
           std::ranges::any_of(FindAll<TeleportSnapPoint>(), [](const Ref<TeleportSnapPoint>& point) {
               return !point->isVehicle && point->IsPerch() && point->HasPlayerInside();
           });
}

/// The arc passes what is built. But where one fights from room to room, nobody skips a closed door.
bool IsBehindWall(const ZelvorPlayerController& rig, Vector3 feet) {
    const Vector3 head = rig.centerEyeAnchor->transform.Position();
    const Vector3 way = feet + Vector3::Up * Eyes - head;
    return ModeNow().isThroughRooms &&
           physics->Ray(head, way, way.Length(), LayersNamed({"Default"}), Triggers::Skip);
}

/// Teleports lead onto slopes too, and beside a steep one the head would be in the rock.
bool HasRoomForHead(Vector3 feet) {
    constexpr float Ankles = 0.2f, Head = 0.25f;
    const LayerMask rock = LayersNamed({"Ground", "NotWalkable", "Minerals"});
    return !physics->Ray(feet + Vector3::Up * Ankles, Vector3::Up, Eyes, rock, Triggers::Skip) &&
           physics->InSphere(feet + Vector3::Up * Eyes, Head, rock, Triggers::Skip).empty();
}

/// From the hand. Whoever is lifted sees it lead over the rim and come down there: a flatter one would seem
/// to end on the wall below.
std::vector<Vector3> WayOnto(Vector3 place, const std::vector<Vector3>& arc) {
    constexpr float Over = 2;
    Vector3 middle = arc[arc.size() / 2];
    if (place.y > arc.front().y)
        middle = ((arc.front() + place) / 2).Flat() + Vector3::Up * (place.y + Over);
    return PointsOnParabola(arc.front(), middle, place, 50);
}

/// The way of the feet, as a line that begins at the hand. That is held ahead of them: soon the line is above
/// them, or it would run through the walls that they meet.
std::vector<Vector3> FromHand(Vector3 hand, std::vector<Vector3> way) {
    constexpr float Soon = 0.25f;
    const Vector3 offset = hand - way.front(), ahead = offset.Flat();
    for (std::size_t i = 0; i < way.size(); ++i) {
        const float share = float(i) / float(way.size() - 1);
        way[i] += (offset - ahead) * (1 - share) + ahead * std::max(1 - share / Soon, 0.0f);
    }
    return way;
}

Ref<VRInteractableItem> ItemStruck(const Hit& hit) {
    const SceneObject& struck = hit.collider->object;
    const Ref<VRItemCollider> part = struck.Get<VRItemCollider>();
    const Ref<VRInteractableItem> item = part ? part->item : struck.Get<VRInteractableItem>();
    return item && item->CanInteract() ? item : nullptr;
}

/// The key of why nobody can get on a tank or mech of the own army to which that belongs. Null for all else.
const char* WhyNotOn(const SceneObject& part) {
    using Name = ZelvorActor::ActorNameId;
    const Ref<ZelvorActor> unit = part.GetAbove<ZelvorActor>();
    if (!unit || unit->actorType != ZelvorActor::ActorType::Bot || !unit->IsOnLocalTeam())
        return nullptr;
    // All seats may be taken.
    if (const Ref<VehicleSeats> seats = unit->object.Get<VehicleSeats>(); seats && seats->rideable)
        return nullptr;
    return unit->actorNameId == Name::Tank   ? "DrivesItself"
           : unit->actorNameId == Name::Mech ? "NoCockpit"
                                             : nullptr;
}

}  // namespace

void ArcTeleporter::Aim() {
    if (RigTravel::Teleports())
        maxDistance = AppSettings::instance->teleportEnergy * FullReach;
    if (energyGauge)
        energyGauge->SetValue(AppSettings::instance->teleportEnergy);
    ArcPath path = CheckProjectilePoint();
    if (firingMode == FiringMode::ARC) {
        path = CalculateArc();
        ArcDirection = Origin().Forward();
        ArcHit = path.hit.value_or(Hit{.point = path.points.back()});
    }
    Judge(path.hit);
    if (teleportPoint && path.points.size() > 2)
        path.points = WayOnto(teleportPoint->GetTeleportSnapPoint(), path.points);
    Show(path);
}

const Transform& ArcTeleporter::Origin() const {
    return offsetTrans ? offsetTrans->transform : (stickAims ? TurningHand() : *hand).transform;
}

LayerMask ArcTeleporter::Layers() const {
    if (raycastLayer.empty())
        return LayersForRays;
    const LayerMask named = LayersNamed(raycastLayer);
    return (ignoreRaycastLayers ? ~named : named) | LayersNamed({"Ground"});
}

Ref<TeleportSnapPoint> ArcTeleporter::SnapPointAhead() const {
    if (!MayAim() || transitioning || IsHandFull())
        return nullptr;
    const std::optional<Hit> hit = CalculateArc().hit;
    return hit && IsGoodSpot(*hit) ? hit->collider->object.Get<TeleportSnapPoint>() : nullptr;
}

ArcPath ArcTeleporter::CalculateArc() const {
    const Transform& origin = Origin();
    const Vector3 scale = rig->transform.LocalScale();
    const float reach = maxDistance * scale.Length();
    if (arcImplementation == ArcImplementation::FIXED_ARC)
        return ArcPath::Bent(origin.Position(), origin.Rotation(), reach / 100, reach * 5, Layers());
    return ArcPath::Thrown(origin.Position(), origin.Forward() * (initialVelMagnitude * scale.x),
                           gravity * scale.x, timeStep, 30 * scale.x, Layers());
}

ArcPath ArcTeleporter::CheckProjectilePoint() const {
    ArcPath path;
    if (projectile)
        path.hit = physics->Ray(projectile->transform.Position(), -Vector3::Up, 1, Layers());
    return path;
}

bool ArcTeleporter::IsInReach(Vector3 point) const {
    const AppSettings& settings = *AppSettings::instance;
    return (point - Origin().Position()).Flat().Length() <=
           settings.teleportMaxDistance * settings.teleportEnergy;
}

bool ArcTeleporter::IsGoodSpot(const Hit& hit) const {
    if (const Ref<TeleportSnapPoint> point = hit.collider->object.Get<TeleportSnapPoint>())
        return point->IsValidPoint();
    if (RigTravel::Teleports() ? !IsInReach(hit.point) : IsOnLayer(hit, "Ground") && !IsPerched(*rig))
        return false;
    if (FlyingBody::BorderBefore(hit.point))
        return false;
    if (RigTravel::Teleports() && (!HasRoomForHead(hit.point) || IsBehindWall(*rig, hit.point)))
        return false;
    if (IsOnLayer(hit, "NotWalkable") || (onlyLandOnFlat && Angle(Vector3::Up, hit.normal) > slopeLimit))
        return false;
    return !onlyLandOnTag || std::ranges::count(tags, hit.collider->object.Tag()) > 0;
}

const char* ArcTeleporter::WhyNotAboard() const {
    // The arc itself passes units, and ends behind or below them.
    constexpr float Near = 10, Beside = 2;
    // In degrees. Who would stand on one may aim over its top.
    for (const float lower : {0.0f, 15.0f}) {
        const Vector3 way = (Quaternion::Look(Origin().Forward()) * Quaternion::Euler(lower, 0, 0)).Forward();
        if (const auto hit = physics->Ray(Origin().Position(), way, Near, LayersForRays))
            if (const char* const why = WhyNotOn(*hit->object))
                return why;
    }
    for (const Ref<Collider>& part : physics->InSphere(ArcHit.point, Beside, LayersForRays, Triggers::Skip))
        if (const char* const why = WhyNotOn(part->object))
            return why;
    return nullptr;
}

const char* ArcTeleporter::WhyNot() const {
    if (const char* const why = WhyNotAboard())
        return why;
    if (!RigTravel::Teleports())
        return jetPack ? jetPack->WhyNotAlong(*this, jetPack->bigJumpForce) : nullptr;
    if (!ArcHit.collider || !IsInReach(ArcHit.point))
        return "Out of reach";
    return IsBehindWall(*rig, ArcHit.point) || FlyingBody::BorderBefore(ArcHit.point)
               ? "PATH BLOCKED"
               : "Invalid position: no room";
}

void ArcTeleporter::TellWhyNot() const {
    // Who is stuck has just been told how to get out.
    if (const char* const why = isOpeningCounted ? nullptr : WhyNot())
        RigTravel::TellPlayer(*rig, LocalizationManager::GetText(why));
}

void ArcTeleporter::Judge(const std::optional<Hit>& hit) {
    isGoodSpot = hit && IsGoodSpot(*hit);
    hoverItem = hit && canPickupItems ? ItemStruck(*hit) : nullptr;
    Snap(isGoodSpot ? hit->collider->object.Get<TeleportSnapPoint>() : nullptr);
    if (!isGoodSpot)
        return;
    if (!teleportPoint)
        landing.point = hit->point;
    landing.rotation = Facing();
    // Nobody should find themselves aboard after having aimed past it.
    const bool isForgiving = useLastGoodSpot && !(teleportPoint && teleportPoint->isVehicle);
    graceLeft = isForgiving ? LastGoodSpotValidFor : 0;
}

void ArcTeleporter::Snap(Ref<TeleportSnapPoint> point) {
    if (point != teleportPoint) {
        if (teleportPoint)
            teleportPoint->UnSelect();
        if (point)
            point->Select();
    }
    // The spot beside a taken point is a random one, and is drawn only once while the arc rests there.
    if (point && (point != teleportPoint || point->isVehicle))
        landing.point = point->GetTeleportPoint();
    teleportPoint = point;
}

Quaternion ArcTeleporter::Facing() const {
    const Quaternion now = rig->transform.Rotation();
    const Vector2 stick = hand->vrInput->PadPosition();
    if (disableRoomRotationWithTrackpad || stick == Vector2())
        return now;
    return Quaternion::Look(now * Vector3{stick.x, 0, stick.y});
}

void ArcTeleporter::Show(const ArcPath& path) {
    using Verdict = ArcLook::Verdict;
    if (jetPack && !hoverItem && !isGoodSpot)
        Foretell();
    const Verdict verdict = hoverItem         ? Verdict::Item
                            : isGoodSpot      ? Verdict::Good
                            : !flight.empty() ? Verdict::JetPack
                                              : Verdict::Bad;
    // A flight falls long before the arc does: its line shows where it lands.
    look->ShowLine(verdict == Verdict::JetPack ? FromHand(path.points.front(), flight) : path.points,
                   verdict);
    if (!std::exchange(wasGoodSpot, isGoodSpot) && isGoodSpot && !RigTravel::Teleports())
        hand->TriggerHapticPulse(GoodSpotPulse);

    if (verdict == Verdict::Item || verdict == Verdict::Good) {
        const Quaternion turn = landing.rotation * rig->transform.Rotation().Inverse();
        look->ShowSpot(hoverItem ? path.hit->point : landing.point,
                       teleportPoint ? Vector3::Up : path.hit->normal,
                       turn * rig->centerEyeAnchor->transform.Forward(), verdict);
        look->ShowRoom(landing.point + turn * (rig->transform.Position() - RigTravel::Feet(*rig)),
                       landing.rotation);
        return;
    }
    look->HideSpot();
    if (verdict == Verdict::JetPack)
        resetPositionCounter = 0;
    else if (rig->failedLanding)
        CountStuckOpening();
}

void ArcTeleporter::Foretell() {
    // Feeling its way along rocks may take longer than a headset has for a frame.
    constexpr double LeastWait = 0.04, WaitForEachSecond = 10;
    const double now = Game::Current()->clock.RealNow();
    if (now < nextForetelling) {
        // Who takes off meanwhile flies that way.
        ArcDirection = foretoldDirection;
        return;
    }
    using Watch = std::chrono::steady_clock;
    const Watch::time_point start = Watch::now();
    flight = jetPack->WayAlong(*this, jetPack->bigJumpForce);
    foretoldDirection = ArcDirection;
    const std::chrono::duration<double> taken = Watch::now() - start;
    nextForetelling = now + std::max(LeastWait, taken.count() * WaitForEachSecond);
}

void ArcTeleporter::CountStuckOpening() {
    if (std::exchange(isOpeningCounted, true))
        return;
    if (const int left = OpeningsUntilReset - ++resetPositionCounter; left > 0)
        return RigTravel::TellPlayer(*rig, LocalizationManager::GetText("Press") + std::to_string(left) +
                                               LocalizationManager::GetText("resetPos"));
    resetPositionCounter = 0;
    Arrive(rig->backupJumpPosition);
    if (SoundManager::instance)
        SoundManager::instance->PlayTeleported();
}
