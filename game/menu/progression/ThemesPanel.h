#pragma once

#include "engine/panels/List.h"

/// Offers the ship's themes: a press shows one for a few seconds, in which it can be bought or assigned.
class ThemesPanel : public Component {
public:
    static void Describe(ClassOf<ThemesPanel>& it);

    /// Its rows have the swatches "Bars", "Columns" and "Shields", and the texts "Name" and "Price".
    Ref<List> themes;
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

    void Show();

    /// By its id.
    int selectedTheme = 0;
    /// Seconds; above 0 during a preview.
    float previsualizingTimer = 0;
};
