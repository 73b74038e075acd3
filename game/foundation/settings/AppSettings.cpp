/*
 * Keeps one settings object for the whole game. On creation it is filled from tables and saved
 * preferences; on the first frame its values go to the sound, the window, the display and the
 * language. From then on, while countFps is set, each frame feeds a smoothed frame time, from
 * which FPSCounter tells others a rate.
 */
#include "game/foundation/settings/AppSettings.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/Scenes.h"
#include "engine/data/Preferences.h"
#include "engine/input/GameWindow.h"
#include "engine/input/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/scenery/GameScreen.h"
#include "engine/sound/Decibels.h"
#include "engine/sound/Sounds.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/SystemLanguage.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/foundation/tables/AchievementsConfiguration.h"
#include "game/foundation/utilities/Dice.h"
#include "game/foundation/utilities/FindIn.h"

namespace {

// Frames a second, asked of a headset only.
constexpr float RefreshRate = 72;
/// Of a display's rate; up from here it counts as kept.
constexpr float KeptShare = 0.93f;

/// From 0, the fastest, to 3, the finest.
void SetLevel(Quality& quality, int level) {
    level = std::clamp(level, 0, 3);
    // The level is cast straight to a kind of shadows, so the order of that enum matters here.
    // Level 0 is raised to 1 for the cast.
    quality.shadows = static_cast<Quality::Shadows>(std::max(level, 1));
    quality.occlusion = quality.wideBloom = level >= 2;
    // Levels 0 to 3 give about 0.5, 0.67, 0.83 and 1.
    quality.detail = 0.5f + static_cast<float>(level) / 6;
    // Cleared at every level, so that a step up from 0 doesn't stay plain. MakePlain comes last,
    // or the lines above would overwrite what it sets.
    quality.isPlain = false;
    if (level == 0)
        quality.MakePlain();
}

}  // namespace

void AppSettings::Describe(ClassOf<AppSettings>& it) {
    it.Inherits<BuildSettings>();
    it.Inherits<LevelRecords>();
    it.Inherits<PlayerOptions>();
    it.Inherits<PlayerProgress>();
    it.Inherits<GameTables>();
    it.Inherits<TeamRules>();
    it.Inherits<MatchTuning>();
    it.Field("botNames", &AppSettings::botNames);
    it.Field("counterColorSchemes", &AppSettings::counterColorSchemes);
    it.Field("possibleRewards", &AppSettings::possibleRewards);
}

void AppSettings::BulletCountColorScheme::Describe(ClassOf<BulletCountColorScheme>& it) {
    it.Field("id", &BulletCountColorScheme::id);
    it.Field("backGroundColor", &BulletCountColorScheme::backGroundColor);
    it.Field("loadingBarColor", &BulletCountColorScheme::loadingBarColor);
    it.Field("textColor", &BulletCountColorScheme::textColor);
}

// ---- Starting up

void AppSettings::OnCreated() {
    // A second copy must leave before it takes over the instance or reads anything. Destroy
    // doesn't end this method, so the return is needed.
    if (instance) {
        object.Destroy();
        return;
    }
    instance = *this;
    object.Persist();

    // Comes before the preferences, since LoadPreferences asks for the current store.
    DetectPlatform();
    LoadTables();
    LoadPreferences();
    LoadLoadout();
    Delay(3, &AppSettings::CheckAchievements);
}

void AppSettings::LoadPreferences() {
    LogInfo("Reading the preferences");
    LoadWeaponConfiguration();
    LoadOptions();
    LoadProgress();
    LoadLevelRecords();

    // Three layers, of which the later wins: the store's default, the player's saved choice, and
    // false at a flat screen. The last isn't written back here, so the saved choice survives.
    showInventoryWeapons = currentStore != Store::Pico;
    Saved::Read(showInventoryPrefKey, showInventoryWeapons);
    if (FPSMode)
        showInventoryWeapons = false;

    Saved::Read(currentMissionsCompletedPrefKey, currentMissionsComplete);
    Saved::Read(currentMissionsDifficultiesPrefKey, currentMissionsDifficulties);
    Saved::Read(currentMissionsIDPrefKey, currentMissionsIDs);
    Saved::Read(currentRewardTypePrefKey, currentRewardType, currentRewardTypePrefKey);
    // A type that was never saved is written now, so that the next start finds the same one.
    if (!Saved::Has(currentRewardTypePrefKey))
        Saved::Write(currentRewardTypePrefKey, currentRewardType);
}

void AppSettings::OnFirstFrame() {
    // A headset tells what it is with the input of the first frame.
    DetectHeadset(input->headset);
    ApplySound();
    if (*gameWindow && fullScreen)
        (*gameWindow)->SetFullScreen(true);
    // That store's players see the game in their headset only.
    if (currentStore == Store::Oculus && *gameWindow) {
        (*gameWindow)->Resize(16, 16);
        (*gameWindow)->SetFullScreen(true);
    }
    ApplyDisplay();
    ApplyLanguage();
}

