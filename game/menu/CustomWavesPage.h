#pragma once

#include <string>

#include "game/editor/script/WaveKeeper.h"
#include "game/menu/MainMenuController.h"

class Button;
class CustomWaveCreatorController;
class Picture;

/// On which players write waves of their own for a level that comes with the game. They are kept when the
/// page is left, too.
class CustomWavesPage : public WaveKeeper {
public:
    static void Describe(ClassOf<CustomWavesPage>& it);

    static void OpenFor(const std::string& sceneName);

    // ---- Set by the template

    Ref<CustomWaveCreatorController> sheet;
    Ref<Picture> picture;
    Ref<Text> levelName;
    /// Usable while there is something to save.
    Ref<Button> saveButton;

    // ---- What its buttons do

    void SaveToJson();
    void Close();

    const std::vector<Wave>& Waves() const override { return waves; }
    std::string PlayedInstead() const override { return waves.empty() ? "Normal" : ""; }
    void Change(int place, const Wave& wave) override;
    void Add(const Wave& wave) override;
    void Remove(int place) override;
    void Replace(const std::vector<Wave>& newWaves) override;

private:
    void OnDisabled() override;
    void OnFrame() override;

    void LoadLevelConfig(const std::string& sceneName);
    void NoteChange();
    bool Write();

    std::string level;
    std::vector<Wave> waves;
    bool hasChanges = false;
    MainMenuController::Section cameFrom = MainMenuController::Section::Home;
};
