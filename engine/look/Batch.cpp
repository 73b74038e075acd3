/*
 * Joins the meshes of many members into one figure with a part for each paint, and decides in each
 * frame whether that figure is drawn in their place. Add and Remove drop the joined figure through
 * Split, which also sets how long to wait. Update counts that wait down and calls Join at its end.
 * Join leaves the figure, its box and the farthest reach of its members' finer levels, from which
 * Face works out whether the figure stands in and is shown.
 */
#include "engine/look/Batch.h"

#include <algorithm>
#include <cmath>

#include "engine/look/CardNumbers.h"
#include "engine/look/MeshLikeness.h"
#include "engine/look/Weathering.h"
#include "engine/maths/Numbers.h"

namespace {

/// Metres. Larger squares need fewer draws, but more of them lies outside the picture and its shadows.
constexpr float Square = 24;
// Counted in calls of Update. A change after joining starts again at 200, so the 200th Update
// after it is the first that can join.
constexpr int FramesOfCalm = 200;

/// Collects meshes at their places, sorted by paint.
class Joiner {
public:
    void Add(const Mesh& mesh, const Matrix& place, const Outfit& worn) {
        const auto start = std::uint32_t(joined.positions.size());
        const bool isMirrored = Dot(Cross(place.right, place.up), place.forward) < 0;
        // The cross products keep normals upright on surfaces that are stretched unevenly. With a
        // scale of (2, 1, 1) the normal (1, 1, 0) becomes (1, 2, 0), still at right angles to the
        // slope (1, -1, 0), which becomes (2, -1, 0). In a mirrored place they point inwards,
        // hence the factor -1 below. Their length is not kept.
        const Matrix turn{Cross(place.up, place.forward),
                          Cross(place.forward, place.right),
                          Cross(place.right, place.up),
                          {}};
        for (std::size_t i = 0; i < mesh.positions.size(); i++) {
            joined.positions.push_back(place.Point(mesh.positions[i]));
            joined.normals.push_back(turn.Vector(mesh.normals[i]) * (isMirrored ? -1.0f : 1.0f));
        }
        // One corner number picks from all of these lists, so each must grow by as many entries as
        // there are positions.
        joined.texturePlaces.insert(joined.texturePlaces.end(), mesh.texturePlaces.begin(),
                                    mesh.texturePlaces.end());
        joined.colours.insert(joined.colours.end(), mesh.colours.begin(), mesh.colours.end());
        for (std::size_t i = 0; i < mesh.parts.size(); i++) {
            // Parts beyond the last paint share it: with two paints, parts 0, 1 and 2 take paints
            // 0, 1 and 1. There must be one paint at least.
            std::vector<std::uint32_t>& corners = CornersOf(worn.paints[std::min(i, worn.paints.size() - 1)]);
            const Mesh::Part& part = mesh.parts[i];
            // The height has to be taken from the mesh's own position and kept in the colour,
            // since the joined positions already include the place.
            if (worn.paints[std::min(i, worn.paints.size() - 1)]->isWeathered)
                for (const std::uint32_t corner : std::span(mesh.corners).subspan(part.first, part.count))
                    joined.colours[start + corner].a = HeightAsCover(mesh.positions[corner].y);
            // A mirrored place turns triangles inside out. Reading the part backwards turns them
            // back: a b c d e f becomes f e d c b a.
            for (std::uint32_t j = 0; j < part.count; j++)
                corners.push_back(start + mesh.corners[part.first + (isMirrored ? part.count - 1 - j : j)]);
        }
    }

    // Numbers the parts in the order of `paints`, so that part 2 wears paint 2. Call it once, as
    // it appends to the joined mesh, and keep the joiner while the result is in use.
    const Mesh& Finish() {
        for (const std::vector<std::uint32_t>& corners : cornersOfPaints) {
            joined.parts.push_back({int(joined.parts.size()), std::uint32_t(joined.corners.size()),
                                    std::uint32_t(corners.size())});
            joined.corners.insert(joined.corners.end(), corners.begin(), corners.end());
        }
        return joined;
    }

