#include "game/weapons/explosives/VRTeamChangingGrenade.h"

#include "engine/network/Network.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/effects/AllySwitcher.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/weapons/AskPlayer.h"

namespace {

constexpr int LongControlTech = 8, LongestControlTech = 9;
constexpr float LongControl = 120, LongestControl = 240;

bool CanBeTurned(const ZelvorActor& actor) {
    return !actor.IsDead && (actor.actorType == ZelvorActor::ActorType::Alien ||
                             actor.actorType == ZelvorActor::ActorType::Bot);
}

void TurnTo(ZelvorCharacter& thrower, ZelvorActor& unit, float seconds) {
    if (unit.teamId == thrower.teamId)
        return;
    if (const Ref<AllySwitcher> earlier = unit.object.Get<AllySwitcher>())
        return earlier->RestoreTeams();
    Ref<ControllableActor> orders = unit.object.Get<ControllableActor>();
    if (!orders)
        orders = unit.object.Add<ControllableActor>();
    orders->controlledById = thrower.ownerId;
    orders->controlledBy = thrower;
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
    const float seconds = AskPlayer::HasResearched(LongControlTech)      ? LongControl
                          : AskPlayer::HasResearched(LongestControlTech) ? LongestControl
                                                                         : corruptedTimer;
    Call(To::All, &VRTeamChangingGrenade::ExplodeNetworkedTeams, place, seconds, caught);
}

void VRTeamChangingGrenade::ExplodeNetworkedTeams(Vector3 place, float timeToRestore,
                                                  std::vector<int> caught) {
    const Ref<ZelvorCharacter> thrower = AskPlayer::CharacterOf(network->Caller().player);
    if (!Vanish(place) || !thrower || !(timeToRestore > 0))
        return;
    for (const int id : caught)
        if (const Ref<ZelvorActor> unit = ZelvorActor::Find(id); unit && CanBeTurned(*unit))
            TurnTo(*thrower, *unit, std::min(timeToRestore, std::max(LongestControl, corruptedTimer)));
}
