/*
 * Finds targets for a structure and steers its aim at them. Once the match runs, OnFrame counts
 * down to a scan, BeginScan lists the candidates, GoOnScanning tests them over one or more frames,
 * and EndScan stores the result and calls Engage. While a scan goes on, the old target stays in
 * use and the aim follows it, unless it dies.
 */
#include "game/actors/turrets/DefenceStructure.h"

#include "engine/animation/TurretAim.h"
#include "engine/maths/Numbers.h"
#include "engine/physics/Collider.h"
#include "game/actors/AskMatch.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/turrets/LineOfFire.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"

void DefenceStructure::Describe(ClassOf<DefenceStructure>& it) {
    it.Inherits<ZelvorStructure>();
    it.Field("damage", &DefenceStructure::damage);
    it.Field("detectionFrequency", &DefenceStructure::detectionFrequency);
    it.Field("detectionRadius", &DefenceStructure::detectionRadius);
    it.Field("eye", &DefenceStructure::eye);
}

void DefenceStructure::OnCreated() {
    ZelvorStructure::OnCreated();
    despawnOnDeath = true;
    aim = object.Get<TurretAim>();
}

void DefenceStructure::OnFirstFrame() {
    // By the golden ratio, those that were made in one frame never scan in one.
    counter = detectionFrequency * ::Repeat(float(id % 1024) * 0.618f, 1);
    if (ModeNow().areGatesSpared)
        targetValues[ActorNameId::WarpGate] = -1;
    // The builder tells everybody the team a moment later.
    if (AppSettings::instance->IsPlayingInVersusMode())
        Delay(ZelvorCharacter::Local() ? 0.3f : 2, &ZelvorStructure::SetEnemySkinPvP);
}

void DefenceStructure::OnFrame() {
    if (IsDead || !structureActive || (target && target->IsDead))
        target = nullptr;
    if (target)
        aim->point = target->GetPreferredTargetPoint();
    if (IsDead || !structureActive || AskMatch::IsBeforeStart())
        return;
    counter -= FrameTime();
    if (counter <= 0 && !isScanning) {
        // Carries the overshoot over to hold the rhythm: at an interval of 1, -0.02 becomes 0.98.
        // After a scan that outlasted its interval, -1.5 becomes 0 and not -0.5, so missed scans
        // are not made up for.
        counter = std::max(counter + detectionFrequency, 0.0f);
        BeginScan();
    }
    if (isScanning)
        GoOnScanning();
}

void DefenceStructure::BeginScan() {
    isScanning = true;
    unseen = livingActors->OthersWithin(teamId, transform.Position(), detectionRadius);
    // Those in reach go first, otherwise in the order they came. The reversal then puts the first
    // at the back, where pop_back takes it off cheaply.
    std::ranges::stable_partition(unseen, [&](const Ref<ZelvorActor>& other) { return IsInReach(*other); });
    std::ranges::reverse(unseen);
}

void DefenceStructure::GoOnScanning() {
    // Behind a wall may stand a hundred enemies, and each look is a ray through the whole battle.
    constexpr int LooksAFrame = 8;
    for (int looks = 0; !unseen.empty(); unseen.pop_back()) {
        const Ref<ZelvorActor> other = unseen.back();
        if (!other || other->IsDead || !IsEnemy(*other))
            continue;
        const Vector3 point = other->GetPreferredTargetPoint();
        if (!IsWanted(point) || !CanAimAt(point))
            continue;
        // Just candidates that need a ray count. The ninth returns before pop_back runs, so it
        // stays at the back and is looked at first when the scan goes on.
        if (looks++ == LooksAFrame)
            return;
        if (Sees(point))
            return EndScan(other);
    }
    EndScan(nullptr);
}

void DefenceStructure::EndScan(Ref<ZelvorActor> found) {
    isScanning = false;
    unseen.clear();
    target = found;
    aim->point.reset();
    if (target)
        aim->point = target->GetPreferredTargetPoint();
    Engage();
}

bool DefenceStructure::IsEnemy(const ZelvorActor& other) const {
    const auto value = targetValues.find(other.actorNameId);
    // Teams are not compared here: BeginScan asks for others than teamId, and Sees compares for
    // itself. A type that is missing from targetValues counts as an enemy, and so does a value of
    // 0; -1 rules it out.
    return other.teamId >= 0 && other.actorType != ActorType::Reward && !other.isInVehicle &&
           (value == targetValues.end() || value->second > -1);
}

bool DefenceStructure::CanAimAt(Vector3 point) const {
    const Vector3 way = transform.DirectionToLocal(point - transform.PointToWorld(eye));
    const float heading = SignedAngle(Vector3::Forward, way.Flat(), Vector3::Up);
    // Level is 0 and straight up is 90: a way of (0, 1, 1) lies 45 degrees from up, so it rises
    // 45.
    const float rise = 90 - Angle(way, Vector3::Up);
    return heading >= aim->leftLimit && heading <= aim->rightLimit && rise >= aim->lowLimit &&
           rise <= aim->highLimit;
}

bool DefenceStructure::Sees(Vector3 point) {
    const Vector3 from = transform.PointToWorld(eye);
    const auto hit = FirstInLineOfFire(from, (point - from).Normalized(), Distance(from, point), *this);
    if (!hit)
        return true;
    // One enemy before another is as good a thing to hit.
    const Ref<ZelvorActor> inTheWay = ZelvorActor::Of(hit->collider->object);
    return inTheWay && inTheWay->teamId != teamId && IsEnemy(*inTheWay);
}
