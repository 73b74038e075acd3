/*
 * Turns the end of a match into saved progress and into a summary of what it brought. Pay lets
 * PayAll do the work, then saves five of the numbers, which PaidLast can read back. PayAll records
 * the win first, through RecordWonLevel or RecordWonMap, and then pays the score. Minerals,
 * research, experience and unlocked units are found by comparing the settings before and after, so
 * the earlier state must be taken before anything is paid.
 */
#include "game/match/results/MatchRewards.h"

#include <algorithm>

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/GalaxyGameController.h"
#include "game/galaxy/GalaxyReward.h"
#include "game/match/GameControllerBase.h"
#include "game/match/results/PlayedLevel.h"
#include "game/match/results/ScoreSheet.h"
#include "game/menu/campaign/LevelProgress.h"
#include "game/online/maps/CommunityMapsUIController.h"
#include "game/online/service/Nick.h"
#include "game/world/WorldBuilder.h"
#include "game/world/map/MapFolder.h"

namespace {

constexpr const char* PaidLastPrefKey = "PaidRewards";
/// Saved in this order, so new ones come last.
constexpr int MatchRewards::* NumbersOfBoard[] = {&MatchRewards::experienceBefore, &MatchRewards::experience,
                                                  &MatchRewards::minerals, &MatchRewards::research,
                                                  &MatchRewards::influence};

std::string PlayedDifficulty() {
    return std::string(NameOf(AppSettings::instance->difficulty));
}

void RememberSeenEnemies() {
    for (const auto kind : GameControllerBase::instance->seenEnemies)
        Saved::Write(NameOf(kind), kind);
}

/// Of the three that a day in the galaxy asks for.
void CountMission(const std::string& id) {
    AppSettings& settings = *AppSettings::instance;
    // With two missions counted, this one makes three, and the next call returns here. The count
    // and both lists grow together, each entry closed by a comma, so the same place in both lists
    // means the same mission.
    if (settings.currentMissionsComplete > 2)
        return;
    Saved::Write(AppSettings::currentMissionsCompletedPrefKey, ++settings.currentMissionsComplete);
    Saved::Write(AppSettings::currentMissionsDifficultiesPrefKey,
                 settings.currentMissionsDifficulties += PlayedDifficulty() + ",");
    Saved::Write(AppSettings::currentMissionsIDPrefKey, settings.currentMissionsIDs += id + ",");
}

/// Empty when there is none, or it is no news.
std::string UnlockLevel(const std::string& mapName) {
    AppSettings& settings = *AppSettings::instance;
    if (mapName.empty() || Contains(settings.unlockedLevels, mapName))
        return "";
    settings.unlockedLevels.push_back(mapName);
    // The level is open from here on, even if the empty text below means that it isn't announced.
    Saved::Write(AppSettings::UnlockedKey(mapName), mapName);
    // Friends may have taken the player there before.
    return Saved::Has(AppSettings::CompletedKey(mapName)) ? "" : mapName;
}

void TellOf(const PlayerReward& bonus, MatchRewards& rewards) {
    if (bonus.amount > 0)
        rewards.bonuses.push_back(bonus);
}

/// It pays once for each place, and only if that comes with the game: strangers could hide one in every map.
void KeepArtifact(const std::string& id) {
    AppSettings& settings = *AppSettings::instance;
    const auto& artifact = GameControllerBase::instance->recoveredArtifact;
    if (!artifact.recovered || Contains(settings.recoveredArtifactsMaps, id))
        return;
    settings.AddResearchPoints(artifact.researchPoints);
    settings.AddArtifact(artifact.artifactType, id);
}

void RecordWonLevel(const AppSettings::LevelsData& level, MatchRewards& rewards) {
    AppSettings& settings = *AppSettings::instance;
    const bool isAlone = IsSinglePlayerMode(),
               isCustom = settings.difficulty == AppSettings::Difficulty::Custom;
    // Asked before the win is recorded, or a first win could no longer be told from a repeated
    // one.
    const bool wasWonBefore = Saved::Has(AppSettings::CompletedKey(level.mapName));
    // Versus matches and custom ones played alone record nothing here. In a custom match with
    // friends, a level not won before only opens the next one, while a level won before is
    // recorded again but opens nothing.
    if (!settings.IsPlayingInVersusMode() && !(isAlone && isCustom)) {
        if (!isCustom || wasWonBefore) {
            const bool wasAsHard = settings.SetLevelCompleted(level.mapName, PlayedDifficulty());
            TellOf(settings.NewMapCompleted(level.sceneName, PlayedDifficulty(), "", wasAsHard), rewards);
            // HasWonCampaign is asked after SetLevelCompleted, so that the level just won is
            // counted.
            rewards.hasCompletedCampaign = !wasWonBefore && level.campaignLevel && HasWonCampaign();
            if (!wasWonBefore)
                level.FirstWinReward().Pay();
            KeepArtifact(level.sceneName);
        }
        if (isAlone || !wasWonBefore)
            rewards.unlockedLevel = UnlockLevel(level.nextLevel);
    }
    // One can write waves that are won in seconds.
    const bool isNews =
        GalaxyGameController::SceneIsBugAttack() || (!wasWonBefore && !settings.GetCurrentPlanetId().empty());
    // A bug attack counts at every win, another planet's level only at the first. This stands
    // outside the condition above, so it doesn't depend on what was recorded there.
    if (isNews && !isCustom)
        CountMission(level.sceneName);
}

void RecordWonMap(const std::string& mapId, MatchRewards& rewards) {
    AppSettings& settings = *AppSettings::instance;
    // Looked up before SetLevelCompleted, for the same reason as with a level. The map's id takes
    // the place of the scene name in what follows.
    const bool isFirstTime = !Contains(settings.completedLevels, mapId);
    const bool wasAsHard = settings.SetLevelCompleted(mapId, PlayedDifficulty());
    TellOf(settings.NewMapCompleted("", PlayedDifficulty(), mapId, wasAsHard), rewards);
    if (ComesWithGame(mapId))
        KeepArtifact(mapId);
    if (GalaxyGameController::SceneIsBugAttack() || (isFirstTime && !settings.GetCurrentPlanetId().empty()))
        CountMission(mapId);
}

/// What this player can't build in matches like this one, by id.
std::vector<int> LockedUnits() {
    // Called before and after paying; the ids that are missing the second time are the new units.
    // Units marked godOnly never appear in either list.
    const AppSettings& settings = *AppSettings::instance;
    std::vector<int> locked;
    for (const StructureData& unit : settings.structuresConfig.structures)
        if (!unit.godOnly && !settings.IsStructureUnlocked(unit))
            locked.push_back(unit.id);
    return locked;
}

/// Or everybody could build one that is won at once, or has plenty to shoot at.
bool IsUnpublishedMap() {
    if (!IsPlayersMap())
        return false;
    const WorldBuilder::World& map = WorldBuilder::instance->currentWorld;
    // A map that comes with the game is never unpublished, whatever its status. Another one is if
    // its status is below 1, or if a draft of it was played.
    return !ComesWithGame(map.UID) && (map.status < 1 || CommunityMapsUIController::IsDraftPlayed());
}

bool IsRated(const std::string& mapId) {
    std::vector<std::string> rated;
    Saved::Read(AppSettings::ratedLevelsPrefKey, rated);
    return Contains(rated, mapId);
}

}  // namespace

