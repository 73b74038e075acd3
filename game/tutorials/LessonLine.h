#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"
#include "game/match/modes/MatchMode.h"

class Canvas;
class Text;

/// Writes what the present lesson asks for where else the mission stands, with an arrow to where that is
/// while the player looks elsewhere. In other matches it writes only of what calls the player while it lies
/// out of view. In a headset it rises above the signs in the world that it would hide.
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
    void StandClear();
    /// In units of the canvas, from its usual place.
    float RiseWanted(const Canvas& view) const;

    float rise = 0;
};
