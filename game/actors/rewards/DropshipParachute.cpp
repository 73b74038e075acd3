/*
 * Takes a crate from its fall to its reward. `OnFirstFrame` settles one that a map has placed; any
 * other sinks by `Fall` on each peer until it finds ground, and `Land` then restarts `age`, the
 * one clock behind free fall, parachute and time on the ground. The owner sends the others the
 * place of landing. When the crate dies or its time is up the owner destroys it, after
 * `SpawnReward` in the case of a death.
 */
#include "game/actors/rewards/DropshipParachute.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/panels/Text.h"
#include "engine/physics/Physics.h"
#include "game/actors/AskLessons.h"
#include "game/actors/AskMatch.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/language/Filled.h"

namespace {

// In seconds.
constexpr float Unfolding = 0.4f, Collapsing = 1.2f;
/// One that has found no ground by then never will.
constexpr float LongestFall = 60;
/// Metres a second.
constexpr float SinkingSpeed = 7;

std::optional<Hit> GroundBelowCrate(Vector3 place, float depth) {
    // Starting half a metre up lets a crate that touches the ground, or has sunk in slightly,
    // still find it. `depth` counts from the crate itself.
    return physics->Ray(place + Vector3::Up * 0.5f, -Vector3::Up, 0.5f + depth,
                        LayersNamed({"Ground", "Default", "Minerals"}), Triggers::Skip);
}

/// Away from the rocks around the place of landing: the sand at their feet, which is only seen, would bury
/// it.
Vector3 AwayFromRocks(Vector3 place) {
    constexpr float AnyDepth = 1000, Clearance = 3, Steepest = 0.6f, Turn = 45;
    const auto ground = GroundBelowCrate(place, AnyDepth);
    Vector3 away;
    // Eight directions are tried, and each rock pushes the opposite way. One rock ahead gives a
    // push straight back; one ahead and one behind cancel out.
    for (float degrees = 0; ground && degrees < 360; degrees += Turn) {
        const Vector3 direction = Quaternion::Euler(0, degrees, 0) * Vector3::Forward;
        const auto rock = physics->Ray(ground->point + Vector3::Up, direction, Clearance,
                                       LayersNamed({"Ground", "Default"}), Triggers::Skip);
        // The normal's height is 1 on level ground and 0 at a wall, so below 0.6 means steeper
        // than about 53 degrees. Gentle slopes don't push.
        if (rock && rock->normal.y < Steepest)
            away -= direction;
    }
    return away;
}

/// Metres a second, away also from the structures below: inside one, no shot would reach the loot.
Vector3 DriftClear(Vector3 place) {
    constexpr float Clearance = 3.5f, Speed = 3;
    Vector3 away = AwayFromRocks(place);
    for (const Ref<ZelvorActor>& actor : livingActors->All()) {
        const Vector3 gap = (place - actor->transform.Position()).Flat();
        // Straight above a structure's centre there is no direction to flee in, so the crate goes
        // right.
        if (actor->actorType == ZelvorActor::ActorType::Structure && gap.Length() < Clearance)
            away += gap.Length() > 0.1f ? gap.Normalized() : Vector3::Right;
    }
    // The drift has the same speed however many obstacles push, and there is none where they
    // nearly cancel out.
    return away.Length() > 0.1f ? away.Normalized() * Speed : Vector3();
}

}  // namespace

void DropshipParachute::Describe(ClassOf<DropshipParachute>& it) {
    it.Inherits<ZelvorActor>();
    it.Field("parachute", &DropshipParachute::parachute);
    it.Field("reward", &DropshipParachute::reward);
    it.Field("landingEffect", &DropshipParachute::landingEffect);
    it.Field("openingEffect", &DropshipParachute::openingEffect);
    it.Field("force", &DropshipParachute::force);
    it.Field("freeFall", &DropshipParachute::freeFall);
    it.Field("predefinedRewards", &DropshipParachute::predefinedRewards);
    it.Field("landed", &DropshipParachute::landed);
    it.Field("despawnTimer", &DropshipParachute::despawnTimer);
    it.Field("timeText", &DropshipParachute::timeText);
    it.Remote("NetworkCrateAt", &DropshipParachute::NetworkCrateAt, From::Owner);
}

void DropshipParachute::OnFirstFrame() {
    const bool hangs = Loot::Hangs(predefinedRewards);
    // `landed` must be set before the first frame, or the crate falls like one from a ship.
    if (landed || hangs)
        StandWherePlaced(hangs);
    DeathEvent.Add(*this, [this] {
        Create(*openingEffect, {.position = transform.Position() + Vector3::Up * 0.5f});
        AskLessons::NoteOpened(*this, lastAttacker);
    });
}

void DropshipParachute::StandWherePlaced(bool hangs) {
    constexpr float AnyDepth = 1000;
    landed = true;
    // Starts the clock with the collapse already over, so no parachute is seen. As it isn't 0,
    // `NetworkCrateAt` also won't take this for a fresh landing and play the effect.
    age = Collapsing;
    // The others may still be building the map.
    if (const auto ground =
            !hangs && IsMine() ? GroundBelowCrate(transform.Position(), AnyDepth) : std::nullopt)
        Call(To::All, &DropshipParachute::NetworkCrateAt, ground->point, age, true);
    AskLessons::NoteLandedCrate(object);
}

