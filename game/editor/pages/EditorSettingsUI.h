#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class Selector;
class Switch;

/// The rows of the editor's settings: each shows and changes one of the `EditorOptions`, or something of this
/// player's rig. Which rows there are, and in which list, stands in its source.
class EditorSettingsUI : public Component {
public:
    static void Describe(ClassOf<EditorSettingsUI>& it);

    // ---- Set by the template

    /// One about how things are placed, one for all else.
    Ref<SceneObject> placing, others;
    /// Templates.
    Ref<SceneObject> switchRow, selectorRow;

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnEnabled() override { InitUI(); }

    void AddSwitches();
    void AddSelectors();
    void ShowTitles();
    void InitUI();
    void SetPlayerSize(int size);
    void ShowPlatform();

    std::vector<Ref<Switch>> switches;
    Ref<Switch> precisionMode;
    Ref<Selector> gridSize, snapDegreesAngle, playerSize, platform;
    float floorHeight = 0;
};
