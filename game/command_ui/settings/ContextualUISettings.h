#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "game/command_ui/settings/Settings.h"

class Selector;

/// The menu's page of settings. It shows one sheet at a time on the same few rows.
class ContextualUISettings : public Component {
public:
    static void Describe(ClassOf<ContextualUISettings>& it);

    // Set by the template.
    Ref<Selector> sheetSelector;
    /// Each has a "Switch", a "Button", and a "Label" for its "Choice" or "Field".
    std::vector<Ref<SceneObject>> rows;
    /// It offers only what a new player is asked.
    bool isFirstStart = false;

    /// Shows what is stored.
    void SetParameters();

private:
    void OnCreated() override;
    void OnEnabled() override { SetParameters(); }

    static void ShowRow(SceneObject& row, const Setting& setting);
    /// Does something with the setting of that row.
    void Change(std::size_t row, const std::function<void(const Setting&)>& change);

    std::vector<SettingsSheet> sheets;
};
