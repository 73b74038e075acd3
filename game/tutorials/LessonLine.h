#pragma once

#include "engine/objects/SceneObject.h"

class Text;

/// Writes what the present lesson asks for where else the mission stands.
class LessonLine : public Component {
public:
    static void Describe(ClassOf<LessonLine>& it);

    /// Below its object, which stays active.
    Ref<Text> line;

private:
    void OnLateFrame() override;
};