bool DropshipParachute::AcceptsHitFrom(Ref<ZelvorActor> attacker) {
    // Each hit is accepted; the attacker is kept for the lesson that is noted when the crate
    // bursts.
    lastAttacker = attacker;
    return true;
}

void DropshipParachute::OnFrame() {
    age += FrameTime();
    if (!landed)
        Fall();
    // With `freeFall` at 1.3, the parachute unfolds between 1.3 and 1.7 seconds of falling. On the
    // ground it collapses over the first 1.2.
    const float spread = landed ? 1 - Eased(Ease::In, Clamp01(age / Collapsing))
                                : Eased(Ease::Out, Clamp01((age - freeFall) / Unfolding));
    parachute->SetActive(spread > 0);
    // It unfolds sideways at full height, but collapses downwards at full width.
    parachute->transform.SetLocalScale(landed ? Vector3{1, spread, 1} : Vector3{spread, 1, spread});
    ShowTimeLeft();
    if (!IsMine())
        return;
    // Has to come before the destruction below, as the reward takes its place and its contents
    // from this crate.
    if (IsDead)
        SpawnReward();
    if (IsDead || (landed ? despawnTimer > 0 && age > despawnTimer : age > LongestFall))
        network->Destroy(object);
}

void DropshipParachute::Fall() {
    const Vector3 place = transform.Position();
    // In free fall the speed follows from `age` alone and isn't summed up over frames. Once the
    // parachute opens, the crate sinks at a steady 7 metres a second.
    const Vector3 velocity = age < freeFall ? transform.Forward().Flat() * force + physics->Gravity() * age
                                            : DriftClear(place) - Vector3::Up * SinkingSpeed;
    const Vector3 step = velocity * FrameTime();
    // Looks exactly as far down as this frame would carry the crate: 0.14 metres at 7 metres a
    // second and 0.02 seconds.
    const auto ground = GroundBelowCrate(place, -step.y);
    transform.SetPosition(ground ? ground->point : place + step);
    if (!ground)
        return;
    Land();
    // The 0 seconds mark a landing that has just happened, so that the receivers run `Land` as
    // well.
    if (IsMine())
        Call(To::Others, &DropshipParachute::NetworkCrateAt, transform.Position(), 0, true);
}

void DropshipParachute::Land() {
    // A peer may land by its own fall and then hear of it from the owner; the second time must not
    // restart the clock or repeat the effect.
    if (std::exchange(landed, true))
        return;
    age = 0;
    Create(*landingEffect, {.position = transform.Position(), .rotation = Quaternion::Look(Vector3::Up)});
    AskLessons::NoteLandedCrate(object);
}

void DropshipParachute::ShowTimeLeft() const {
    const bool isEnding = landed && despawnTimer > 0;
    timeText->object.SetActive(isEnding);
    // Rounded up, so 24.2 seconds left are shown as 25, and 0 appears only when the time is over.
    if (isEnding)
        timeText->SetText(
            Filled("Seconds", std::to_string(int(std::ceil(std::max(despawnTimer - age, 0.0f))))));
}

void DropshipParachute::TellNewcomer(int player) {
    ZelvorActor::TellNewcomer(player);
    Call(Receivers::Player(player), &DropshipParachute::NetworkCrateAt, transform.Position(), age, landed);
}

void DropshipParachute::NetworkCrateAt(Vector3 place, float seconds, bool hasLanded) {
    if (!place.IsFinite() || !std::isfinite(seconds))
        return;
    transform.SetPosition(place);
    if (hasLanded && seconds == 0)
        Land();
    landed = hasLanded;
    // The clock never runs back here: with 3 seconds on this peer and 2 received, 3 stays.
    age = std::max(age, seconds);
}

bool DropshipParachute::Heals() const {
    return !IsDead &&
           (predefinedRewards.empty() || Loot::FromText(predefinedRewards).kind == Loot::Kind::Health);
}

Loot DropshipParachute::LootFor(Ref<ZelvorCharacter> opener) const {
    if (!predefinedRewards.empty())
        return Loot::FromText(predefinedRewards);
    // An opener at 0.49 of their health is sure of health, while one at exactly 0.5 gets a draw.
    // Contents set by the map have already been returned above.
    const bool isHurt = opener && !opener->IsDead && opener->HealthShare() < HurtShare;
    return isHurt ? Loot{.kind = Loot::Kind::Health} : Loot::Draw(odds, AskMatch::LastLootKind());
}

void DropshipParachute::SpawnReward() {
    const Ref<ZelvorCharacter> opener = ZelvorCharacter::Find(KilledById);
    Loot loot = LootFor(opener);
    const bool lacksTemplate = loot.TemplateName().empty();
    // A unit needs a human opener and a template, and a weapon needs a template. Without them the
    // crate gives minerals instead.
    if ((loot.kind == Loot::Kind::Unit && (!opener || opener->isBot || lacksTemplate)) ||
        (loot.kind == Loot::Kind::Weapon && lacksTemplate))
        loot.kind = Loot::Kind::Minerals;
    loot.opener = KilledById;
    // Comes after the change to minerals, so that the kind noted for later draws is the one really
    // given.
    AskMatch::NoteLootKind(static_cast<int>(loot.kind));
    if (network->Room().IsMaster())
        network->Create(reward->Name(), transform.Position() + Vector3::Up * 1.2f, Quaternion(),
                        OwnedBy::Room, loot.ToData());
}
