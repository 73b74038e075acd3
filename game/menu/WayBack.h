#pragma once

#include "engine/objects/SceneObject.h"

/// On a button that leads back: the Escape key presses it too, when nothing else has a use for that key.
class WayBack : public Component {
public:
    static void Describe(ClassOf<WayBack>&) {}

private:
    void OnFirstFrame() override;
    void Press() const;
};
