#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/classes/ClassOf.h"
#include "engine/input/InputSource.h"
#include "engine/input/TrackedPose.h"
#include "engine/maths/Vector.h"

/// Plays in the place of a person: what code says, or a file.
///
///     player->Do({.seconds = 2, .hold = {Key::W, Key::LeftShift}});
///
///     [{ "at": 1.5, "seconds": 2, "hold": ["W", "LeftShift"] }, { "at": 4, "type": "hello" }]
class ScriptedInput : public InputSource {
public:
    struct PartAt {
        BodyPart part = BodyPart::Head;
        Vector3 position;
        Quaternion rotation;

        static void Describe(ClassOf<PartAt>& it);
    };
    struct Deed {
        /// Seconds from now, or from the first frame of a file.
        float at = 0;
        /// How long it takes; a frame at least.
        float seconds = 0;
        std::vector<Key> hold;
        float pressure = 1;
        /// In pixels to the right and up, spread over the time.
        Vector2 moveMouse;
        std::string type;
        /// Parts of the body stay where they are put.
        std::vector<PartAt> place;

        static void Describe(ClassOf<Deed>& it);
    };

    ScriptedInput() = default;
    /// Throws when the text is malformed; what else is wrong is logged and left out. Messages call it `name`.
    ScriptedInput(std::string_view text, const std::string& name);

    void Do(Deed deed);
    bool IsDone() const { return deeds.empty(); }

    struct Felt {
        Side side;
        float strength, seconds, frequency;
    };
    std::vector<Felt> felt;

    void Read(Input& input) override;
    void Vibrate(Side side, float strength, float seconds, float frequency) override;

private:
    struct Begun {
        Deed deed;
        /// How much of it is done, 0 to 1.
        float share = 0;
        bool hasBegun = false;
    };
    /// False when it is over.
    bool Advance(Begun& begun, Input& input) const;

    double now = 0;
    std::vector<Begun> deeds;
};
