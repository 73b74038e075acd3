#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"
#include "game/match/modes/MatchMode.h"

class Text;

/// Writes what the present lesson asks for where else the mission stands, with an arrow to where that is
/// while the player looks elsewhere. In other matches it writes only of what calls the player while it lies
/// out of view, and of what has to be named to be known.
class LessonLine : public Component {
public:
    static void Describe(ClassOf<LessonLine>& it);

    /// Below a strip, whose object stands below this one.
    Ref<Text> line;
    /// Beside it, to the right; it turns.
    Ref<SceneObject> arrow;

private:
    void OnLateFrame() override;

    /// Of this player, in a match without lessons.
    static std::optional<MatchMode::Errand> Errand();
    void PointTo(std::optional<Vector3> goal) const;
};
