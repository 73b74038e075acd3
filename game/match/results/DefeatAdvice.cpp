#include "game/match/results/DefeatAdvice.h"

#include <algorithm>
#include <optional>
#include <span>

#include "engine/PerGame.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/minerals/MineralSource.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/command_ui/hud/MatchNews.h"
#include "game/command_ui/menu/StructuresCooldownController.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/match/results/PlayedLevel.h"
#include "game/units/aliens/EnemyVolumeSpawner.h"
#include "game/world/generator/DungeonGenerator.h"

namespace {

const MatchStats& Done() {
    return GameControllerBase::instance->Stats;
}

bool HasBuilt(const std::string& structure) {
    return Done().StructuresCreated.contains(structure);
}

/// The room of a dungeon in which the player has fallen, by its index.
std::optional<int> LastRoom() {
    const Ref<DungeonGenerator> dungeon = FindFirst<DungeonGenerator>();
    const Ref<ZelvorCharacter> self = ZelvorCharacter::Local();
    return dungeon && self ? dungeon->FindRoom(self->transform.Position()) : std::nullopt;
}

/// In that room, whose aliens were dead. Who has got over it elsewhere has only gained by it.
bool HasLingered() {
    const std::optional<int> room = LastRoom();
    return room && FindFirst<DungeonGenerator>()->ambushes.at(*room)->HasComeAgain();
}

/// In that room, or on the way there.
bool HasLeftCrates() {
    const std::optional<int> last = LastRoom();
    return last && std::ranges::any_of(FindAll<DropshipParachute>(), [&](const auto& crate) {
               const auto room = FindFirst<DungeonGenerator>()->FindRoom(crate->transform.Position());
               return crate->Heals() && room && *room <= *last;
           });
}

/// From one beacon to the next.
bool HasFallenOnTheWay() {
    const auto mode = MatchMode::Played<GameControllerSurvival>();
    return mode && mode->waitingForPlayers && !mode->isAtCheckPoint;
}

bool LacksExtractors() {
    return !HasBuilt("MineralExtractor") && FindFirst<MineralSource>() &&
           StructuresCooldownController::IsAllowedByMap("MineralExtractor");
}

bool LacksGuns() {
    const auto defends = [](const StructureData& row) { return row.defends && HasBuilt(row.prefab); };
    return std::ranges::none_of(AppSettings::instance->structuresConfig.structures, defends) &&
           StructuresCooldownController::IsAllowedByMap("Turret");
}

bool HasSavedTooMuch() {
    constexpr float OfTwoTurrets = 400;
    return GameControllerBase::instance->availableResources() >= OfTwoTurrets &&
           StructuresCooldownController::IsAllowedByMap("Turret");
}

bool HasRepairedNothing() {
    return !Done().RepairedArmy;
}

/// What travels, and no building would have saved, by the reason that the board gives.
constexpr struct {
    const char *reason, *advice;
} Charges[] = {
    {"Your miner unit has been destroyed", "AdviceCollector"},
    {"Your payload exploded", "AdvicePayload"},
};

struct Omission {
    bool (*holds)();
    const char* advice;
};
// Of each, the first that holds has cost the most.
constexpr Omission AtHome[] = {
    {LacksGuns, "AdviceTurrets"},
    {LacksExtractors, "AdviceExtractors"},
    {HasSavedTooMuch, "AdviceMinerals"},
    {HasRepairedNothing, "AdviceRepair"},
};
/// Where the players have no base, but only their lives.
constexpr Omission ThroughRooms[] = {
    {HasLingered, "AdviceLinger"},
    {HasLeftCrates, "AdviceCrate"},
    {HasSavedTooMuch, "AdviceMinerals"},
    {[] { return true; }, "AdviceDoors"},
};
constexpr Omission BetweenBeacons[] = {
    {HasFallenOnTheWay, "AdviceWay"},
    {LacksGuns, "AdviceBeacon"},
    {HasSavedTooMuch, "AdviceMinerals"},
};

std::span<const Omission> OmissionsOfMode() {
    if (ModeNow().hasBase)
        return AtHome;
    return ModeNow().isThroughRooms ? std::span<const Omission>(ThroughRooms) : BetweenBeacons;
}

/// In the level that was lost last, one after the other.
struct Defeats {
    std::string level;
    int count = 0;
    /// Those that left a checkpoint.
    int onTheWay = 0;
};
PerGame<Defeats> defeats;

bool MayBeEasier() {
    const AppSettings::Difficulty difficulty = AppSettings::instance->difficulty;
    return difficulty > AppSettings::Difficulty::Easy && difficulty != AppSettings::Difficulty::Custom &&
           IsDifficultyFree();
}

}  // namespace

void CountDefeat(bool isLost) {
    const std::string level = PlayedLevelTitle();
    if (!isLost || defeats->level != level)
        *defeats = {level};
    defeats->count += isLost;
    defeats->onTheWay += isLost && HasCheckpoint();
}

std::string DefeatAdvice(const std::string& reason) {
    // Who has come that far once knows it.
    if (defeats->onTheWay == 1 && HasCheckpoint())
        return LocalizationManager::GetText("AdviceCheckpoint");
    if (defeats->count > 1 && MayBeEasier())
        return LocalizationManager::GetText("AdviceEasy");
    for (const auto& charge : Charges)
        if (GameControllerProtect::Escort() && reason == charge.reason)
            return LocalizationManager::GetText(charge.advice);
    for (const auto& [holds, advice] : OmissionsOfMode())
        if (holds())
            return Filled(advice, MineralsText(*GameControllerBase::instance));
    return "";
}
