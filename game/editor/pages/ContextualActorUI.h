#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/editor/pages/PanelBeside.h"
#include "game/editor/pages/PanelOnScreen.h"

class Box;
class Canvas;
class ControlSign;
class EditorActor;
class LocalizationUIText;
struct MapThing;
class Text;
class WorldLine;

/// The small panel beside the thing that is selected, with a line to it. While the mouse is free, it lies
/// over the window, where it hides little else; else it stands in the world and faces the eyes. After a thing
/// was deleted by hand, it stays there and offers to bring it back.
class ContextualActorUI : public Component {
public:
    static void Describe(ClassOf<ContextualActorUI>& it);

    // ---- Set by the template

    Ref<Canvas> canvas;
    /// What stands on the canvas.
    Ref<Box> frame;
    /// On the screen, and in the world.
    Ref<Box> screenLine;
    /// Around the thing on the screen, where many are so small that their outline hardly shows.
    Ref<Text> corners;
    Ref<WorldLine> lineRenderer;
    /// The same as the corners, in the world, and only around small things.
    Ref<Canvas> mark;
    /// What the hands of a headset can do with a thing that one of them holds; the last line is for those who
    /// want fast copies.
    Ref<SceneObject> handHints, copyHint;
    /// How a headset's pointer moves what was just added.
    Ref<SceneObject> addedHint;
    /// How other things join it in a group: what to press, and what that does.
    Ref<ControlSign> groupingKey;
    Ref<LocalizationUIText> grouping;
    /// Way points do nothing in a match without an escort.
    Ref<SceneObject> wayHint;
    /// What the hand menu says, for who has put it away.
    Ref<Text> notice;
    /// What can be set of the thing.
    Ref<SceneObject> settings;
    /// What a maker with a headset has just deleted, and can bring back. At a screen a key does that.
    Ref<SceneObject> deleted;
    Ref<Text> deletedKind;
    /// Hides that, while there is nothing else.
    Ref<SceneObject> closeDeleted;
    /// How many units the window has room for.
    Vector2 screenSize;

    void BringBack();
    void CloseDeleted();

private:
    void OnCreated() override;
    void OnLateFrame() override;

    void ShowRows(const Ref<EditorActor>& thing, const std::vector<MapThing>* gone) const;
    void ShowGrouping(const Ref<EditorActor>& thing) const;
    bool IsPointedAt() const;
    void PlaceOnScreen(const PanelBeside::Subject& subject);
    void PlaceInWorld(const PanelBeside::Subject& subject);

    Vector2 worldSize;
    PanelBeside place;
    PanelOnScreen placeOnScreen;
    /// The thing beside which it is shown.
    Ref<EditorActor> placedFor;
    /// It has yet to go there.
    bool isFresh = true;
    /// One of its buttons may move the thing, or choose its copy. The next press must not meet another button
    /// then.
    bool stays = false;
    /// Of its frame, in units of the canvas.
    float top = 0;
};