    std::vector<std::shared_ptr<const LoadedPaint>> paints;

private:
    // Paints are told apart by pointer, not by content. The reference holds only until the next
    // call, which may add a list and move the others.
    std::vector<std::uint32_t>& CornersOf(const std::shared_ptr<const LoadedPaint>& paint) {
        const auto number = std::size_t(std::ranges::find(paints, paint) - paints.begin());
        if (number == paints.size()) {
            paints.push_back(paint);
            cornersOfPaints.emplace_back();
        }
        return cornersOfPaints[number];
    }

    Mesh joined;
    std::vector<std::vector<std::uint32_t>> cornersOfPaints;
};

}  // namespace

// Rounds down before it truncates: x = -10 gives -0.42 and so column -1. Truncating alone would
// give 0 and make the squares around the origin twice as wide. Height does not count.
Batch::Key Batch::Key::Of(const MeshLikeness& likeness) {
    const Vector3 place = likeness.Centre() / Square;
    const Outfit& wears = likeness.Wears();
    return {Truncate(std::floor(place.x)), Truncate(std::floor(place.z)),
            likeness.drawn.object.layer,   wears.castsShadows,
            wears.receivesShadows,         wears.turn};
}

// Keeps a bare pointer, so a member has to be removed before it is destroyed.
void Batch::Add(MeshLikeness& member) {
    members.push_back(&member);
    member.batch = this;
    Split();
}

void Batch::Remove(MeshLikeness& member) {
    std::erase(members, &member);
    member.batch = nullptr;
    Split();
}

// A wait of 1 is left as it is: a new batch joins at its first Update with time for it, and one
// that is already due stays due. The box and reach of the old figure remain, but Face does not use
// them without a figure.
void Batch::Split() {
    if (framesToWait != 1)
        framesToWait = FramesOfCalm;
    figure = nullptr;
    standsIn = false;
}

void Batch::Update() {
    if (framesToWait == 1 && members.size() > 1 && !store.HasTime())
        return;  // it stays due
    if (framesToWait > 0 && --framesToWait == 0 && members.size() > 1)
        Join();
}

void Batch::Join() {
    Joiner joiner;
    finerReach = 0;
    for (const MeshLikeness* member : members) {
        joiner.Add(*member->ShownMesh().coarsest, member->Place(), member->Wears());
        finerReach = std::max(finerReach, member->FinerReach());
    }
    const std::shared_ptr<const LoadedMesh> mesh = store.Load(joiner.Finish());
    box = mesh->box;
    figure = std::make_unique<Figure>(store, mesh,
                                      Outfit{joiner.paints, key.castsShadows, key.receivesShadows, key.turn});
}

void Batch::Face(const Purview& purview) {
    if (!figure)
        return;
    const Sight& sight = purview.sight;
    using filament::math::float3;
    // How far the eye is from the nearest point of the box, 0 inside it. With 30 m to the centre
    // along x and a half extent of 12 m it is 18 m.
    const float3 outside =
        max(abs(Floats(ToCard(sight.place.origin)) - box.center) - box.halfExtent, float3(0));
    standsIn = sight.ShareOf(finerReach, length(outside)) * sight.quality.detail < 1;
    const Vector3 centre = ToCard({box.center.x, box.center.y, box.center.z});
    const float radius = length(box.halfExtent);
    // `standsIn` depends on distance and detail alone. It stays true when the figure itself is
    // hidden for being out of view or on a layer that is not shown.
    const bool isNeeded =
        standsIn && sight.Shows(key.layer) && purview.Needs(centre, radius, key.castsShadows);
    figure->SetCasting(isNeeded && purview.SeesShadowOf(centre, radius));
    figure->SetShown(isNeeded);
}

// Tells what the joined figure would cost in this sight, without asking whether it stands in at
// the moment.
std::size_t Batch::TrianglesIn(const Sight& sight) const {
    const Vector3 centre = ToCard({box.center.x, box.center.y, box.center.z});
    return figure && Purview(sight).Sees(centre, length(box.halfExtent)) ? figure->Triangles() : 0;
}
