#pragma once

#include <map>

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"

/// Offers the ship's themes: a press shows one for a few seconds, in which it can be bought or assigned.
class ThemesPanel : public Component {
public:
    static void Describe(ClassOf<ThemesPanel>& it);

    /// Has the swatches "Bars", "Columns" and "Shields", and the texts "Name" and "Price".
    Ref<SceneObject> btnThemePrefab;
    Ref<SceneObject> themesPanel;
    Ref<Button> btnBuy, btnAssignTheme;
    Ref<Text> previsTimer;
    /// Says which level opens the themes.
    Ref<SceneObject> blockPanel;

    void ShowDescription(int theme);
    /// Doesn't assign it.
    void BuyTheme();
    void AssignTheme();
    void DisablePrevis();

private:
    void OnFirstFrame() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

    void LoadThemes();
    void Show();

    /// By the id of their theme.
    std::map<int, Ref<Button>> themeButtonInstances;
    int selectedTheme = 0;
    /// Seconds; above 0 during a preview.
    float previsualizingTimer = 0;
};
