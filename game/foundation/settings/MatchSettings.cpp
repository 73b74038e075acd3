/*
 * Turns the name of a mode into the settings of a match. `SetGameConfig` copies mode, end and wave
 * trigger from the row in `ModeTraits`, and the questions about teams and versus look up the row
 * of `gameType` again.
 */
#include "game/foundation/settings/MatchSettings.h"

#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/settings/PlayerReward.h"

// Defined here because the header only declares `PlayerReward`, and building one takes the full
// type.
PlayerReward MatchSettings::LevelsData::FirstWinReward() const {
    return {"Tech", researchReward};
}

void MatchSettings::LevelsData::Describe(ClassOf<LevelsData>& it) {
    it.Field("sceneName", &LevelsData::sceneName);
    it.Field("leaderboardID", &LevelsData::leaderboardID);
    it.Field("mapName", &LevelsData::mapName);
    it.Field("title", &LevelsData::title);
    it.Field("planet", &LevelsData::planet);
    it.Field("completed", &LevelsData::completed);
    it.Field("unlocked", &LevelsData::unlocked);
    it.Field("mission", &LevelsData::mission);
    it.Field("missionLong", &LevelsData::missionLong);
    it.Field("nextLevel", &LevelsData::nextLevel);
    it.Field("nextLevelSceneName", &LevelsData::nextLevelSceneName);
    it.Field("defaultGameMode", &LevelsData::defaultGameMode);
    it.Field("mapTitle", &LevelsData::mapTitle);
    it.Field("campaignLevel", &LevelsData::campaignLevel);
    it.Field("researchReward", &LevelsData::researchReward);
    it.Field("maxPlayers", &LevelsData::maxPlayers);
    it.Field("hasLevelTips", &LevelsData::hasLevelTips);
}

void MatchSettings::SetSinglePlayerLevelConfig(const std::optional<LevelsData>& level) {
    SetGameConfig(level ? level->defaultGameMode : "Defense");
}

void MatchSettings::SetGameConfig(const std::string& gameMode) {
    const ModeTraits* mode = ModeCalled(gameMode);
    if (!mode)
        return;
    gameType = mode->mode;
    durationType = mode->end;
    // Reads `allowPvPAliens` now, so that has to be set beforehand. DeathMatch gets FixedInterval
    // with aliens and OnClear without; modes played together keep the trigger of their row.
    waveTrigger = mode->IsVersus() && allowPvPAliens ? WaveTrigger::FixedInterval : mode->nextWave;
}

// False for DeathMatch, which is versus but has each player alone.
bool MatchSettings::IsPlayingInTeams() const {
    return TraitsOf(gameType).sides == ModeTraits::Sides::Teams;
}

bool MatchSettings::IsPlayingInVersusMode() const {
    return TraitsOf(gameType).IsVersus();
}
