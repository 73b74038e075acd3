/*
 * Finds where a moved piece would join the pieces around it, by pairing its own snap points with
 * theirs. `JoinFrom` looks for the best place near the wanted one: `Meets` says which kinds of
 * points fit, `TurnToMeet` how the piece must turn, and the helpers refuse places that are taken.
 * It moves nothing itself and just returns the place. `MeetingOf` separately reports which points
 * are close to the piece as it lies now, and whether it has joined.
 */
#include "game/editor/things/SnapPointController.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/PieceKind.h"

namespace {

/// Those of other pieces. What is carried along keeps its place.
std::vector<Ref<SnapPointController>> PointsAround(const SceneObject& piece) {
    std::vector<Ref<SnapPointController>> points = FindAll<SnapPointController>();
    std::erase_if(points, [&](const Ref<SnapPointController>& point) {
        const Ref<EditorActor> neighbour = point->object.GetAbove<EditorActor>();
        // Without the second test a piece would join itself.
        return !neighbour || &neighbour->object == &piece || neighbour->IsCarried();
    });
    return points;
}

/// Which of two turns is nearer to the wanted one.
Quaternion Nearer(Quaternion wanted, Quaternion one, Quaternion other) {
    return Angle(wanted, one) <= Angle(wanted, other) ? one : other;
}

const EditorActor& PieceOf(const SnapPointController& point) {
    // Every point given to this must have an `EditorActor` above it. `PointsAround` sees to that
    // for the others, and the piece itself has to be one.
    return *point.object.GetAbove<EditorActor>();
}

bool IsWall(const EditorActor& thing) {
    return PieceKind::Of(thing.Thing().actor).isWall;
}

/// A wall stands right there, such as an archway that another one would close.
bool IsTaken(Vector3 place, const std::vector<Ref<SnapPointController>>& around) {
    constexpr float Near = 0.02f;
    return std::ranges::any_of(around, [&](const Ref<SnapPointController>& point) {
        return point->isFoot && Distance(point->transform.Position(), place) < Near;
    });
}

/// Another floor would lie in the same place, with its edge on this one's. Roofs do lie on floors.
bool IsDoubled(const std::vector<Ref<SnapPointController>>& own, const Transform& look,
               const Company::Place& place, const std::vector<Ref<SnapPointController>>& around) {
    constexpr float Near = 0.002f, Alike = 0.9f;
    // The turn from how the piece lies now to how it would lie. With it, its points are put where
    // they would be at the offered place, without moving anything.
    const Quaternion turn = place.rotation * look.Rotation().Inverse();
    return std::ranges::any_of(own, [&](const Ref<SnapPointController>& point) {
        const Vector3 there = place.position + turn * (point->transform.Position() - look.Position()),
                      out = turn * point->transform.Forward();
        // Floors side by side have edges that look at each other. Edges in one spot that look the
        // same way, within about 25 degrees, mean that one floor covers the other.
        return (point->isEdge || point->isEave) &&
               std::ranges::any_of(around, [&](const Ref<SnapPointController>& other) {
                   return other->isEdge == point->isEdge && other->isEave == point->isEave &&
                          Distance(other->transform.Position(), there) < Near &&
                          Dot(other->transform.Forward(), out) > Alike;
               });
    });
}

}  // namespace

void SnapPointController::Describe(ClassOf<SnapPointController>& it) {
    it.Field("isEdge", &SnapPointController::isEdge);
    it.Field("isEave", &SnapPointController::isEave);
    it.Field("isFoot", &SnapPointController::isFoot);
    it.Field("isTop", &SnapPointController::isTop);
    it.Field("isDoorway", &SnapPointController::isDoorway);
    it.Field("isDoor", &SnapPointController::isDoor);
}

void SnapPointController::OnFirstFrame() {
    if (!WorldEditor::instance)
        object.Destroy();
}

// Not the same both ways: this is the point of the piece that moves, the other one stands. Where a
// top is involved, just an edge or eave of the moving piece fits, so a floor can be laid on a
// wall, but a point that is merely a top can't be pushed up under a floor.
bool SnapPointController::Meets(const SnapPointController& other) const {
    // Asked first, so a door fits a doorway and nothing else, whatever other flags the points
    // have.
    if (isDoor || other.isDoor)
        return isDoorway || other.isDoorway;
    // A wall stands, and hangs from no ceiling.
    if (isTop || other.isTop)
        return isEdge || isEave;
    if ((isEave && IsWall(PieceOf(other))) || (other.isEave && IsWall(PieceOf(*this))))
        return false;
    // A foot needs an edge on one of the two sides. Points that are neither feet nor caught above
    // all fit each other.
    return isFoot || other.isFoot ? isEdge || other.isEdge : true;
}

