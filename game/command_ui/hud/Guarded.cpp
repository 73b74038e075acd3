/*
 * Lists the actors that this player's side has to keep alive in the current mode, and gives the
 * name to call one by. Where gates are attacked, the list holds the own team's living gates; in
 * other modes that are not versus, it holds the objectives of the match. Other versus modes have
 * nothing to guard and get an empty list.
 */
#include "game/command_ui/hud/Guarded.h"

#include <algorithm>
#include <iterator>

#include "game/actors/ZelvorStructure.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/BasesMode.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/objects/GateTeamVisualizer.h"

namespace {

bool AreGatesAttacked() {
    const ModeTraits& mode = ModeNow();
    return mode.isForRivalGate || (mode.isForBases && !mode.areGatesSpared);
}

// May hold nulls and the same object twice; GuardedActors sorts those out.
std::vector<Ref<SceneObject>> Targets(const GameControllerBase& hub) {
    std::vector<Ref<SceneObject>> targets{hub.MainObjective};
    if (hub.waveManager)
        std::ranges::copy(hub.waveManager->secondaryTargets, std::back_inserter(targets));
    const auto protect = MatchMode::Played<GameControllerProtect>();
    if (!protect)
        return targets;
    targets.push_back(protect->actorToProtect);
    // On the way, the base that it is brought to must not fall either. Only that one is there.
    if (protect->isEscort)
        for (const Ref<StageConfig>& stage : protect->stages)
            targets.push_back(stage->mainBase);
    return targets;
}

}  // namespace

std::vector<Ref<ZelvorActor>> GuardedActors() {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    std::vector<Ref<ZelvorActor>> guarded;
    // Drops what is missing, cannot be destroyed or is switched off. The search for duplicates
    // matters because one object can be both the main objective and a target of the waves or the
    // mode.
    const auto add = [&](const Ref<ZelvorActor>& actor) {
        if (actor && !actor->isIndestructible && actor->object.IsActive() &&
            std::ranges::find(guarded, actor) == guarded.end())
            guarded.push_back(actor);
    };
    if (!hub)
        return guarded;
    if (AreGatesAttacked()) {
        // The hub knows the gates of both sides, so those of the rivals have to be left out here.
        for (const Ref<ZelvorActor>& gate : hub->warpGates)
            if (gate && !gate->IsDead && gate->IsOnLocalTeam())
                add(gate);
    } else if (!AppSettings::instance->IsPlayingInVersusMode()) {
        for (const Ref<SceneObject>& target : Targets(*hub))
            if (target)
                add(ZelvorActor::Of(target));
    }
    return guarded;
}

// A "WarpGate" is called a base, except where the match is about the rivals' gate. With several
// bases the letter follows, as in "Base B" for a gate whose letter is B.
std::string NameOfGuarded(const ZelvorActor& actor) {
    // Tasks and reports say "base" too, but where two gates are at war, "gate".
    const bool isBase = actor.actorName == "WarpGate" && !ModeNow().isForRivalGate;
    const std::string name = LocalizationManager::GetText(isBase ? "Base" : actor.actorName);
    // Of several gates, each has its letter.
    const auto marker = MatchMode::Played<BasesMode>()
                            ? actor.object.GetBelow<GateTeamVisualizer>(Inactive::Include)
                            : nullptr;
    // The marker is looked for among inactive objects too, so the letter does not vanish when the
    // marker is switched off.
    return marker ? name + " " + GateTeamVisualizer::LetterOf(marker->thisGateIndex) : name;
}
