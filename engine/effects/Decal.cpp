/*
 * Projects a grid of points onto the solid things behind the object and keeps the result as
 * corners in the object's own space. The first late frame after enabling calls Project, and so
 * does a later one when a following decal has moved; after that the frame adds to the age and may
 * end the object. Enabling again drops the shape and the age. ShowsSquare and LookNow derive what
 * to draw without changing anything.
 */
#include "engine/effects/Decal.h"

#include <algorithm>

#include "engine/maths/Numbers.h"
#include "engine/physics/Physics.h"

void Decal::Describe(ClassOf<Decal>& it) {
    it.Inherits<EffectLook>();
    it.Field("size", &Decal::size);
    it.Field("depth", &Decal::depth);
    it.Field("deeper", &Decal::deeper);
    it.Field("edge", &Decal::edge);
    it.Field("hoversAt", &Decal::hoversAt);
    it.Field("highestStep", &Decal::highestStep);
    it.Field("squares", &Decal::squares);
    it.Field("follows", &Decal::follows);
    it.Field("meets", &Decal::meets);
    it.Field("roughness", &Decal::roughness);
    it.Field("lifetime", &Decal::lifetime);
    it.Field("fade", &Decal::fade);
    it.Field("glowOverTime", &Decal::glowOverTime);
    it.Field("ending", &Decal::ending);
    it.Method("Project", &Decal::Project);
}

void Decal::Project() {
    const Matrix place = transform.World(), back = place.Inverse();
    const Quaternion unturn = transform.Rotation().Inverse();
    const Vector3 inward = -place.forward.Normalized();
    // Rays start `depth` in front, so twice that reaches as far behind: with depth 0.5 and scale
    // 2, from 1 metre before to 1 metre behind.
    const float reach = (2 * depth + deeper) * place.forward.Length();
    const LayerMask layers = LayersNamed(meets) & LayersForRays;
    const int count = std::clamp(squares, 1, 32);
    // Set before a refusal can return, so a refused look isn't repeated until a following decal
    // moves.
    hasLooked = true;
    lookedFrom = place;
    std::vector<Vector3> starts;
    starts.reserve(std::size_t(count + 1) * (count + 1));
    for (int row = 0; row <= count; ++row)
        for (int column = 0; column <= count; ++column)
            starts.push_back(place.Point(
                {(float(column) / count - 0.5f) * size.x, (float(row) / count - 0.5f) * size.y, depth}));
    const auto hits = physics->Rays(starts, inward, reach, layers, Triggers::Skip);
    if (edge == Edge::Refuses && !std::ranges::all_of(hits, [](const auto& hit) { return hit.has_value(); }))
        return;

    std::vector<Corner> found(starts.size());
    for (std::size_t i = 0; i < found.size(); ++i) {
        if (hits[i]) {
            found[i] = {back.Point(hits[i]->point), unturn * hits[i]->normal};
            continue;
        }
        const Vector3 start = back.Point(starts[i]);
        found[i] = {{start.x, start.y, -hoversAt}, Vector3::Forward, edge == Edge::Hovers};
    }
    // With nothing hit at all, marking every corner as found keeps the whole mark from fading
    // away.
    if (std::ranges::none_of(found, &Corner::isOnSurface))
        for (Corner& corner : found)
            corner.isOnSurface = true;
    corners = std::move(found);
    side = count + 1;
}

bool Decal::ShowsSquare(int column, int row) const {
    if (highestStep <= 0)
        return true;
    // Needs corners from Project, and a column and row below `side` - 1. Depths are in the
    // object's space, before its scale.
    const auto at = [&](int right, int up) { return corners[(row + up) * side + column + right].position.z; };
    const auto [lowest, highest] = std::minmax({at(0, 0), at(1, 0), at(0, 1), at(1, 1)});
    return highest - lowest <= highestStep;
}

EffectLook Decal::LookNow() const {
    EffectLook look = *this;
    // With lifetime 2 and fade 1, an age of 1.5 leaves half the alpha.
    if (lifetime > 0 && fade > 0)
        look.colour.a *= Clamp01((lifetime - age) / fade);
    if (!glowOverTime.keys.empty())
        look.glow *= glowOverTime.At(age);
    return look;
}

void Decal::OnEnabled() {
    corners.clear();
    hasLooked = false;
    age = 0;
}

void Decal::OnLateFrame() {
    if (!hasLooked || (follows && transform.World() != lookedFrom))
        Project();
    age += FrameTime();
    if (lifetime > 0 && age >= lifetime)
        End(object, ending);
}
