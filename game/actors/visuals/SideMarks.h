#pragma once

#include <vector>

#include "engine/maths/Colour.h"
#include "engine/objects/SceneObject.h"

class Drawn;
class ZelvorActor;

/// While the player looks down on the field, lays a ring in the colour of its side under everything that
/// fights; under what a friend has, in that one's own colour. It costs nothing at other times.
class SideMarks : public Component {
public:
    static void Describe(ClassOf<SideMarks>& it);

    /// Templates: one metre across, and flat. Foes have one of another shape, for who can't tell the colours
    /// apart.
    Ref<SceneObject> mark, foeMark;
    Colour ownColour, rivalColour, alienColour;

private:
    void OnLateFrame() override;

    void Lay(Drawn& ring, ZelvorActor& actor) const;
    Colour ColourOf(const ZelvorActor& actor) const;

    struct Rings {
        std::vector<Ref<Drawn>> all;
        /// The first so many are in use.
        std::size_t shown = 0;
    };
    Rings friends, foes;
};
