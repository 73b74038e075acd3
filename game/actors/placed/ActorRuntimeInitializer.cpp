/*
 * Copies the name, neutrality and team from a networked object's creation data onto the object,
 * its actor and its teleport. On the first frame it also gives a warp gate its invincible health,
 * if the settings ask for that.
 */
#include "game/actors/placed/ActorRuntimeInitializer.h"

#include "game/actors/ZelvorActor.h"
#include "game/actors/structures/WarpExtractorController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/movement/TeleportSnapPoint.h"

void ActorRuntimeInitializer::Describe(ClassOf<ActorRuntimeInitializer>& it) {
    it.RunsAfter<WarpExtractorController>();
    it.Field("actor", &ActorRuntimeInitializer::actor);
    it.Field("teleport", &ActorRuntimeInitializer::teleport);
}

void ActorRuntimeInitializer::OnNetworkCreated(const ValueList& data) {
    // Nothing is changed unless three values are there and each has its expected type, so an
    // object never ends up with a name but no team.
    if (data.size() < 3)
        return;
    const auto* name = std::get_if<std::string>(&data[0]);
    const auto* isNeutral = std::get_if<bool>(&data[1]);
    const auto* team = std::get_if<int>(&data[2]);
    if (!name || !isNeutral || !team)
        return;
    object.SetName(*name);
    if (actor)
        actor->teamId = *team;
    if (teleport) {
        teleport->NeutralStructure = *isNeutral;
        teleport->Team = *team;
    }
}

void ActorRuntimeInitializer::OnFirstFrame() {
    constexpr int Invincible = 100'000'000;
    if (actor && actor->actorNameId == ZelvorActor::ActorNameId::WarpGate &&
        AppSettings::instance->invincible)
        actor->CurrentHealth = actor->StartingHealth = Invincible;
}
