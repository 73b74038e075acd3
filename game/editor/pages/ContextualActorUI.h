#pragma once

#include "engine/objects/SceneObject.h"

class Box;
class Canvas;
class EditorActor;
class Text;
class WorldLine;

/// The small panel beside the thing that is selected, with a line to it. While the mouse is free, it lies
/// over the window, on the side that has more room; else it stands in the world and faces the eyes.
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
    /// Way points do nothing in a match without an escort.
    Ref<SceneObject> wayHint;
    /// How many units the window has room for.
    Vector2 screenSize;

private:
    void OnCreated() override;
    void OnLateFrame() override;

    void PlaceOnScreen(const EditorActor& thing) const;
    void PlaceInWorld(const EditorActor& thing);
    /// Where its middle belongs, as seen from the eyes toward a thing: so far to the right of that for each
    /// metre ahead.
    float Aside(const Quaternion& facing, float reach, Vector2 size);

    Vector2 worldSize;
    /// The thing beside which it is shown, and `Aside` in the last frame.
    Ref<EditorActor> placedFor;
    bool isFresh = true;
    float aside = 0;
    /// By so many it stands nearer to the eyes than the thing.
    int steps = 0;
};
