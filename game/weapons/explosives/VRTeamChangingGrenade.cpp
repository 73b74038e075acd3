#include "game/weapons/explosives/VRTeamChangingGrenade.h"

#include "engine/network/Network.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/effects/AllySwitcher.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/vehicles/VehicleSeats.h"
#include "game/weapons/AskPlayer.h"

namespace {

constexpr int LongControlTech = 8, LongestControlTech = 9;
constexpr float LongControl = 120, LongestControl = 240;

bool CanBeTurned(const ZelvorActor& actor) {
    // The turrets of its pilot's side would shoot at both.
    const Ref<VehicleSeats> seats = actor.object.Get<VehicleSeats>();
    const bool isSteered = seats && seats->Driver();
    return !actor.IsDead && !isSteered &&
           (actor.actorType == ZelvorActor::ActorType::Alien ||
            actor.actorType == ZelvorActor::ActorType::Bot);
}

void TurnTo(ZelvorCharacter& thrower, ZelvorActor& unit, float seconds) {
    if (unit.teamId == thrower.teamId)
        return;
    if (const Ref<AllySwitcher> earlier = unit.object.Get<AllySwitcher>())
        return earlier->RestoreTeams();
    ControllableActor::HandTo(unit, thrower.ownerId);
    unit.object.Add<AllySwitcher>()->ChangeTeams(thrower.teamId, seconds);
}

}  // namespace

void VRTeamChangingGrenade::Describe(ClassOf<VRTeamChangingGrenade>& it) {
    it.Inherits<VRGrenade>();
    it.Field("corruptedTimer", &VRTeamChangingGrenade::corruptedTimer);
    it.Remote("ExplodeNetworkedTeams", &VRTeamChangingGrenade::ExplodeNetworkedTeams, From::Owner);
}

void VRTeamChangingGrenade::Burst(Vector3 place) {
    std::vector<int> caught;
    for (const Ref<Collider>& collider : physics->InSphere(place, blastRadius))
        if (const Ref<ZelvorActor> actor = ZelvorActor::Of(collider->object);
            actor && CanBeTurned(*actor) && std::ranges::count(caught, actor->id) == 0)
            caught.push_back(actor->id);
    // Who has the second has the first too.
    const float seconds = AskPlayer::HasResearched(LongestControlTech) ? LongestControl
                          : AskPlayer::HasResearched(LongControlTech)  ? LongControl
                                                                       : corruptedTimer;
    Call(To::All, &VRTeamChangingGrenade::ExplodeNetworkedTeams, place, seconds, caught);
}

void VRTeamChangingGrenade::ExplodeNetworkedTeams(Vector3 place, float timeToRestore,
                                                  std::vector<int> caught) {
    const Ref<ZelvorCharacter> thrower = AskPlayer::CharacterOf(network->Caller().player);
    if (!Vanish(place) || !thrower || !(timeToRestore > 0))
        return;
    // It has flown on since the last word of its place, and so have they.
    constexpr float Leeway = 10;
    const auto isCaught = [&](const ZelvorActor& unit) {
        return CanBeTurned(unit) &&
               (unit.transform.Position() - place).Flat().Length() < blastRadius + Leeway;
    };
    for (const int id : caught)
        if (const Ref<ZelvorActor> unit = ZelvorActor::Find(id); unit && isCaught(*unit))
            TurnTo(*thrower, *unit, std::min(timeToRestore, std::max(LongestControl, corruptedTimer)));
}