void AppSettings::ApplySound() const {
    if (!SoundManager::instance)
        return;
    Mixer& mixer = sounds->mixer;
    mixer.Set("MasterVolume", DecibelsOf(masterVolumeLevel));
    mixer.Set("MusicVolume", DecibelsOf(musicLevel));
    for (const char* effects : {"WeaponsVolume", "UnitsVolume", "SFXVolume"})
        mixer.Set(effects, DecibelsOf(sfxLevel));
}

void AppSettings::ApplyDisplay() const {
    // Only what the screen gets is limited. An option of 16 gives 8 here, but is saved as 16.
    gameScreen->quality.antialiasing = std::clamp(msaaOverride, 0, 8);
    Saved::Write(settingMSAA, msaaOverride);
    // Without a saved level the quality stays as it was.
    if (Saved::Has(playerQualityPrefKey))
        SetLevel(gameScreen->quality, Game::Current()->preferences.GetInt(playerQualityPrefKey));

    Headset& headset = input->headset;
    headset.resolutionScale = superSamplingOverride;
    if (headset.runtime.empty())
        LogInfo("There is no headset whose refresh rate could be set");
    else
        headset.wantedRefreshRate = RefreshRate;
}

void AppSettings::ApplyLanguage() {
    if (!LocalizationManager::instance) {
        LogInfo("There is no localization manager to set the language on");
        return;
    }
    // Has to come before SetLanguage, which takes the LanguageCode that this may change.
    if (currentStore == Store::Pico)
        ChooseLanguageOfSystem();
    LocalizationManager::instance->SetLanguage(LanguageCode);
}

void AppSettings::ChooseLanguageOfSystem() {
    const std::string language = SystemLanguage();
    LogInfo("System language: " + language);
    // Once this key is saved, the system's language no longer replaces the player's.
    if (Saved::Has(hasSelectedDefaultSettings))
        return;
    // The first five are those of that store's countries.
    for (int id = 0; id < 5; ++id)
        if (LocalizationManager::GetLanguageCode(id) == language) {
            LanguageCode = id;
            Saved::Write(playerLangPrefKey, id);
        }
}

// ---- Options and weapons

std::string AppSettings::Language() const {
    return LocalizationManager::GetLanguageCode(LanguageCode);
}

// Adds each achievement that is reached but not yet listed, and saves the whole list at each
// addition. The look into the list keeps an id from being entered twice when this runs again.
void AppSettings::CheckAchievements() {
    for (const AchievementsConfiguration::AchievementData& achievement : achievementsConfig.achievements)
        if (!Contains(acquiredAchievements, achievement.id) &&
            achievementsConfig.HasAchievement(achievement.id)) {
            acquiredAchievements.push_back(achievement.id);
            Saved::Write(acquiredAchievementsPrefKey, acquiredAchievements);
        }
}

// ---- The galaxy

void AppSettings::GetNextReward() {
    // A copy, since the current type is taken out so as not to come twice running. If A, B and C
    // are possible and B is current, the pick is between A and C; if there is only B, it stays.
    std::vector<Reward> others = possibleRewards;
    std::erase(others, currentRewardType);
    if (!others.empty())
        currentRewardType = dice->Pick(others);
    Saved::Write(currentRewardTypePrefKey, currentRewardType);
}

// ---- Frames a second

void AppSettings::OnFrame() {
    // Despite its name this is an average in seconds per frame. Each frame moves it a twentieth of
    // the way: from 0.010, a frame of 0.030 leads to 0.011, so one hitch hardly counts.
    if (countFps)
        avgFPS += (Game::Current()->clock.RealFrameTime() - avgFPS) * 0.05f;
}

int AppSettings::FPSCounter() const {
    // A pinned rate other than 0 goes before all measuring.
    if (const int pinned = Game::Current()->clock.pinnedFrameRate)
        return pinned;
    const Headset& headset = input->headset;
    const float display = headset.isShowing ? headset.refreshRate : gameScreen->refreshRate;
    // A display that doesn't tell its rate is taken to manage the full one.
    const float wanted = display > 0 ? std::min<float>(display, FullFrameRate) : FullFrameRate;
    // Where 60 is wanted, the limit is 55.8 frames a second. An average of 0.0175 seconds, about
    // 57, counts as kept and gives the full rate, so a slow display isn't taken for a slow
    // machine; 0.02 seconds gives 50. An average of 0 misses nothing, so it never gets to the
    // division.
    const bool missesFrames = avgFPS * wanted * KeptShare > 1;
    return missesFrames ? static_cast<int>(1 / avgFPS) : FullFrameRate;
}
