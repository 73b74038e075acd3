#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class Selector;
class Switch;
class Tooltip;

/// The rows of the editor's settings: each shows and changes one of the `EditorOptions`, something of this
/// player's rig or, in god mode, of the map's record. Which rows there are, and in which list, stands in its
/// source.
class EditorSettingsUI : public Component {
public:
    static void Describe(ClassOf<EditorSettingsUI>& it);

    // ---- Set by the template

    /// One about how things are placed, one for all else.
    Ref<SceneObject> placing, others;
    /// For god mode.
    Ref<SceneObject> flagsOfMap, tabOfFlags;
    /// Templates.
    Ref<SceneObject> switchRow, selectorRow;

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnEnabled() override { InitUI(); }

    Ref<Switch> AddSwitch(const char* title, SceneObject& list) const;
    void AddSwitches();
    void AddFlags();
    void AddSelectors();
    void ShowTitles();
    void ShowRowsForHeadset() const;
    void ExplainPrecisionMode() const;
    void InitUI();
    void SetPlayerSize(int size);
    void ShowMap();

    std::vector<Ref<Switch>> switches, flags;
    Ref<Switch> precisionMode;
    Ref<Tooltip> precisionTip;
    Ref<Selector> gridSize, snapDegreesAngle, playerSize, platform;
};
