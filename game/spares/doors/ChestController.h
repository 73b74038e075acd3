#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class Lid;
class Text;

/// A chest whose contents are there only while its lid is open. Kept for levels with chests.
class ChestController : public Component {
public:
    static void Describe(ClassOf<ChestController>& it);

    /// None is the one on its object.
    Ref<Lid> controllable;
    /// Both may be none. The text shows how far it is open.
    Ref<Text> displayText;
    Ref<SceneObject> contentsRoot;
    /// For the log, unless they are empty.
    std::string outputOnMax = "Maximum Reached", outputOnMin = "Minimum Reached";

private:
    void OnCreated() override;
    void ValueChanged(float value);
};
