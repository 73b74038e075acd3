/*
 * Counts what this player gathers, repairs, upgrades and builds, and publishes the points as the
 * player's own properties until the game has ended. Buildings are counted twice: one count only
 * grows and makes the text of the statistics, the other also falls, and limits what can be taken
 * back.
 */
#include "game/match/MatchStats.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/multiplayer/replication/Properties.h"

namespace {

std::string TemplateNameOf(const std::string& key) {
    // Without the suffix, find returns npos and the whole key is kept.
    return key.substr(0, key.find("(Clone)"));
}

/// What is done after the end would be on some boards, and pay nobody.
template <class T>
void PublishScore(const PlayerKey<T>& key, T score) {
    if (AppSettings::instance->gameState != GameState::GameEnded)
        key.Write(network->Room().Me(), score);
}

/// Goes on from what is published: this player may have left the match and come back.
void AddTo(const PlayerKey<int>& key, int points) {
    // Never below 0: 50 published and 80 taken back leave 0.
    PublishScore(key, std::max(key.Of(network->Room().Me()).value_or(0) + points, 0));
}

void ScorePrice(const std::string& name, int times) {
    const StructureData* built = AppSettings::instance->structuresConfig.FindByPrefabName(name);
    // Names that the table doesn't know, and other types, score nothing.
    if (built && built->actorType == "Structure")
        AddTo(PlayerKeys::StructuresScore, times * built->cost);
    else if (built && built->actorType == "Bot")
        AddTo(PlayerKeys::UnitsScore, times * built->cost);
}

}  // namespace

void MatchStats::AddGatheredResources(int resources) {
    // The local sum grows even after the end; only the publishing stops.
    PublishScore(PlayerKeys::GatheredResources, GatheredResources += resources);
}

void MatchStats::AddUpgrade(float points, const std::string& upgrade) {
    AppliedUpgrades.push_back(upgrade);
    PublishScore(PlayerKeys::UpgradesScore, UpgradesScore += points);
}

void MatchStats::AddRepairPoints(float points) {
    PublishScore(PlayerKeys::RepairesScore, RepairesScore += points);
}

void MatchStats::AddRecyclePoints(float points) {
    PublishScore(PlayerKeys::RecylcesScore, RecylcesScore += points);
}

void MatchStats::AddStructureCreate(const std::string& key) {
    const std::string name = TemplateNameOf(key);
    ++StructuresCreated[name];
    ++scored[name];
    ScorePrice(name, 1);
}

void MatchStats::RememberStructureCreate(const std::string& key) {
    // Adds no price, but lets a later TakeBackStructureCreate find the structure.
    ++scored[TemplateNameOf(key)];
}

void MatchStats::TakeBackStructureCreate(const std::string& key) {
    const std::string name = TemplateNameOf(key);
    // Built once and taken back twice, the second call finds 0 and changes no score.
    if (int& count = scored[name]; count > 0) {
        --count;
        ScorePrice(name, -1);
    }
}

std::string MatchStats::GetStatsString() const {
    std::string text;
    for (const auto& [name, count] : StructuresCreated)
        text += name + "=" + std::to_string(count) + ";";
    return text;
}
