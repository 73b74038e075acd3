#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/editor/MapThings.h"

class Button;
class EditorActor;
class List;
class Selector;
class Switch;
class Text;

/// Shows what can be set of the thing that is selected, and does it. Rows that don't concern it are hidden;
/// what only the master may change can't be used by others.
class ActorEditorUI : public Component {
public:
    static void Describe(ClassOf<ActorEditorUI>& it);

    // ---- Set by the template

    Ref<Text> type, polys;
    /// Neutral, then one for each team.
    std::vector<Ref<Button>> teamButtons;
    std::vector<Ref<Button>> stageButtons;
    Ref<Selector> restrictionsSel, rewardTypeSelector, rewardDetailSelector;
    /// All that a crate can hold of its kind, opened by the word between the selector's arrows.
    Ref<SceneObject> rewardPanel;
    Ref<List> rewardList;
    Ref<Switch> gravityDisable;
    /// Seconds until a door opens.
    Ref<Text> openingTime;
    /// Lines for the size of all sides, for width, height and depth.
    std::vector<Ref<SceneObject>> sizes;
    Ref<Button> btnClone, btnLock, btnUndo, breakPrefabBtn, btnDelete;

    // ---- What its controls do

    /// -1 is neutral.
    void SetActorTeam(int teamId);
    void SetActorStage(int stage);
    void ChangeDoorTime(int seconds);
    /// Of one side, or of all with -1.
    void MultiplyScale(int axis);
    void DivideScale(int axis);
    void RestoreScale(int axis);
    void CloneActor();
    void ToggleLock();
    void Undo();
    void BreakPrefab();
    void DestroyActor();

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnEnabled() override { Show(); }

    void Follow();
    void NoteMove();
    void Show();
    void ShowTeamAndStage(const MapThing& thing) const;
    void ShowCrate(const MapThing& thing) const;
    void ShowSizes(const MapThing& thing) const;
    void Scale(int axis, const std::function<Vector3(const MapThing&)>& sizes);
    void SetRewardType(int kind);
    void SetRewardDetail(int detail);
    void OpenRewards();
    void Change(const std::function<void(MapThing&)>& change) const;

    Ref<EditorActor> selActor;
    /// As it was before its last move, and as it is.
    MapThing before, known;
};
