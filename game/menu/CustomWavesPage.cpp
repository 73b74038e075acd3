/*
 * Holds a working copy of one level's custom waves while the player edits it. OpenFor opens the
 * Waves section and loads the level; edits arrive through the WaveKeeper overrides, which all end
 * in NoteChange. The flag hasChanges ties them to the save button and the disk: a successful Write
 * clears it, and leaving the page writes what is still pending.
 */
#include "game/menu/CustomWavesPage.h"

#include "engine/log/Log.h"
#include "engine/objects/Find.h"
#include "engine/panels/Button.h"
#include "engine/panels/Picture.h"
#include "game/editor/script/CustomWaveCreatorController.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/waves/CustomWaves.h"
#include "game/menu/multiplayer/MultiplayerMenu.h"

void CustomWavesPage::Describe(ClassOf<CustomWavesPage>& it) {
    it.Inherits<WaveKeeper>();
    it.Field("sheet", &CustomWavesPage::sheet);
    it.Field("picture", &CustomWavesPage::picture);
    it.Field("levelName", &CustomWavesPage::levelName);
    it.Field("saveButton", &CustomWavesPage::saveButton);
    it.Method("SaveToJson", &CustomWavesPage::SaveToJson);
    it.Method("Close", &CustomWavesPage::Close);
}

void CustomWavesPage::OpenFor(const std::string& sceneName) {
    const Ref<CustomWavesPage> page = FindFirst<CustomWavesPage>(Inactive::Include);
    MainMenuController& menu = *MainMenuController::instance;
    // Read before OpenSection moves the menu on, or Close would lead back to this page.
    page->cameFrom = menu.currentSection;
    menu.OpenSection(MainMenuController::Section::Waves);
    page->LoadLevelConfig(sceneName);
}

void CustomWavesPage::LoadLevelConfig(const std::string& sceneName) {
    level = sceneName;
    std::vector<std::string> kinds;
    for (const CustomWaveCreatorController::Enemy& enemy : sheet->enemies)
        kinds.push_back(enemy.kind);
    // A level with nothing to read starts from a default WaveManagerConfig.
    waves = PlayableWaves(ReadCustomWaves(level).value_or(WaveManagerConfig()).waves, kinds);
    hasChanges = false;
    picture->SetPicture(MultiplayerMenu::instance->GetMapImage(level));
    levelName->SetText(LocalizationManager::GetText(AppSettings::instance->GetLevel(level)->Title()));
    sheet->SelectWave(0);
}

void CustomWavesPage::OnFrame() {
    saveButton->SetUsable(hasChanges);
}

void CustomWavesPage::OnDisabled() {
    if (hasChanges)
        Write();
}

void CustomWavesPage::Close() {
    MainMenuController::instance->OpenSection(cameFrom);
}

// ---- On the disk

void CustomWavesPage::SaveToJson() {
    const bool isSaved = Write();
    MainMenuController::instance->ShowMessage(
        LocalizationManager::GetText(isSaved ? "Success!" : "ERROR"),
        LocalizationManager::GetText(isSaved ? "Wave configuration saved" : "CannotSave"));
}

bool CustomWavesPage::Write() {
    try {
        WriteCustomWaves(level, {waves, "Custom"});
        // Reached only if writing didn't throw. After an error the flag stays set, so the result
        // is false, the button stays usable and OnDisabled tries again.
        hasChanges = false;
    } catch (const std::exception& error) {
        LogWarning(error.what());
    }
    return !hasChanges;
}

// ---- What is written

void CustomWavesPage::NoteChange() {
    hasChanges = true;
    Changed.Raise();
}

void CustomWavesPage::Change(int place, const Wave& wave) {
    waves.at(std::size_t(place)) = wave;
    NoteChange();
}

void CustomWavesPage::Add(const Wave& wave) {
    waves.push_back(wave);
    NoteChange();
}

void CustomWavesPage::Remove(int place) {
    // The place must be that of an existing wave, since erase checks nothing. Listeners of Removed
    // find the list already shortened, and hear of it before Changed.
    waves.erase(waves.begin() + place);
    Removed.Raise(place);
    NoteChange();
}

void CustomWavesPage::Replace(const std::vector<Wave>& newWaves) {
    waves = newWaves;
    NoteChange();
}
