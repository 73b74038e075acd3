/*
 * Answers what is being played and by how many, from state that others keep: the map in
 * `WorldBuilder::instance`, the settings, the mode and the room. The rest leans on PlayedLevel():
 * a listed level brings its own title, mission and briefing, while a world without such a level
 * counts as a players' map and speaks for itself. Nothing is remembered between calls, so an
 * answer can change when the level is left or a player comes.
 */
#include "game/match/results/PlayedLevel.h"

#include "engine/Game.h"
#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/text/Strings.h"
#include "engine/text/Utf8.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/Shortened.h"
#include "game/match/GameControllerBase.h"
#include "game/match/MatchRoster.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapWords.h"

namespace {

/// The mission of whatever is played without one of its own.
std::string UsualMission() {
    if (const auto* rules = WorldBuilder::RulesOfMap(false))
        return rules->MissionOfMode(ModeNow().Name());
    return ModeNow().hasCharge ? "EscortMission" : ModeNow().Description();
}

/// A null pointer where the level has no words of its own for the mode that is played.
const MatchSettings::LevelsData* LevelInItsMode() {
    const std::string mode = ModeNow().Name();
    const MatchSettings::LevelsData* level = PlayedLevel();
    // A level made for "Protect" that is played as "DeathMatch" gives null here, and PlayedMission
    // falls back on the usual one.
    return level && (level->defaultGameMode.empty() || level->defaultGameMode == mode) ? level : nullptr;
}

}  // namespace

const MatchSettings::LevelsData* PlayedLevel() {
    const Ref<WorldBuilder> map = WorldBuilder::instance;
    // All maps are played in one scene, while levels that are built from a record of their own have one each.
    const bool isMap = map && map->currentWorldJsonFileOverride.IsNone();
    // The UID of a map that isn't listed finds no level, and that is what IsPlayersMap goes by.
    return AppSettings::instance->GetLevel(isMap ? map->currentWorld.UID
                                                 : Game::Current()->scenes.Active().Name());
}

std::string PlayedLevelTitle() {
    constexpr int LongestTitle = 28;
    if (IsPlayersMap()) {
        const WorldBuilder::World& map = WorldBuilder::instance->currentWorld;
        return Shortened(Replaced(WordsOfMap(map.UID, map.title), "\n", " "), LongestTitle);
    }
    return LocalizationManager::GetText(PlayedLevel() ? PlayedLevel()->Title() : "Unknown");
}

std::string PlayedModeName() {
    const std::string mode = ModeNow().Name();
    const auto words = &LocalizationManager::GetText;
    if (IsPlayersMap())
        return words(WorldBuilder::RulesOfMap(false)->NameOfMode(mode));
    // The game's own levels are listed by their mode.
    return words(mode) + (GameControllerProtect::Escort() ? " · " + words("Escort") : "");
}

std::string PlayedMission() {
    const MatchSettings::LevelsData* level = LevelInItsMode();
    return LocalizationManager::GetText(level && !level->mission.empty() ? level->mission : UsualMission());
}

std::string PlayedBriefing(int room) {
    if (IsPlayersMap()) {
        const WorldBuilder::World& map = WorldBuilder::instance->currentWorld;
        // Lines of its own would need more room.
        const std::string words = Replaced(WordsOfMap(map.UID, map.description), "\n", " ");
        // Shortened only measures here: the number of characters it leaves is the limit up to
        // which FirstWords takes the text.
        return FirstWords(words, CountCharacters(Shortened(words, room)));
    }
    const MatchSettings::LevelsData* level = LevelInItsMode();
    return level && level->campaignLevel ? LocalizationManager::GetText(level->missionLong) : "";
}

bool IsPlayersMap() {
    // Without a world this is false even in a scene that isn't listed, so callers may follow
    // `WorldBuilder::instance` once it is true.
    return WorldBuilder::instance && !PlayedLevel();
}

bool IsDifficultyFree() {
    return !AppSettings::instance->IsPlayingInVersusMode() &&
           (!IsPlayersMap() || WorldBuilder::instance->currentWorld.supportsMultipleDifficulties);
}

bool IsSinglePlayerMode() {
    const AppSettings& settings = *AppSettings::instance;
    return settings.GameMode == AppSettings::GameNetWorkModeTypes::SinglePlayer || settings.isSinglePlayer;
}

bool IsSoloMatch() {
    // The match is asked only if the settings haven't answered yet; then there must be one.
    return IsSinglePlayerMode() || GameControllerBase::instance->soloPlay;
}

bool GoesOnAlone() {
    // With two in the room an open mission gives false, and true again once one has gone.
    return network->Room().Players().size() <= 1 && (IsSinglePlayerMode() || *MatchRoster::isOpenMission);
}

bool HasCheckpoint() {
    return *GameControllerBase::checkpoint > 0 &&
           AppSettings::instance->difficulty != AppSettings::Difficulty::Custom;
}
