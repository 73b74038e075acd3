#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/player/Controls.h"

/// Names the few buttons that a newcomer with a headset needs, as they are on the controllers in the hands.
class ButtonHints : public Component {
public:
    static void Describe(ClassOf<ButtonHints>& it);

    struct Hint {
        Controls::Deed deed = Controls::Deed::Walk;
        /// With a "Key" and a "Job"; hidden where there is no such button.
        Ref<SceneObject> row;

        static void Describe(ClassOf<Hint>& it);
    };
    std::vector<Hint> hints;

private:
    /// Another controller may be taken at any time.
    void OnLateFrame() override;
};
