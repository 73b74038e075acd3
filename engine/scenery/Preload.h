#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

/// Has the models of what a scene will create later loaded with the scene, and kept while this lives, so that
/// no frame waits for them: all that a `ModelSearch` finds. A scene has one at most; where nothing is drawn
/// it does nothing.
class Preload : public Component {
public:
    static void Describe(ClassOf<Preload>& it) { it.Field("templates", &Preload::templates); }

    /// Names of those that code creates by name. More may be added at any time.
    std::vector<std::string> templates;
};
