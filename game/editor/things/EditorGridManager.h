#pragma once

#include "engine/objects/SceneObject.h"

/// The lines on the table to which things snap, drawn over hills and hollows. They are seen while the
/// player's options say so. It belongs beside a `BuiltMesh`, below the `MapTable`.
class EditorGridManager : public Component {
public:
    static void Describe(ClassOf<EditorGridManager>&) {}

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    void Draw() const;

    bool isOld = false;
    float age = 0;
};