Quaternion SnapPointController::TurnToMeet(const SnapPointController& other, Quaternion onPiece,
                                           Quaternion wanted) const {
    constexpr float HalfCorner = 45;
    // `onPiece` is the point's rotation as seen from the piece. Undoing it with `back` gives the
    // turn of the whole piece that makes its point look straight against the other.
    const Quaternion there = other.transform.Rotation(), back = onPiece.Inverse(),
                     facing = there * Quaternion::Euler(0, 180, 0) * back;
    // Here the piece may also stand the other way round, with both points looking the same way;
    // the turn closer to the wanted one is taken.
    if (isFoot || other.isFoot || other.isTop)
        return Nearer(wanted, facing, there * back);
    // Two walls can also form a corner. Wanted 50 degrees off the straight line, the piece is 40
    // from the corner and takes it; at 30 degrees off it stays straight.
    if (IsWall(PieceOf(*this)) && IsWall(PieceOf(other)))
        for (const float corner : {-90.0f, 90.0f})
            if (const Quaternion around = facing * Quaternion::Euler(0, corner, 0);
                Angle(wanted, around) < HalfCorner)
                return around;
    return facing;
}

std::optional<Company::Place> SnapPointController::JoinFrom(
    const SceneObject& piece, const Company::Place& wanted,
    const std::function<bool(const Company::Place&)>& mayGo) {
    // A wall near a floor is more often meant to stand along its edge than to lead away from it.
    constexpr float Reach = 0.05f, Alike = 0.9f, AwayFromFloor = 2;
    // Tries each pair of points and keeps the allowed place with the smallest detour. Nothing is
    // returned when the piece has no points or no pair passes.
    const std::vector<Ref<SnapPointController>> own = piece.GetAllBelow<SnapPointController>();
    if (own.empty())
        return {};
    const bool isWall = IsWall(*piece.Get<EditorActor>());
    // While it is in a hand, its look shows where it would go.
    const Transform& now = piece.FindChild("Look")->transform;
    const Quaternion back = now.Rotation().Inverse();
    // Weighted distances can come up to twice the reach, so the search starts there. A wall's side
    // 0.03 from a floor's edge counts as 0.06 and loses to its foot at 0.04.
    float nearest = Reach * AwayFromFloor;
    std::optional<Company::Place> joined;
    const std::vector<Ref<SnapPointController>> around = PointsAround(piece);
    for (const Ref<SnapPointController>& other : around)
        for (const Ref<SnapPointController>& point : own) {
            // From the look to the point, in the look's own space, so that it holds for any place
            // and turn.
            const Vector3 arm = back * (point->transform.Position() - now.Position());
            const Vector3 there = wanted.position + wanted.rotation * arm;
            const float distance = Distance(there, other->transform.Position()),
                        detour = distance * (isWall && !point->isFoot && other->isEdge ? AwayFromFloor : 1);
            // The reach is measured unweighted. Of equal detours the first one stays.
            if (distance >= Reach || detour >= nearest || !point->Meets(*other))
                continue;
            const Quaternion turn =
                point->TurnToMeet(*other, back * point->transform.Rotation(), wanted.rotation);
            // Puts the two points exactly together: with the other at x 5 and an arm of 1 along x
            // after the turn, the piece goes to 4. The wanted scale is kept.
            const Company::Place place{other->transform.Position() - turn * arm, turn, wanted.scale};
            // Two feet that meet would turn it on its head.
            if (Dot(turn.Up(), PieceOf(*other).transform.Up()) < Alike ||
                (isWall && IsTaken(place.position, around)) || IsDoubled(own, now, place, around) ||
                !mayGo(place))
                continue;
            // Set only once all tests have passed, or a refused place would shut out an allowed
            // one a little farther away.
            nearest = detour;
            joined = place;
        }
    return joined;
}

SnapPointController::Meeting SnapPointController::MeetingOf(const SceneObject& piece) {
    // Wider than the reach for joining, so points show up before the piece snaps to them.
    constexpr float Near = 0.1f, Touching = 0.001f;
    const std::vector<Ref<SnapPointController>> own = piece.GetAllBelow<SnapPointController>();
    Meeting meeting;
    if (own.empty())
        return meeting;
    for (const Ref<SnapPointController>& other : PointsAround(piece)) {
        const Vector3 place = other->transform.Position();
        float nearest = Near;
        for (const Ref<SnapPointController>& point : own)
            nearest = std::min(nearest, Distance(point->transform.Position(), place));
        // Joining puts points in the same spot, so a millimetre is enough to tell it from being
        // merely near. Only distance counts here, not whether the kinds of points fit.
        meeting.isJoined |= nearest < Touching;
        if (nearest < Near)
            meeting.points.push_back(place);
    }
    return meeting;
}
