#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/editor/things/Company.h"

/// On a child of a piece: here another piece can join it, with such a point of its own, each facing the
/// other. Walls stand along the edges of floors, with either side out, and meet other walls around corners,
/// as they are turned; floors and roofs lie on their tops, over either side. There are none in matches.
class SnapPointController : public Component {
public:
    static void Describe(ClassOf<SnapPointController>& it);

    // ---- Set by the template
    /// Of a floor.
    bool isEdge = false;
    /// Of a roof.
    bool isEave = false;
    /// Of a wall, facing out of one of its sides: a foot meets edges only, and a top also eaves.
    bool isFoot = false, isTop = false;
    /// A foot in a doorway, and what stands there and nowhere else: a door.
    bool isDoorway = false, isDoor = false;

    /// Where a piece that is carried to a place joins another one, as upright as that; none when none is near
    /// enough where it may go.
    static std::optional<Company::Place> JoinFrom(
        const SceneObject& piece, const Company::Place& wanted,
        const std::function<bool(const Company::Place&)>& mayGo = [](const Company::Place&) { return true; });

    /// The points of a piece that is carried, and of others, which are near each other now.
    struct Meeting {
        std::vector<Vector3> points;
        bool isJoined = false;
    };
    static Meeting MeetingOf(const SceneObject& piece);

private:
    void OnFirstFrame() override;

    /// Of the piece that is carried.
    bool Meets(const SnapPointController& other) const;
    /// How the piece stands then, as near as it can be to what is wanted. This point is turned so on it.
    Quaternion TurnToMeet(const SnapPointController& other, Quaternion onPiece, Quaternion wanted) const;
};
