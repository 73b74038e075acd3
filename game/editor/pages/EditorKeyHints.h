#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class EditorActor;
class LocalizationUIText;

/// Tells a player at a flat screen what their hands can do now: with the thing that they carry, with the tool
/// for the ground, with what is selected, or with nothing.
class EditorKeyHints : public Component {
public:
    static void Describe(ClassOf<EditorKeyHints>& it);

    // ---- Set by the template

    /// At most one of them is shown; the last four while the mouse works on the table.
    Ref<SceneObject> walking, holding, aiming, overseeing, carrying, selected, working;
    /// Parts of `selected`, for what isn't locked, and for what the map can do without.
    Ref<SceneObject> dragging, deleting;
    /// A part of `holding`, for who wants fast copies.
    Ref<SceneObject> copying;
    /// Parts of several, while something can be taken back, or done again.
    std::vector<Ref<SceneObject>> undoing, redoing;
    /// A part of `walking`, when the crosshair meets a thing, and one of `carrying` for who doesn't aim.
    Ref<SceneObject> draggingByCrosshair, copyingByMouse;
    /// Parts of those four that don't hold at the table.
    std::vector<Ref<SceneObject>> onlyFromAbove;
    /// Parts that hold only there, where the menu hides the crosshair until it is closed.
    std::vector<Ref<SceneObject>> onlyAtTable;
    /// Say with which page the menu opens.
    std::vector<Ref<LocalizationUIText>> pagesOfMenu;
    /// Say what the tool does.
    std::vector<Ref<LocalizationUIText>> jobsOfTool;

private:
    void OnLateFrame() override;

    Ref<SceneObject> Wanted() const;

    /// Whether the map can do without this thing.
    Ref<EditorActor> judged;
    bool canGo = false;
};
