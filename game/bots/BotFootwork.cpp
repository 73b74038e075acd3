/*
 * Moves the bot in ways that its path finding doesn't. In each frame the bot may sidestep while it
 * shoots, or look about while it waits; the two exclude each other, since one needs combat and the
 * other its absence. Cover is apart from that: a hit may start it, and the mind's evasion then
 * does the running. While the bot evades, ShootsFromHere says no, so the sidestep can't pull
 * against the run.
 */
#include "game/bots/BotFootwork.h"

#include "engine/paths/Agent.h"
#include "engine/paths/Paths.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/bots/BotController.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/Targets.h"
#include "game/units/UnitAttacks.h"
#include "game/units/UnitMovement.h"

void BotFootwork::Describe(ClassOf<BotFootwork>& it) {
    it.Field("speed", &BotFootwork::speed);
    it.Field("shortestStep", &BotFootwork::shortestStep);
    it.Field("longestStep", &BotFootwork::longestStep);
    it.Field("nearest", &BotFootwork::nearest);
}

void BotFootwork::OnFirstFrame() {
    bot = object.Get<BotController>();
    bot->myCharacter->DamageEvent.Add(*this, &BotFootwork::OnHit);
}

void BotFootwork::OnFrame() {
    constexpr float Acceleration = 16, Blocked = 0.3f;
    if (!IsMine())
        return;
    if (IsWaiting())
        LookAbout();
    const bool shoots = ShootsFromHere();
    // The order matters: ChangeStep uses CurrentTarget unasked, and ShootsFromHere has made sure
    // of it. The time starts at 0, so the first frame of shooting picks a step at once.
    if (shoots && (stepSeconds -= FrameTime()) <= 0)
        ChangeStep();
    // At a speed of 3 m/s, a full turn from one side to the other takes about 0.4 s. When the
    // shooting ends, the pace drops to nothing without slowing down first.
    pace = shoots ? MoveToward(pace, wantedPace, Acceleration * FrameTime()) : Vector3{};
    if (!shoots || pace.Length() < 0.1f)
        return;
    Agent& agent = *bot->botTalvec->m_NavMeshAgent;
    const Vector3 before = agent.Position(), step = pace * FrameTime();
    agent.Move(step);
    // The agent gained less than 30 percent of the step, as at a wall: of 5 cm wanted, less than
    // 1.5. The time is then cut short, and the next frame of shooting steps to the other side.
    if (Distance(before, agent.Position()) < Blocked * step.Length())
        stepSeconds = 0;
}

bool BotFootwork::ShootsFromHere() const {
    const TalvecAISystem& mind = *bot->botTalvec;
    // A bot that is still walking somewhere is left to its movement, or both would push the same
    // agent.
    return mind.IsOn() && mind.MayAct() && mind.IsInCombat() && mind.CurrentTarget && !mind.evading &&
           !mind.TargetObstructed && mind.attacks->IsInReach() &&
           (mind.movement->HasArrived() || !mind.movement->IsMoving());
}

void BotFootwork::ChangeStep() {
    constexpr float Advance = 0.6f;
    const Vector3 way = (bot->botTalvec->CurrentTarget->transform.Position() - transform.Position()).Flat();
    const Vector3 ahead = way.Normalized(), right = Cross(Vector3::Up, ahead);
    goesRight = !goesRight;
    // The sum is brought back to the full speed whatever the mix. Nearer than nearest, at 3 m/s,
    // the bot goes about 2.6 m/s sideways and 1.5 m/s back.
    wantedPace = (right * (goesRight ? 1.0f : -1.0f) +
                  ahead * (way.Length() > nearest ? dice->Float(0, Advance) : -Advance))
                     .Normalized() *
                 speed;
    stepSeconds = dice->Float(shortestStep, longestStep);
}

// ---- Between fights

bool BotFootwork::IsWaiting() const {
    const TalvecAISystem& mind = *bot->botTalvec;
    return mind.IsOn() && mind.MayAct() && !mind.IsInCombat() && !mind.movement->IsMoving() &&
           mind.movement->HasArrived();
}

