#pragma once

#include <vector>

#include "engine/panels/List.h"
#include "game/command_ui/settings/Settings.h"

/// The menu's page of settings: a tab for each sheet, and one sheet at a time on the same few rows.
class ContextualUISettings : public Component {
public:
    static void Describe(ClassOf<ContextualUISettings>& it);

    // ---- Set by the template

    /// Beside a grid; its rows are buttons that have a sign and a word.
    Ref<List> tabs;
    /// Names what no tab and no menu above it names.
    Ref<Text> title;
    /// Has the name of the open sheet, and leads back to the tabs, which stand alone. Without it they are
    /// few, and stay beside the rows.
    Ref<Button> back;
    /// Each has a "Switch", a "Button", and a "Label" for its "Choice" or "Field".
    std::vector<Ref<SceneObject>> rows;
    /// One below each row, for what explains it. Without them that shows while one points at the row.
    std::vector<Ref<Text>> notes;
    /// It offers only what a new player is asked.
    bool isFirstStart = false;

    /// Another sheet was opened.
    Event<> Turned;

    /// The open one; -1 while only the tabs are there.
    int Sheet() const { return open; }
    int Count() const { return static_cast<int>(sheets.size()); }
    void Open(int sheet);
    /// Shows what is stored.
    void SetParameters();

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnEnabled() override { SetParameters(); }

    void ShowTabs();
    void ShowTitle();
    void ShowRow(std::size_t row, const Setting& setting);
    /// Does something with the setting of that row.
    void Change(std::size_t row, const std::function<void(const Setting&)>& change);

    std::vector<SettingsSheet> sheets;
    int open = 0;
};
