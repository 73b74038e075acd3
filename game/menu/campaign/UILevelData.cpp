/*
 * Fills a mission's card from the level that it holds and the player's progress in AppSettings.
 * SetStatus writes everything again from the present state, so it must be called after progress or
 * language has changed.
 */
#include "game/menu/campaign/UILevelData.h"

#include "engine/panels/Button.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Tooltip.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/menu/campaign/LevelProgress.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"

void UILevelData::Describe(ClassOf<UILevelData>& it) {
    it.Field("gameModeText", &UILevelData::gameModeText);
    it.Field("stars", &UILevelData::stars);
    it.Field("lockText", &UILevelData::lockText);
}

bool UILevelData::IsUnlocked() const {
    const AppSettings& settings = *AppSettings::instance;
    // A mission that was won counts as open even if it isn't among the unlocked ones.
    return settings.UnlockAllLevels || Contains(settings.unlockedLevels, level.mapName) || IsCompleted();
}

bool UILevelData::IsCompleted() const {
    return Contains(AppSettings::instance->completedLevels, level.mapName);
}

void UILevelData::SetStatus() const {
    object.Get<Picture>()->SetPicture(MultiplayerMenu::instance->GetMapImage(level.sceneName));
    object.Get<Text>()->SetText(LocalizationManager::GetText(level.Title()));
    object.Get<Button>()->SetLocked(!IsUnlocked());
    object.Get<Tooltip>()->SetText(IsUnlocked() ? "" : LocalizationManager::GetText("LockedMission"));

    gameModeText->SetText(LocalizationManager::GetText(level.defaultGameMode));
    gameModeText->object.SetActive(IsUnlocked());
    stars->SetText(StarSigns(StarsOfLevel(level.mapName)));
    stars->object.SetActive(IsCompleted());

    // The mission whose nextLevel is this one, or null when none leads here. A locked card without
    // such a mission shows no lock text.
    const auto* before =
        FindIn(AppSettings::instance->levels, &AppSettings::LevelsData::nextLevel, level.mapName);
    lockText->object.SetActive(before && !IsUnlocked());
    if (before)
        lockText->SetText(LocalizationManager::GetText("First win") + "<br>" +
                          LocalizationManager::GetText(before->Title()));
}

std::string UILevelData::NumberOf(const MatchSettings::LevelsData& level) {
    // For "MISSION 4" the gap is at 7: "MISSION" is translated and " 4" is added as it stands.
    // Without a space the whole title is translated and nothing is added.
    const std::size_t gap = level.mapTitle.find(' ');
    return LocalizationManager::GetText(level.mapTitle.substr(0, gap)) +
           (gap == std::string::npos ? "" : level.mapTitle.substr(gap));
}
