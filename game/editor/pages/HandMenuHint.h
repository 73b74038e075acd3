#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class ZelvorPlayerController;

/// Tells a maker with a headset what the hands can do: over the land, where everybody looks first, and
/// in precision mode beside a hand. Each line stays until that was done. At a flat screen
/// `EditorKeyHints` do this.
class HandMenuHint : public Component {
public:
    static void Describe(ClassOf<HandMenuHint>& it);

    // ---- Set by the scene
    Ref<SceneObject> sign;
    /// Its lines about things, and about precision mode.
    Ref<SceneObject> adding, taking, precisely;
    /// In precision mode, where grips hold the land, so that things are taken in another way.
    Ref<SceneObject> takingFinely, holdingLand, stroking, leaving;

private:
    void OnLateFrame() override;

    /// True while there is something to say.
    bool ShowLines(const ZelvorPlayerController& rig);
    bool Show(const Ref<SceneObject>& line, bool isPossible, bool isDone);
    void PlaceAtTable(Vector3 eyes) const;

    std::vector<Ref<SceneObject>> known;
};
