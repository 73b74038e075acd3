#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class EditorActor;

/// Shows in the editor which triggers belong to which zone that hides what isn't seen: they have its colour.
/// One that touches none is violet as on its card, which is seen on snow too, and says so.
class OcclusionColours : public Component {
public:
    static void Describe(ClassOf<OcclusionColours>& it);

    /// A template, set by the scene.
    Ref<SceneObject> words;

private:
    void OnCreated() override;

    void PaintAll();
    void SayWhichAreAlone(const std::vector<Ref<EditorActor>>& triggers);

    /// As many as there ever were to show.
    std::vector<Ref<SceneObject>> signs;
};
