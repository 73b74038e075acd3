/*
 * Moves the guide robot and lets it face, shoot and offer to skip. OnFrame does what must be
 * smooth, while Choose decides only now and then where to walk, from the player's feet and gaze,
 * the goal and what the robot would hide. The helpers at the top answer these questions from the
 * player's rig, the fight and the marks of the lesson. Places to stand are sought on the walkable
 * ground of Paths, and the Agent does the walking.
 */
#include "game/tutorials/LessonGuide.h"

#include <cmath>
#include <ranges>

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/content/Templates.h"
#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorActor.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/Lessons.h"
#include "game/units/TalvecAIObjectPool.h"

namespace {

// In metres.
constexpr float Ahead = 6, LostFrom = 22;

// Below the eyes rather than at the middle of the rig, and at the rig's height.
Vector3 PlayersFeet() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    Vector3 feet = rig.centerEyeAnchor->transform.Position();
    feet.y = rig.transform.Position().y;
    return feet;
}

/// Where it doesn't stand before what lies ahead, if there is room.
Vector3 BesideWay(Vector3 place, Vector3 way, float aside = 1.8f) {
    constexpr float Near = 0.8f;
    // The left side is tried first, then the right; only when neither has ground within Near does
    // the place itself have to do.
    const Vector3 left = Quaternion::Euler(0, -90, 0) * way.Flat().Normalized();
    for (const Vector3 side : {left, -left})
        if (const auto ground = Paths::instance->NearestPoint(place + side * aside, Near))
            return *ground;
    return place;
}

Vector3 PlayersGaze() {
    return ZelvorPlayerController::instance->centerEyeAnchor->transform.Forward().Flat().Normalized();
}

/// Whoever only listens looks at it, too.
bool IsPlayerFighting() {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    return hub && hub->waveManager && !hub->waveManager->aliveEnemies.empty();
}

/// Where the player aims in a fight, or else toward what a lesson marks nearby beyond that place; none when
/// nobody there would hide anything.
std::optional<Vector3> SightPast(Vector3 place) {
    constexpr float Nearby = 12;
    if (IsPlayerFighting())
        return PlayersGaze();
    const std::optional<Vector3> marked = Lessons::instance ? Lessons::instance->Goal() : std::nullopt;
    // Without a mark the way has no length, so it can't be longer than the distance to the place,
    // and the answer is none.
    const Vector3 way = marked ? (*marked - PlayersFeet()).Flat() : Vector3::Zero;
    return way.Length() < Nearby && way.Length() > Distance(PlayersFeet(), place)
               ? std::optional(way.Normalized())
               : std::nullopt;
}

/// None unless somebody there would stand before what the player looks at.
std::optional<Vector3> OutOfSights(Vector3 place) {
    // Angles in degrees, lengths in metres. Somebody 3 m away and 10 degrees off the sight is sent
    // to 34 degrees on the same side and 4.5 m away, or else to the other side. Where neither has
    // ground, the answer is none, as if nobody were in the way.
    constexpr float BeforeTheSight = 16, Aside = 34, Nearest = 4.5f, RoomToStand = 0.8f;
    const Vector3 feet = PlayersFeet();
    const std::optional<Vector3> sight = SightPast(place);
    const float off = sight ? SignedAngle(*sight, (place - feet).Flat(), Vector3::Up) : 0;
    if (!sight || std::abs(off) > BeforeTheSight)
        return {};
    const float distance = std::max(Distance(feet, place), Nearest), turn = std::copysign(Aside, off);
    for (const float side : {turn, -turn})
        if (const auto ground = Paths::instance->NearestPoint(
                feet + Quaternion::Euler(0, side, 0) * *sight * distance, RoomToStand))
            return ground;
    return {};
}

}  // namespace

void LessonGuide::Describe(ClassOf<LessonGuide>& it) {
    it.Field("body", &LessonGuide::body);
    it.Field("skipPanel", &LessonGuide::skipPanel);
    it.Method("Skip", &LessonGuide::Skip);
}

void LessonGuide::OnFirstFrame() {
    agent = object.Get<Agent>();
    // Choose sets the speed from this each time; multiplying the agent's own speed would let it
    // grow with every hurry.
    usualSpeed = agent->speed;
}

void LessonGuide::OnFrame() {
    if (!ZelvorPlayerController::instance)
        return;
    if (Game::Current()->clock.Now() >= nextChoice)
        Choose();
    const float speed = agent->Velocity().Length();
    body->Set("Speed", speed);
    constexpr float Standing = 0.3f;
    const bool isFighting = target && !target->IsDead;
    // Only while it stands does it turn by itself. A living target comes before the player.
    if (speed < Standing)
        Face(isFighting ? target->transform.Position() : PlayersFeet());
    body->Set("Aiming", isFighting);
    if (isFighting && Game::Current()->clock.Now() >= nextShot)
        ShootAtTarget();
    // Before the ground on which one builds, it would hide why that can't be done there.
    skipPanel->SetActive(Lessons::instance && Lessons::instance->MaySkip() &&
                         !ZelvorPlayerController::instance->IsPlacing());
    // PlaceSkipPanel uses Lessons::instance without a check, which holds because the panel is
    // active only after the test above.
    if (skipPanel->IsActive())
        PlaceSkipPanel();
}