bool MatchRewards::ArePaidHere() {
    return PlaceRules::Here().hasGoal && !IsUnpublishedMap();
}

MatchRewards MatchRewards::Pay(bool hasWon) {
    const MatchRewards rewards = PayAll(hasWon);
    std::vector<int> numbers;
    for (const auto number : NumbersOfBoard)
        numbers.push_back(rewards.*number);
    // Saved even if nothing was paid. PaidLast then finds zeros beside the earlier experience, and
    // not the gains of an older match.
    Saved::Write(PaidLastPrefKey, numbers);
    return rewards;
}

MatchRewards MatchRewards::PaidLast() {
    MatchRewards rewards;
    std::vector<int> numbers;
    Saved::Read(PaidLastPrefKey, numbers);
    // A shorter saved list leaves the remaining numbers at 0, and extra ones are ignored. With
    // four saved, for instance, influence stays 0.
    for (std::size_t i = 0; i < std::min(numbers.size(), std::size(NumbersOfBoard)); ++i)
        rewards.*NumbersOfBoard[i] = numbers[i];
    return rewards;
}

MatchRewards MatchRewards::PayAll(bool hasWon) {
    AppSettings& settings = *AppSettings::instance;
    MatchRewards rewards{.experienceBefore = settings.totalExpPoints};
    const int mineralsBefore = settings.totalMinerals, researchBefore = settings.totalResearchPoints;
    const std::vector<int> lockedBefore = LockedUnits();
    // Done before the return for unpublished maps, so enemies met there are remembered although
    // the match pays nothing.
    RememberSeenEnemies();

    const GalaxyPlanet* planet = GalaxyGameController::PlayedPlanet();
    rewards.isUnpublished = IsUnpublishedMap();
    if (rewards.isUnpublished)
        return rewards;
    if (IsPlayersMap()) {
        const WorldBuilder::World& map = WorldBuilder::instance->currentWorld;
        // Its author may have another name by now, and somebody else the old one.
        rewards.offersRating = HasName() && !Contains(OwnMaps(), map.UID) &&
                               (hasWon || settings.IsPlayingInVersusMode()) && !IsRated(map.UID);
        if (hasWon)
            RecordWonMap(map.UID, rewards);
    } else if (hasWon && PlayedLevel()) {
        RecordWonLevel(*PlayedLevel(), rewards);
    }
    if (hasWon) {
        if (planet)
            TellOf(GalaxyReward::PayFor(*planet), rewards);
        // Comes after the win and the planet's bonus are recorded, so the achievements are checked
        // against the new progress.
        settings.CheckAchievements();
    }

    // The master of the room can write any scores, and progress can't be taken back. No honest match comes
    // near this.
    constexpr double MostPaid = 100'000;
    const ScoreSheet sheet = ScoreSheet::Of(network->Room().Me());
    // The limit is applied before the conversion to whole numbers: a sheet with 250,000 minerals
    // pays 100,000. Minerals lose their fraction, so 12.7 pays 12, while experience is rounded,
    // with 12.5 going to 12 and 13.5 to 14. First wins and bonuses are paid elsewhere and don't
    // fall under this limit.
    settings.AddMinerals(Truncate(std::min(sheet.minerals, MostPaid)));
    settings.AddExperiencePoints(RoundToEven(std::min(sheet.Total(), MostPaid)), hasWon);
    // A bonus may have brought it.
    rewards.hasPromoted =
        settings.GetRank(settings.totalExpPoints).id > settings.GetRank(rewards.experienceBefore).id;
    // Some units come between two ranks.
    settings.ExperienceEarned.Raise(rewards.experienceBefore, settings.totalExpPoints);
    if (hasWon && planet && GalaxyGameController::instance->CountsInfluence()) {
        rewards.influence = GalaxyGameController::CalculateGainedInfluence();
        settings.AddInfluencePoints(rewards.influence);
    }
    // The difference takes in bonuses and first-win rewards as well as the score. If 500 minerals
    // grow by a bonus of 200 and a score of 50, this gives 250.
    rewards.minerals = settings.totalMinerals - mineralsBefore;
    rewards.research = settings.totalResearchPoints - researchBefore;
    rewards.experience = settings.totalExpPoints - rewards.experienceBefore;
    // The second list is made once, when the lambda is created. If 3, 7 and 9 were locked before
    // and only 7 is now, the result is 3 and 9, in the earlier order.
    std::ranges::copy_if(lockedBefore, std::back_inserter(rewards.unlockedUnits),
                         [locked = LockedUnits()](int id) { return !Contains(locked, id); });
    return rewards;
}
