#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/things/EditorActor.h"

/// Takes along what stands on the ground when that is raised or lowered, a moment later and for all players.
/// It belongs beside the `GroundDraft`.
class GroundFollowers : public Component {
public:
    static void Describe(ClassOf<GroundFollowers>& it) { it.RunsAfter<GroundDraft>(); }

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    float HeightBefore(Vector3 place) const;

    void Begin();
    void NoteGround() { quiet = 0; }

    /// On which they stand.
    GroundSheet known;
    int knownSize = 1;
    std::vector<Ref<EditorActor>> waiting;
    /// Seconds since somebody has touched it; below 0 all stand where they should.
    float quiet = -1;
};