void LessonGuide::PlaceSkipPanel() const {
    constexpr float Aside = 0.95f, Height = 1.45f;
    const Vector3 feet = PlayersFeet(), way = (transform.Position() - feet).Flat();
    const std::optional<Vector3> marked = Lessons::instance->Goal();
    // The panel goes to the side away from the mark: with the robot to the right of it, as the
    // player sees it, further right, else left. Without a mark it is on the left.
    const bool standsRight = marked && SignedAngle((*marked - feet).Flat(), way, Vector3::Up) > 0;
    const Vector3 right = Cross(Vector3::Up, way).Normalized();
    skipPanel->transform.SetPosition(transform.Position() + right * (standsRight ? Aside : -Aside) +
                                     Vector3::Up * Height);
    // Its body may look elsewhere.
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    skipPanel->transform.SetRotation(
        Quaternion::Look((skipPanel->transform.Position() - eyes.Position()).Flat()));
}

void LessonGuide::Choose() {
    constexpr double Pause = 0.4;
    constexpr float GoodEnough = 2;
    // Set before anything returns, so that each outcome waits for the pause.
    nextChoice = Game::Current()->clock.Now() + Pause;
    const Vector3 feet = PlayersFeet();
    // From more than 22 m away it doesn't walk back but is put near the player.
    if (Distance(feet, transform.Position()) > LostFrom)
        return Catch();
    // Who looks around must not set it running.
    const float distance = Distance(feet, transform.Position());
    const bool hinders = OutOfSights(transform.Position()).has_value();
    // Its back must not fill the view of somebody who runs.
    constexpr float InTheWay = 4.5f, Hurry = 1.8f;
    // It hurries when it hides something, or when it leads to a goal and the player is closer than
    // 4.5 m.
    agent->speed = usualSpeed * (hinders || (goal && distance < InTheWay) ? Hurry : 1);
    const bool isInView = Angle(PlayersGaze(), (transform.Position() - feet).Flat()) < 40;
    // Without a goal it stays where it is while it is in view, between 2 and 8 m away and hides
    // nothing.
    if (!hinders && !goal && isInView && distance < Ahead + GoodEnough && distance > GoodEnough)
        return;
    Vector3 place = PlaceAhead();
    place = OutOfSights(place).value_or(place);
    // A place that has shifted by 2 m or less isn't worth a new way; otherwise each small step of
    // the player would send it off again.
    if (Distance(place, agent->Destination()) > GoodEnough)
        agent->SetDestination(place);
}

// Without a goal, a place 4 m away and 25 degrees to the left of the gaze. With one, it follows
// the way from the player for 6 m: if the first corner is 4 m off and the next 5 m further, 2 m
// are left, and the place is two fifths along the second stretch.
Vector3 LessonGuide::PlaceAhead() const {
    const Vector3 feet = PlayersFeet();
    if (!goal)
        return feet + Quaternion::Euler(0, -25, 0) * PlayersGaze() * (Ahead - 2);
    float left = Ahead;
    Vector3 at = feet;
    // Sought from its end: the player may stand on something from which no way leads.
    const std::vector<Vector3> way = Paths::instance->Find(*goal, feet).corners;
    for (const Vector3& corner : way | std::views::reverse) {
        const float length = Distance(at, corner);
        // As left stays above zero, a stretch that gets here has a length to divide by.
        if (length >= left)
            return BesideWay(at + (corner - at) * (left / length), corner - at);
        left -= length;
        at = corner;
    }
    // There is no room on the goal itself, and whoever has come for it wants to see it.
    constexpr float ClearOfGoal = 2.6f;
    return BesideWay(at, at - feet, ClearOfGoal);
}

// Prefers the place ahead, then the player's feet. With no ground within 4 m of either it stays
// where it is, and Choose tries again while it is too far away.
void LessonGuide::Catch() {
    constexpr float Near = 4;
    if (const auto ground = Paths::instance->NearestPoint(PlaceAhead(), Near))
        agent->Warp(*ground);
    else if (const auto beside = Paths::instance->NearestPoint(PlayersFeet(), Near))
        agent->Warp(*beside);
}

void LessonGuide::Skip() {
    if (Lessons::instance)
        Lessons::instance->SkipStep();
}

// Needs a living target, which OnFrame has checked. The hit counts at once, without a bullet that
// flies: the ray only makes sure that nothing solid lies between muzzle and target.
void LessonGuide::ShootAtTarget() {
    constexpr double BetweenShots = 0.5;
    constexpr int Damage = 20;
    constexpr float Chest = 0.5f, FlashSeconds = 2, BeforeTheGun = 35;
    Skeleton& bones = *body->object.Get<Skeleton>();
    const Vector3 muzzle = bones.Position(bones.Find("Muzzle"));
    const Vector3 way = target->transform.Position() + Vector3::Up * Chest - muzzle;
    // On its way it looks ahead.
    if (Angle(transform.Forward().Flat(), way.Flat()) > BeforeTheGun ||
        physics->Ray(muzzle, way, way.Length(), LayersNamed({"Default", "Ground"}), Triggers::Skip))
        return;
    // Only a shot that is fired starts the wait. One that was barred is tried again in the next
    // frame.
    nextShot = Game::Current()->clock.Now() + BetweenShots;
    body->Trigger("Shoot");
    TalvecAIObjectPool::SpawnEffect(*Template("Droid flash"), muzzle, Quaternion::Look(way), FlashSeconds);
    target->TakeDamage(Damage, DamageType::Bullet, 0, object, object);
}

void LessonGuide::Face(Vector3 place) {
    constexpr float DegreesASecond = 200;
    const Vector3 way = (place - transform.Position()).Flat();
    // So close, a small step would swing the direction about.
    if (way.Length() < 0.5f)
        return;
    const float off = SignedAngle(transform.Forward().Flat(), way, Vector3::Up);
    const float turn = DegreesASecond * FrameTime();
    // Clamped so that it doesn't turn past the place: at 0.02 s a frame it turns by up to 4
    // degrees, and by 3 if only 3 are left.
    transform.TurnInWorld(std::clamp(off, -turn, turn), Vector3::Up);
}
