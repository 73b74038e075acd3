#pragma once

#include <set>
#include <utility>
#include <vector>

#include "engine/classes/Ref.h"
#include "engine/maths/Vector.h"
#include "engine/physics/Bounds.h"

class EditorActor;

/// What holds the things of the map that are in the air, as all are now: those on which they stand. Floors
/// and roofs of buildings also hang between the pieces at their sides.
class Holders {
public:
    using Things = std::vector<Ref<EditorActor>>;
    struct Hold {
        Things below, beside;
    };

    /// In metres of the played world. What stands is never quite exact.
    static constexpr float Gap = 0.1f;

    Holders();

    static bool IsInAir(const EditorActor& thing);
    /// Those on which a thing would stand there.
    static Things Below(const EditorActor& thing, Vector3 place);

    /// All that may touch it.
    Things Near(const EditorActor& thing) const;
    Hold Of(const EditorActor& thing) const;

    enum class Others { Hold, MustBeHeld };
    /// Which of these, all in the air, nothing holds, be it by way of more of them. Others do, or only those
    /// that are held from the ground.
    std::set<const EditorActor*> Unheld(Things things, Others others) const;

private:
    /// With the space that each takes. The physics need much longer to find what is near a piece.
    std::vector<std::pair<Ref<EditorActor>, Bounds>> all;
};
