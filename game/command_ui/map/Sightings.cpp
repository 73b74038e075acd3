/*
 * Turns the actors and bases of the running match into blips for whoever draws them. BlipOf joins
 * the icon from IconOf, a colour by team and the place from PlaceOf; Others gives the actors that
 * are worth passing to it. In a match with bases Others leaves out the gates, which Bases lists
 * with their state and letter, so that they don't show twice. Places are those of the world seen
 * from above; turning and clipping are left to the caller.
 */
#include "game/command_ui/map/Sightings.h"

#include <algorithm>

#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/match/modes/BasesMode.h"
#include "game/match/modes/objects/GateTeamVisualizer.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/units/Targets.h"

namespace Sightings {

namespace {

using Kind = ZelvorActor::ActorNameId;
using Type = ZelvorActor::ActorType;

/// Empty for what is a mere dot or square.
std::string IconOf(const ZelvorActor& actor) {
    // Asked first, so that only a deserted tank or mech has its own icon; a manned one goes
    // through the switch like other actors.
    if (AwaitsDriver(actor))
        return actor.actorNameId == Kind::Mech ? "mech" : "tank";
    switch (actor.actorNameId) {
        case Kind::WarpGate:
            return "flag";
        case Kind::Bunker:
            return "bunker";
        case Kind::Spawner:
            return "alien";
        case Kind::Tower:
            return "";
        default:
            // The order decides: a landmark is a beacon whatever its type.
            return actor.isLandmark                  ? "beacon"
                   : actor.actorType == Type::Player ? "player"
                   : actor.actorType == Type::Reward ? "star"
                                                     : "";
    }
}

/// Supply crates are worth a way, and heal; what falls out of them lies beside the player.
bool IsLoot(const ZelvorActor& actor) {
    // The parachute tells a crate from its contents: a reward that has one stays in the list.
    return actor.actorType == Type::Reward && !actor.object.Get<DropshipParachute>();
}

}  // namespace

bool AwaitsDriver(const ZelvorActor& actor) {
    return (actor.actorNameId == Kind::Tank || actor.actorNameId == Kind::Mech) && IsDeserted(actor);
}

Blips::Blip Self() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const Transform& eyes = rig.centerEyeAnchor->transform;
    // While climbing is enabled the eyes are not where the body stands, so the avatar gives the
    // place, but the eyes still give the heading.
    const Vector3 place = rig.climbingEnabled ? rig.LocalAvatar->transform.Position() : eyes.Position();
    return {Blips::Blip::Form::Arrow, OnGround(place), "text", "", eyes.Rotation().ToEuler().y};
}

Vector2 PlaceOf(ZelvorActor& actor) {
    // A player without a character or avatar falls back on the actor's own place.
    const auto character = actor.actorType == Type::Player ? actor.object.Get<ZelvorCharacter>() : nullptr;
    return OnGround(
        (character && character->Avatar ? character->Avatar->transform : actor.transform).Position());
}

Blips::Blip BlipOf(ZelvorActor& actor) {
    using enum Blips::Blip::Form;
    const std::string icon = IconOf(actor);
    // The own team comes first, so a reward that belongs to it is "own" and not "warning".
    const char* colour = actor.IsOnLocalTeam()                    ? "own"
                         : actor.actorType == Type::Reward        ? "warning"
                         : actor.teamId == ZelvorActor::AlienTeam ? "alien"
                                                                  : "rival";
    return {!icon.empty()                        ? Icon
            : actor.actorType == Type::Structure ? Square
                                                 : Dot,
            PlaceOf(actor), colour, icon};
}

std::vector<Blips::Blip> Bases() {
    const Ref<BasesMode> mode = MatchMode::Played<BasesMode>();
    std::vector<Blips::Blip> bases;
    for (int gate = 0; mode && gate < std::ssize(mode->stages); ++gate) {
        // Skipped without renumbering: status and letter go by the index of the stage.
        if (!mode->stages[gate]->mainBase)
            continue;
        const auto look = SupremacyIconController::LookOf(GateTeamVisualizer::StatusOf(gate),
                                                          GateTeamVisualizer::IsAttacked(gate));
        const Vector3 place = mode->stages[gate]->mainBase->transform.Position();
        bases.push_back({Blips::Blip::Form::Icon, OnGround(place), look.colour, look.shape, 0,
                         GateTeamVisualizer::LetterOf(gate)});
    }
    return bases;
}

std::vector<Ref<ZelvorActor>> Others() {
    const bool areGatesBases = bool(MatchMode::Played<BasesMode>());
    const Ref<ZelvorActor> self = ZelvorCharacter::Local();
    std::vector<Ref<ZelvorActor>> others = livingActors->All();
    std::erase_if(others, [&](const Ref<ZelvorActor>& actor) {
        return actor == self || IsLoot(*actor) || (areGatesBases && actor->actorNameId == Kind::WarpGate) ||
               actor->actorType == Type::EnergyShield || actor->actorNameId == Kind::AlienSpawnerShield;
    });
    // Actors with icons go last, and so over the dots. Being stable, it keeps the order of
    // livingActors within both groups.
    std::ranges::stable_partition(others,
                                  [](const Ref<ZelvorActor>& actor) { return IconOf(*actor).empty(); });
    return others;
}

}  // namespace Sightings
