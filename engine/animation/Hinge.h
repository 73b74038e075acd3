#pragma once

#include <string>
#include <vector>

#include "engine/animation/Skeleton.h"

/// Moves some bones of the `Skeleton` above between their rest and a second pose: a ramp, landing gear. It
/// has the last word over clips.
class Hinge : public Component {
public:
    static void Describe(ClassOf<Hinge>& it);

    struct Part {
        std::string bone;
        /// From the rest to the second pose, along the model's axes: in degrees, and in metres.
        Vector3 turn, shift;

        static void Describe(ClassOf<Part>& it);
    };

    std::vector<Part> parts;
    /// For the whole way.
    float seconds = 1;
    /// It is on its way to the second pose, or there.
    bool isSwung = false;

    /// Puts it there at once: 0 is the rest, 1 the second pose. It moves on from there unless `seconds` is 0.
    void Show(float share);
    float Share() const { return shown; }

private:
    struct Rest {
        int bone = 0;
        Vector3 position;
        Quaternion rotation;
    };

    void OnCreated() override;
    void OnLateFrame() override;

    Ref<Skeleton> skeleton;
    /// Of the parts, seen from the skeleton's object.
    std::vector<Rest> rests;
    float shown = 0;
};
