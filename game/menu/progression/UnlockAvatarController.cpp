/*
 * Decides whether an avatar's button is locked and what it says about it. WhatIsMissing applies
 * one of three rules, by galaxies, by achievement or by experience, and its answer serves twice:
 * as the text, and, by being empty or not, as the lock. The state is worked out when the button is
 * enabled or CheckAvatarState is called, not while it stays on show.
 */
#include "game/menu/progression/UnlockAvatarController.h"

#include <algorithm>
#include <stdexcept>

#include "engine/panels/Button.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/AchievementsConfiguration.h"
#include "game/foundation/tables/AvatarsConfiguration.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

// Turns the null pointer for an unknown id into an exception that names the id, so callers can use
// the row without a check.
const AvatarsConfiguration::AvatarData& AvatarRow(int id) {
    if (const auto* row = AppSettings::instance->avatarsConfig.FindById(id))
        return *row;
    throw std::runtime_error("The table of avatars has no id " + std::to_string(id));
}

// A galaxy counts as won when the name of an acquired achievement contains "Galaxy", in this
// spelling. Renaming such a row in the table changes the count. Ids without a row are passed over.
int GalaxiesWon() {
    const AppSettings& settings = *AppSettings::instance;
    return static_cast<int>(std::ranges::count_if(settings.acquiredAchievements, [&](int id) {
        const auto* achievement = settings.achievementsConfig.FindById(id);
        return achievement && achievement->name.find("Galaxy") != std::string::npos;
    }));
}

}  // namespace

void UnlockAvatarController::Describe(ClassOf<UnlockAvatarController>& it) {
    it.Field("avatarId", &UnlockAvatarController::avatarId);
    it.Field("reqGalaxies", &UnlockAvatarController::reqGalaxies);
    it.Field("nameTxt", &UnlockAvatarController::nameTxt);
    it.Field("pointsTxt", &UnlockAvatarController::pointsTxt);
}

const std::string& UnlockAvatarController::AvatarName() const {
    return AvatarRow(avatarId).name;
}

void UnlockAvatarController::CheckAvatarState() const {
    const std::string missing = WhatIsMissing();
    nameTxt->SetText(LocalizationManager::GetText(AvatarName()));
    pointsTxt->SetText(missing);
    pointsTxt->object.SetActive(!missing.empty());
    object.Get<Button>()->SetLocked(!missing.empty());
}

std::string UnlockAvatarController::WhatIsMissing() const {
    const AppSettings& settings = *AppSettings::instance;
    const AvatarsConfiguration::AvatarData& avatar = AvatarRow(avatarId);
    // The galaxies come first: when they are set, the row's achievement and experience aren't
    // looked at. With 3 required and 2 won, the text ends in "#3".
    if (reqGalaxies > 0)
        return settings.GodMode || GalaxiesWon() >= reqGalaxies
                   ? ""
                   : LocalizationManager::GetText("Galaxy Reward") + " #" + std::to_string(reqGalaxies);
    if (avatar.achievementId > 0)
        return settings.GodMode || Contains(settings.acquiredAchievements, avatar.achievementId)
                   ? ""
                   : LocalizationManager::GetText(avatar.specialUnlock);
    // Reaching the required experience exactly is enough. This rule has a switch of its own,
    // UnlockAllAvatars, and doesn't ask for GodMode.
    return settings.UnlockAllAvatars || settings.totalExpPoints >= avatar.reqExperience
               ? ""
               : Filled("ExperiencePoints", LocalizationManager::GetNumber(avatar.reqExperience));
}
