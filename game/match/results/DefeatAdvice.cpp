#include "game/match/results/DefeatAdvice.h"

#include <algorithm>
#include <initializer_list>

#include "engine/objects/Find.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/command_ui/hud/MatchNews.h"
#include "game/command_ui/menu/StructuresCooldownController.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"

namespace {

const MatchStats& Done() {
    return GameControllerBase::instance->Stats;
}

bool HasBuiltNone(std::initializer_list<const char*> kinds) {
    return std::ranges::none_of(kinds,
                                [](const char* kind) { return Done().StructuresCreated.contains(kind); });
}

bool LacksExtractors() {
    return HasBuiltNone({"MineralExtractor"}) && FindFirst<MineralSource>() &&
           StructuresCooldownController::IsAllowedByMap("MineralExtractor");
}

bool LacksGuns() {
    return HasBuiltNone({"Turret", "SAM", "Bunker", "Tower"}) &&
           StructuresCooldownController::IsAllowedByMap("Turret");
}

bool HasSavedTooMuch() {
    constexpr float OfTwoTurrets = 400;
    return GameControllerBase::instance->availableResources() >= OfTwoTurrets &&
           StructuresCooldownController::IsAllowedByMap("Turret");
}

bool HasRepairedNothing() {
    return !Done().RepairedArmy && ModeNow().hasBase;
}

/// The first that holds has cost the most.
constexpr struct {
    bool (*holds)();
    const char* advice;
} Omissions[] = {
    {LacksExtractors, "AdviceExtractors"},
    {LacksGuns, "AdviceTurrets"},
    {HasSavedTooMuch, "AdviceMinerals"},
    {HasRepairedNothing, "AdviceRepair"},
};

}  // namespace

std::string DefeatAdvice() {
    for (const auto& [holds, advice] : Omissions)
        if (holds())
            return Filled(advice, MineralsText(*GameControllerBase::instance));
    return "";
}
