#pragma once

#include <optional>
#include <vector>

#include "engine/classes/Ref.h"
#include "engine/maths/Vector.h"
#include "game/editor/things/Holders.h"

class EditorActor;
class MovedThings;

/// Which things stand on others at one moment. Once those are gone, or somewhere else, what stood on them
/// comes down onto what is below:
///
///     const StandingThings before({floor});
///     network->Destroy(floor->object);
///     before.ComeDown();
///
/// If they have grown instead, it stands on top of them again. A ceiling that hangs between others comes down
/// with the last that holds it.
///
/// What a maker has left in the air stays there, and so does all while nothing falls.
class StandingThings {
public:
    /// On these, or on what stands on these.
    explicit StandingThings(std::vector<Ref<EditorActor>> feet);

    /// As a part of what this player does in the same frame, and takes back with it.
    void ComeDown() const;
    /// With others that this player has moved in the same go.
    void ComeDown(MovedThings& moved) const;

    /// Where it comes to rest that far below, on anything or only on these. It must be carried, or would rest
    /// on itself.
    static std::optional<Vector3> RestBelow(const EditorActor& thing, Vector3 place,
                                            const std::vector<Ref<EditorActor>>& only = {});

private:
    struct Standing {
        Ref<EditorActor> thing;
        Vector3 place;
        Holders::Hold hold;
    };

    /// The lowest first.
    std::vector<Standing> all;
};
