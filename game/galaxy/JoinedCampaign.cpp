/*
 * Keeps a copy of the campaign the player has joined, in memory and in a file, and moves influence
 * points between campaigns. The points of the current one lie in the settings, while those of
 * others wait in preferences under a key made from their version. Load brings back the copy, Keep
 * replaces it, and Join puts the old points away before it takes out the new ones. Backups go
 * through the same keys, so points restored before any campaign is known wait there until Keep or
 * Join collects them.
 */
#include "game/galaxy/JoinedCampaign.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "engine/Game.h"
#include "engine/data/DataFolder.h"
#include "engine/data/Preferences.h"
#include "engine/data/Records.h"
#include "engine/text/NumberText.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/tables/AchievementsConfiguration.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/galaxy/GalaxyReward.h"

namespace {

constexpr const char *CopyName = "Galaxy/PreviousGalaxy.txt", *ServicePrefKey = "GalaxyService";
/// The version of the campaign that a backup has told of before the player saw any.
constexpr const char* RestoredPrefKey = "GalaxyRestored";
/// The game's own campaign is fought on them, whatever a service calls them.
constexpr std::array LastingPlanets{1, 2, 3, 4};

std::string InfluenceKey(int version) {
    return "Galaxy_" + std::to_string(version);
}

/// What the player has won there before.
int KeptInfluence(int version) {
    std::string kept;
    Saved::Read(InfluenceKey(version), kept);
    return ReadInt(kept).value_or(0);
}

/// It counts once.
int TakeKeptInfluence(const GalaxyConfiguration& campaign) {
    const int kept = KeptInfluence(campaign.version);
    Game::Current()->preferences.Delete(InfluenceKey(campaign.version));
    return kept;
}

void SetInfluence(int influence) {
    Saved::Write(AppSettings::totalInfluencePointsPrefKey,
                 AppSettings::instance->totalInfluencePoints = influence);
}

void ForgetWins(const GalaxyConfiguration& campaign) {
    AppSettings& settings = *AppSettings::instance;
    for (const GalaxyPlanet& planet : campaign.planets) {
        for (const GalaxyMission& mission : planet.missions)
            // They come from a service, which must not name anything else.
            if (!mission.official && mission.mapId.starts_with("GAL")) {
                std::erase(settings.completedLevels, mission.mapId);
                Game::Current()->preferences.Delete(AppSettings::CompletedKey(mission.mapId));
            }
        // Planets 1 to 4 keep their reward and achievement even if a service uses the same
        // numbers. Their unofficial missions have been forgotten above all the same.
        if (std::ranges::count(LastingPlanets, planet.planetId))
            continue;
        GalaxyReward::Forget(planet.planetId);
        const auto* achievement = settings.achievementsConfig.FindById(planet.achievementId);
        // The achievement's own table must name this planet too, so a campaign can't remove one
        // that belongs elsewhere.
        if (achievement && achievement->planetId == planet.planetId)
            std::erase(settings.acquiredAchievements, planet.achievementId);
    }
}

}  // namespace

void JoinedCampaign::Load() {
    const DataFolder& files = Game::Current()->files;
    if (!files.Exists(CopyName))
        return;
    try {
        // A separate copy is filled first, so a text that fails halfway leaves last empty.
        GalaxyConfiguration copy;
        if (const auto problems = FromJson(copy, files.Read(CopyName), CopyName); !problems.empty())
            throw std::runtime_error(problems.front());
        copy.Tame();
        last = copy;
        Saved::Read(ServicePrefKey, service);
    } catch (const std::exception& error) {
        LogWarning(error.what());
    }
}

bool JoinedCampaign::Is(const GalaxyConfiguration& campaign, const std::string& from) const {
    return last && last->version == campaign.version && service == from;
}

bool JoinedCampaign::HasEnded(const GalaxyConfiguration& campaign, const std::string& from) const {
    // A winner in the kept copy is enough, whatever is passed in. Otherwise only the same service
    // can end it, as when version 3 is kept and it now offers 4. A campaign of another service
    // proves nothing.
    return last && (!last->winner.empty() || (service == from && last->version != campaign.version));
}

void JoinedCampaign::Keep(const GalaxyConfiguration& campaign, const std::string& from) {
    const std::string text = ToJson(campaign);
    // Comparing the whole text spares the write when nothing has changed.
    if (last && service == from && text == ToJson(*last))
        return;
    if (!last) {
        // Points won before the first campaign stay, and the restored ones are added to them. When
        // Join has just taken them, the key is gone and this adds 0.
        AppSettings::instance->AddInfluencePoints(TakeKeptInfluence(campaign));
        Game::Current()->preferences.Delete(RestoredPrefKey);
    }
    // Memory comes first, so a failed write costs only the file and the game goes on with the new
    // state.
    last = campaign;
    service = from;
    try {
        Game::Current()->files.Write(CopyName, text);
        Saved::Write(ServicePrefKey, service);
    } catch (const std::exception& error) {
        LogWarning(error.what());
    }
}

void JoinedCampaign::Join(const GalaxyConfiguration& next, const std::string& from) {
    AppSettings& settings = *AppSettings::instance;
    if (last) {
        ForgetWins(*last);
        // This has to happen before SetInfluence below overwrites the total.
        Saved::Write(InfluenceKey(last->version), std::to_string(settings.totalInfluencePoints));
    }
    // The next campaign may have been fought in before, so its old marks go as well.
    ForgetWins(next);
    Saved::Write(AppSettings::acquiredAchievementsPrefKey, settings.acquiredAchievements);
    SetInfluence(TakeKeptInfluence(next));
    Keep(next, from);
}

JoinedCampaign::Influence JoinedCampaign::InfluenceForBackup() const {
    const int won = AppSettings::instance->totalInfluencePoints;
    if (last)
        return {won, last->version, service};
    Influence restored{.points = won};
    Saved::Read(RestoredPrefKey, restored.version);
    if (restored.version != 0) {
        // With 30 points won since and 200 waiting for version 5, the backup tells of 230 for
        // version 5.
        restored.points += KeptInfluence(restored.version);
        Saved::Read(ServicePrefKey, restored.service);
    }
    return restored;
}

void JoinedCampaign::RestoreInfluence(const Influence& backup) const {
    const auto& [points, version, from] = backup;
    if (!last) {
        Saved::Write(RestoredPrefKey, version);
        // Once a campaign is kept, this key belongs to its copy and Load reads the two together,
        // so it is written here only while there is none.
        Saved::Write(ServicePrefKey, from);
        // What was won since the backup before is part of this one.
        SetInfluence(0);
    }
    // Points without a version, or for the campaign being fought, count at once. Others wait under
    // their own key and leave the current total alone.
    if (version == 0 || (last && last->version == version && service == from))
        SetInfluence(points);
    else
        Saved::Write(InfluenceKey(version), std::to_string(points));
}
