/*
 * Connects the stages of a map with the networked objects that have arrived in the room. `Wire`
 * finds these by name, fills `targets` stage by stage and hands bases and lanes to the stages and
 * the wave director. Then `WireMode` reads `targets` to set up whichever mode components sit on
 * the hub. `HoldModes` has to run before the modes' first frames, and `Wire` after the stages are
 * built and the objects are there, because its last step turns the held modes on again.
 */
#include <map>

#include "engine/network/NetworkView.h"
#include "engine/objects/Find.h"
#include "engine/rooms/Views.h"
#include "game/foundation/scripts/AutoDestroy.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerCTF.h"
#include "game/match/modes/GameControllerConquer.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/MapStages.h"

namespace {

/// Only the master can have made them, so no guest slips one in. Hidden ones too.
std::map<std::string, Ref<SceneObject>> RoomObjectsByName() {
    // When two objects bear the same name, the first one found stays, since `try_emplace` leaves
    // an entry that is there.
    std::map<std::string, Ref<SceneObject>> found;
    for (const Ref<NetworkView>& view : FindAll<NetworkView>(Inactive::Include))
        if (view->Owner() == 0 && !IsFromScene(view->id))
            found.try_emplace(view->object.Name(), view->object);
    return found;
}

// With no target yet and bases A, B and C, A becomes the main target, and B and C the secondary
// ones. If the director has a target already, it keeps that, and the whole list is secondary.
void GiveTargets(WaveManager& director, const std::vector<Ref<SceneObject>>& targets) {
    std::vector<Ref<SceneObject>> others;
    for (const Ref<SceneObject>& target : targets)
        if (director.target)
            others.push_back(target);
        else
            director.target = target;
    // Without others, the secondary targets that the director has stay as they are.
    if (!others.empty())
        director.secondaryTargets = others;
}

// Each base needs a `ZelvorActor`, whose team picks the side. Bases of teams other than 0 and 1
// are passed over, and of two bases of one team the later counts.
void GiveSides(GameControllerCTF& mode, const std::vector<Ref<SceneObject>>& bases) {
    for (const Ref<SceneObject>& base : bases) {
        const int team = base->Get<ZelvorActor>()->teamId;
        if (team != 0 && team != 1)
            continue;
        (team == 0 ? mode.TeamABase : mode.TeamBBase) = base;
        // Players can snap to this point by team from now on, as it is no longer neutral. A base
        // without such a point still counts as its side's base.
        if (const Ref<TeleportSnapPoint> point = base->GetBelow<TeleportSnapPoint>()) {
            point->NeutralStructure = false;
            point->Team = team;
        }
    }
}

}  // namespace

void MapStages::HoldModes() {
    for (const Ref<Component>& part : GameControllerBase::instance->object.Components())
        if (part->IsEnabled() && (Cast<MatchMode>(*part) || Cast<GameControllerCTF>(*part))) {
            // Just those that were enabled are noted, so `Wire` doesn't turn on a mode that was
            // off before.
            part->SetEnabled(false);
            heldModes.push_back(part);
        }
}

void MapStages::Wire(const MapRecords::World& map, Ref<SceneObject> protectedActor) {
    GameControllerBase& hub = *GameControllerBase::instance;
    WaveManager& director = *hub.waveManager;
    // Looking up a name with `[]` gives an empty reference if nothing of that name has arrived. So
    // a missing base is skipped below, and a lane without its target gets none.
    std::map<std::string, Ref<SceneObject>> arrived = RoomObjectsByName();
    // Starts afresh, so a second call doesn't add the same bases again. The lists run parallel to
    // `stages`, and `map.stages` must have at least as many entries.
    targets.assign(stages.size(), {});
    for (std::size_t number = 0; number < stages.size(); ++number) {
        StageConfig& stage = *stages[number];
        const MapRecords::WorldStage& record = map.stages[number];
        for (const MapRecords::WorldActor& target : record.Targets)
            if (const Ref<SceneObject> base = arrived[target.UID])
                targets[number].push_back(stage.mainBase = base);
        // Record and stage can differ in their number of lanes, for instance when a local stage
        // has replaced the map's; the shorter list sets the limit.
        for (std::size_t lane = 0; lane < std::min(record.AttackGroups.size(), stage.attackGroups.size());
             ++lane)
            stage.attackGroups[lane].preferredTarget =
                arrived[record.AttackGroups[lane].PreferedTargetActorUID];
        // Comes after the preferred targets are filled in, so that the director's lanes have them
        // too. A stage without lanes leaves those of an earlier one.
        if (!stage.attackGroups.empty())
            director.attackGroups = stage.attackGroups;
    }
    // Gives the director its target, so it has to come before the listeners are refreshed and
    // before the main objective falls back to that target.
    WireMode(map, protectedActor);
    director.RefreshTargetListeners();
    if (!hub.MainObjective)
        hub.MainObjective = director.target;
    // Last, so that no mode starts with half of its objects. The exchange empties `heldModes`, and
    // another call turns nothing on twice.
    for (const Ref<Component>& mode : std::exchange(heldModes, {}))
        mode->SetEnabled(true);
}

void MapStages::WireMode(const MapRecords::World& map, Ref<SceneObject> protectedActor) const {
    const ModeTraits& mode = ModeNow();
    const SceneObject& hub = GameControllerBase::instance->object;
    WaveManager& director = *GameControllerBase::instance->waveManager;

    for (std::size_t number = 0; number < targets.size(); ++number) {
        // Where there are stages, only the mode knows which bases count.
        if (number == 0 || !(mode.isStaged || mode.isForBases))
            GiveTargets(director, targets[number]);
        if (mode.isForRivalGate)
            GiveSides(*hub.Get<GameControllerCTF>(), targets[number]);
        for (const Ref<SceneObject>& base : targets[number]) {
            // A base with a timer must not vanish in the middle of the match, so the component is
            // turned off and its waiting self-destruction cancelled.
            if (const Ref<AutoDestroy> timer = base->Get<AutoDestroy>()) {
                timer->SetEnabled(false);
                timer->CancelDelays(&AutoDestroy::SelfDestruct);
            }
        }
    }

    // Cuts off the stages behind those with bases: with five stages and a count of 3, the modes
    // get numbers 0 to 2. The count must not exceed `stages.size()`.
    const std::vector<Ref<StageConfig>> played(stages.begin(),
                                               stages.begin() + std::ptrdiff_t(StagesWithBases(map)));
    for (const Ref<MatchMode>& staged : hub.GetAll<MatchMode>())
        if (!played.empty())
            staged->stages = played;
    // Without an actor to protect, the component keeps what it has.
    if (const Ref<GameControllerProtect> protect = hub.Get<GameControllerProtect>();
        protect && protectedActor) {
        protect->actorToProtect = protectedActor;
        protect->isEscort =
            map.gameplayParameters.protectMode == "Escort" || map.gameplayParameters.protectMode == "Payload";
    }
    // Reads the target that the loop above has given to the director, so it can't move before
    // that.
    if (mode.isAgainstHive)
        hub.Get<GameControllerConquer>()->targets = {director.target};
}
