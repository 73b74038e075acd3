#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/editor/draft/MapThings.h"

class Button;
class EditorActor;
class List;
class Selector;
class Switch;
class Text;

/// Shows what can be set of the thing that is selected, and does it. Rows that don't concern it are hidden;
/// what only the master may change can't be used by others, who are told so.
class ActorEditorUI : public Component {
public:
    static void Describe(ClassOf<ActorEditorUI>& it);

    // ---- Set by the template

    Ref<Text> type, polys;
    /// What it does, for things that don't show it.
    Ref<Text> about;
    /// Why others can't use some of it.
    Ref<SceneObject> onlyMasterTxt;
    /// Neutral, then one for each team.
    std::vector<Ref<Button>> teamButtons;
    std::vector<Ref<Button>> stageButtons;
    Ref<Selector> restrictionsSel, rewardTypeSelector, rewardDetailSelector;
    /// All that a crate can hold of its kind, opened by the word between the selector's arrows.
    Ref<SceneObject> rewardPanel;
    Ref<List> rewardList;
    Ref<Switch> gravityDisable;
    /// Seconds until the doors of the group open; no number while they differ.
    Ref<Text> openingTime;
    /// Lines for the size of all sides, for width, height and depth.
    std::vector<Ref<SceneObject>> sizes;
    Ref<Button> btnClone, btnLock, btnOwnSize, btnUndo, breakPrefabBtn, btnDelete;

    // ---- What its controls do

    /// -1 is neutral.
    void SetActorTeam(int teamId);
    void SetActorStage(int stage);
    void ChangeDoorTime(int seconds);
    /// Of one side, or of all with -1; a group grows with the thing.
    void MultiplyScale(int axis);
    void DivideScale(int axis);
    /// As it is typed.
    void SetActorScaleAxis(int axis, const std::string& size);
    void RestoreScale();
    void CloneActor();
    void ToggleLock();
    void Undo();
    void BreakPrefab();
    void DestroyActor();
    void Close();

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnEnabled() override { Show(); }
    void OnFrame() override;

    void Follow();
    void Show();
    bool HasRowsForMaster() const;
    void ShowTeamAndStage(const MapThing& thing) const;
    void ShowCrate(const MapThing& thing) const;
    /// Others, and who takes a deed back, may change any of the group.
    void ShowDoorTime() const;
    void ShowSizes() const;
    void Scale(int axis, float by);
    void Resize(Vector3 scale);
    void SetRewardType(int kind);
    void SetRewardDetail(int detail);
    void OpenRewards();
    std::vector<Ref<EditorActor>> Doors() const;
    void Change(const std::function<void(MapThing&)>& change) const;

    Ref<EditorActor> selActor;
    /// Of the map, by when the sizes were shown.
    int changes = 0;
};
