/*
 * Keeps what the player has earned and collected, and writes each change to the preferences as it
 * is made. The four totals change through one helper, Add, which limits the sum and saves it. Some
 * methods also raise an event and others change the total silently, so the caller's choice decides
 * whether a display hears of it. Ranks aren't saved: GetRank works them out from the experience
 * each time. LoadProgress reads everything back.
 */
#include "game/foundation/settings/PlayerProgress.h"

#include <algorithm>
#include <cstdint>
#include <limits>

#include "game/foundation/settings/PreferenceKeys.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

using Keys = PreferenceKeys;

/// From this experience on, others may join a player's matches unless the player has said otherwise.
constexpr int ExperiencedPlayer = 38400;

/// A total stops at the end of its range rather than begin again at the other.
void Add(int& total, int more, const char* key) {
    using Range = std::numeric_limits<int>;
    // The sum is made in 64 bits, because an int sum that leaves its range is undefined. INT_MAX
    // and 1 more is clamped back to INT_MAX. Zero is no limit, so a negative amount can bring a
    // total below it.
    total =
        static_cast<int>(std::clamp<std::int64_t>(std::int64_t{total} + more, Range::min(), Range::max()));
    Saved::Write(key, total);
}

// The division comes first and drops the remainder: 95 points are worth 9, or 18 after a win, not
// 19. From -9 to 9 points the result is 0.
int ExperienceFor(int points, bool hasWon) {
    return points / 10 * (hasWon ? 2 : 1);
}

}  // namespace

void PlayerProgress::Describe(ClassOf<PlayerProgress>& it) {
    it.Field("ranks", &PlayerProgress::ranks);
    it.Field("extraExp", &PlayerProgress::extraExp);
    it.Field("AvatarPrefabName", &PlayerProgress::AvatarPrefabName);
    it.Field("AvatarHeadSkinName", &PlayerProgress::AvatarHeadSkinName);
    it.Field("AvatarBodySkinName", &PlayerProgress::AvatarBodySkinName);
}

void PlayerProgress::Rank::Describe(ClassOf<Rank>& it) {
    it.Field("id", &Rank::id);
    it.Field("icon", &Rank::icon);
    it.Field("name", &Rank::name);
    it.Field("minExp", &Rank::minExp);
}

void PlayerProgress::AddMinerals(int newMinerals) {
    Add(totalMinerals, newMinerals, Keys::totalMineralsPrefKey);
}

void PlayerProgress::SetMinerals(int mineralsIncrease) {
    AddMinerals(mineralsIncrease);
    // Raised last, so that listeners find the new total.
    OnMineralsUpdate.Raise();
}

void PlayerProgress::AddResearchPoints(int points) {
    Add(totalResearchPoints, points, Keys::totalResearchPointsPrefKey);
}

void PlayerProgress::AddInfluencePoints(int points) {
    Add(totalInfluencePoints, points, Keys::totalInfluencePointsPrefKey);
}

void PlayerProgress::SetExperience(int experienceIncrease) {
    Add(totalExpPoints, experienceIncrease, Keys::totalExpPointsPrefKey);
    OnExpUpdate.Raise();
}

// Compares ids, so ids must rise along with minExp. Without ranks both ids are 0 and the answer is
// false. OnExpUpdate isn't raised here.
bool PlayerProgress::AddExperiencePoints(int points, bool hasWon) {
    const int before = GetRank(totalExpPoints).id;
    Add(totalExpPoints, ExperienceFor(points, hasWon), Keys::totalExpPointsPrefKey);
    return GetRank(totalExpPoints).id > before;
}

float PlayerProgress::GetAddedExpPoints(int points, bool hasWon) const {
    return static_cast<float>(extraExp + ExperienceFor(points, hasWon));
}

// Finds the first rank that is still out of reach and takes the one before it, which needs ranks
// sorted by minExp. With 0, 1000 and 5000, an experience of 1000 stops at 5000 and gives the
// second; 7000 finds none and gives the last. The reference points into ranks and is good until
// that list changes.
const PlayerProgress::Rank& PlayerProgress::GetRank(int expPoints) const {
    static const Rank none;
    // An empty list has no element to refer to, not even a lowest one.
    if (ranks.empty())
        return none;
    const auto above = std::ranges::find_if(ranks, [&](const Rank& rank) { return rank.minExp > expPoints; });
    return above == ranks.begin() ? *above : *std::prev(above);
}

void PlayerProgress::SetFavourite(const std::string& currentUid) {
    // Nothing erased means that the map wasn't a favourite yet, so it goes to the end of the list.
    if (std::erase(favouriteMaps, currentUid) == 0)
        favouriteMaps.push_back(currentUid);
    Saved::Write(Keys::favouriteCommunityMapsPrefKey, favouriteMaps);
}

void PlayerProgress::AddArtifact(int artifactType, const std::string& mapId) {
    if (Contains(recoveredArtifactsMaps, mapId))
        return;
    // The two lists belong together by index, so they must grow together.
    recoveredArtifacts.push_back(std::to_string(artifactType));
    recoveredArtifactsMaps.push_back(mapId);
    Saved::Write(Keys::recoveredArtifactsPrefKey, recoveredArtifacts);
    Saved::Write(Keys::recoveredArtifactsMapsPrefKey, recoveredArtifactsMaps);
}

void PlayerProgress::LoadProgress() {
    Saved::Read(Keys::totalMineralsPrefKey, totalMinerals);
    Saved::Read(Keys::totalExpPointsPrefKey, totalExpPoints);
    Saved::Read(Keys::totalResearchPointsPrefKey, totalResearchPoints);
    Saved::Read(Keys::totalInfluencePointsPrefKey, totalInfluencePoints);
    // Needs the experience that was read above. A choice that is already saved, yes or no, stays
    // as it is.
    if (totalExpPoints >= ExperiencedPlayer && !Saved::Has(Keys::allowOtherPlayersPrefKey))
        Saved::Write(Keys::allowOtherPlayersPrefKey, true);

    Saved::Read(Keys::unlockedTeckPrefKey, unlockedTech);
    Saved::Read(Keys::acquiredAchievementsPrefKey, acquiredAchievements);
    Saved::Read(Keys::shownNotificationsPrefKey, shownNotifications);
    Saved::Read(Keys::favouriteCommunityMapsPrefKey, favouriteMaps);
    Saved::Read(Keys::recoveredArtifactsPrefKey, recoveredArtifacts);
    Saved::Read(Keys::recoveredArtifactsMapsPrefKey, recoveredArtifactsMaps);

    Saved::Read(Keys::playerAvatar, AvatarPrefabName);
    Saved::Read(Keys::playerAvatarHeadSkin, AvatarHeadSkinName);
    Saved::Read(Keys::playerAvatarBodySkin, AvatarBodySkinName);
}