void BotFootwork::LookAbout() {
    constexpr float ShortestLook = 0.8f, LongestLook = 2, DegreesASecond = 150;
    if ((lookSeconds -= FrameTime()) <= 0) {
        lookSeconds = dice->Float(ShortestLook, LongestLook);
        view = FindView();
    }
    Transform& body = bot->botTalvec->transform;
    // Half a turn takes 1.2 s, so a look of 0.8 s can end before the bot faces its view, and the
    // next one starts from there.
    body.SetRotation(TurnToward(body.Rotation(), Quaternion::Look(view), DegreesASecond * FrameTime()));
}

Vector3 BotFootwork::FindView() const {
    constexpr int Tries = 4;
    constexpr float Chest = 1.3f, FarEnough = 40;
    float furthest = 0;
    Vector3 best = transform.Forward().Flat().Normalized();
    for (int i = 0; i < Tries; ++i) {
        const Vector3 way = Quaternion::Euler(0, dice->Float(0, 360), 0) * Vector3::Forward;
        const std::optional<Hit> wall = physics->Ray(transform.Position() + Vector3::Up * Chest, way,
                                                     FarEnough, LayersForRays, Triggers::Skip);
        // A ray that meets nothing counts as 40 m, which no later one can beat, so the first open
        // way wins. If no ray gets any distance, the bot keeps looking ahead.
        if (const float distance = wall ? wall->distance : FarEnough; distance > furthest) {
            furthest = distance;
            best = way;
        }
    }
    return best;
}

// ---- Cover

void BotFootwork::OnHit() {
    constexpr float TooNearToTurn = 10, HiddenSeconds = 3.5f, SecondsInTheOpen = 6, Hurt = 0.8f;
    const Ref<ZelvorActor> attacker = ZelvorActor::Of(bot->myCharacter->LastHitBy);
    const double now = Game::Current()->clock.Now();
    const Ref<ZelvorActor> target = bot->botTalvec->GetCurrentTargetActor();
    const bool isHurt = bot->myCharacter->HealthShare() < Hurt;
    // Fire from the bot's own target sends it to cover only once it is hurt, since it is fighting
    // that one already. Without a target it doesn't hide at all.
    if (!IsMine() || bot->myCharacter->IsDead || !attacker || !target || (attacker == target && !isHurt) ||
        now < nextCover)
        return;
    // The time is booked before the search, so a hit from too near, or one without cover around,
    // uses it up too. It runs from the hit: after 3.5 s of hiding, 2.5 s are left in which no hit
    // sends the bot off again.
    nextCover = now + SecondsInTheOpen;
    const Vector3 muzzle = AimPointOf(*attacker);
    if (!isHurt && Distance(muzzle, transform.Position()) < TooNearToTurn)
        return;
    if (const std::optional<Vector3> cover = FindCover(muzzle))
        bot->botTalvec->TalvecBehaviorsComponent->EvasionState(*cover, HiddenSeconds);
}

std::optional<Vector3> BotFootwork::FindCover(Vector3 from) const {
    constexpr float Chest = 1.3f, Turn = 30;
    const Vector3 here = transform.Position();
    // The rings are tried from the inside out, with twelve directions each, so at most 48 places.
    // The first that fits is taken, which keeps the run short.
    for (const float distance : {2.5f, 5.0f, 8.0f, 12.0f})
        for (float turn = 0; turn < 360; turn += Turn) {
            const Vector3 wanted = here + Quaternion::Euler(0, turn, 0) * Vector3::Forward * distance;
            const std::optional<Vector3> ground = Paths::instance->NearestPoint(wanted, 1);
            // The place needs ground near it and a straight way there from the bot, without a
            // detour that would keep it under fire.
            if (!ground || Paths::instance->Ray(here, *ground))
                continue;
            const Vector3 way = *ground + Vector3::Up * Chest - from;
            // The ray ends at chest height over the place, so what it meets stands between the
            // two, and nothing behind the place counts.
            if (physics->Ray(from, way.Normalized(), way.Length(), LayersForRays, Triggers::Skip))
                return ground;
        }
    return {};
}
