#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/panels/Button.h"
#include "engine/panels/Panels.h"
#include "game/match/waves/Wave.h"

class List;
class Selector;
class Text;
class WaveKeeper;
class WaveNumber;

/// Writes the waves of the `WaveKeeper` above it, one at a time: who comes, how many, how strong, and where.
/// The menu and the editor have the same controls, in the template "Wave sheet".
class CustomWaveCreatorController : public Component {
public:
    static void Describe(ClassOf<CustomWaveCreatorController>& it);

    // ---- Set by the template

    struct Enemy {
        /// The name of its template.
        std::string kind;
        /// The key of what players call it.
        std::string title;
        PictureAsset picture;
        bool isBoss = false;
        /// One of the players' own, which has gone over.
        bool isUnit = false;

        static void Describe(ClassOf<Enemy>& it);
    };
    /// In the order of their cards.
    std::vector<Enemy> enemies;
    Ref<SceneObject> enemyCard, enemyCards;
    /// Of those cards. There are fewer units.
    int columnsOfAliens = 7, columnsOfUnits = 4;

    Ref<Text> waveName;
    /// Which of the enemies have their cards shown.
    Ref<Button> aliensButton, unitsButton;
    Ref<List> waveButtons;
    Ref<Button> createButton, deleteButton;
    std::vector<Ref<WaveNumber>> numbers;
    Ref<Selector> spawnMode;
    Ref<Button> alwaysRun;

    struct Beginning {
        /// The key of its name.
        std::string title;
        TextAsset waves;

        static void Describe(ClassOf<Beginning>& it);
    };
    /// Whole lists to begin with.
    std::vector<Beginning> templates;
    /// Shows them, and what else can be copied, in the place of the wave.
    Ref<Button> copyButton;
    Ref<SceneObject> editWavePanel, copyPanel;
    Ref<List> templateButtons, otherButtons;
    /// What they do where there are waves, and where there are none.
    Ref<SceneObject> replaceTitle, beginTitle;
    /// Seen while there are others.
    Ref<SceneObject> othersTitle;
    /// Which waves come until there are some here.
    Ref<Text> playedInstead;

    // ---- What its controls do

    void SelectWave(int number);
    void CreateWave();
    void DeleteWave();
    void SetUpAliesKeltarsUI(bool keltars);
    /// All waves are then those of that template.
    void PreloadWaves(const std::string& difficulty);

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    void MakeCards();
    void Show();
    void ShowWaveButtons();
    void ShowWave();
    void ShowCopies();
    void ToggleEnemy(const Enemy& enemy);
    void ChooseSpawnMode(int mode);
    void ReplaceWaves(const std::vector<Wave>& waves);

    /// The one that is shown; none in an empty list.
    const Wave* Shown() const;
    int ShownIndex() const;
    void Edit(const std::function<void(Wave& wave)>& change);

    Ref<WaveKeeper> keeper;
    /// One that was just created may still be on its way.
    int currentIndex = 0;
    int lastShown = -1;
    bool showsUnits = false, isCopying = false;
    std::vector<Ref<Button>> cards;
    std::string title;
};
