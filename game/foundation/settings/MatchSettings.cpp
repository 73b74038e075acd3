#include "game/foundation/settings/MatchSettings.h"

#include "game/foundation/settings/PlayerReward.h"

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
    using enum DurationType;
    using enum WaveTrigger;
    struct Mode {
        GameType type;
        DurationType duration;
        WaveTrigger trigger;
    };
    const WaveTrigger versus = allowPvPAliens ? FixedInterval : OnClear;
    const Mode modes[] = {
        {GameType::Defense, FixedWaves, OnClear},       {GameType::Protect, FixedWaves, OnClear},
        {GameType::Domination, Endless, FixedInterval}, {GameType::Conquer, Endless, FixedInterval},
        {GameType::DeathMatch, FixedTime, versus},      {GameType::TeamDeathMatch, FixedTime, versus},
        {GameType::CaptureTheFlag, Endless, versus},    {GameType::Supremacy, Endless, versus},
        {GameType::Roguelite, Endless, External},       {GameType::Survival, Endless, OnClear},
    };
    for (const Mode& mode : modes)
        if (NameOf(mode.type) == gameMode) {
            gameType = mode.type;
            durationType = mode.duration;
            waveTrigger = mode.trigger;
        }
}

bool MatchSettings::IsPlayingInTeams() const {
    return gameType == GameType::CaptureTheFlag || gameType == GameType::TeamDeathMatch ||
           gameType == GameType::Supremacy;
}

bool MatchSettings::IsPlayingInVersusMode() const {
    return IsPlayingInTeams() || gameType == GameType::DeathMatch;
}
