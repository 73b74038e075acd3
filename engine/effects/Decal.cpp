#include "engine/effects/Decal.h"

#include <algorithm>

#include "engine/maths/Numbers.h"
#include "engine/physics/Physics.h"

void Decal::Describe(ClassOf<Decal>& it) {
    it.Inherits<EffectLook>();
    it.Field("size", &Decal::size);
    it.Field("depth", &Decal::depth);
    it.Field("squares", &Decal::squares);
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
    const Vector3 out = place.forward * depth;
    const LayerMask layers = LayersNamed(meets) & LayersForRays;
    const int count = std::clamp(squares, 1, 32);
    corners.clear();
    for (int row = 0; row <= count; ++row)
        for (int column = 0; column <= count; ++column) {
            const Vector3 flat{(float(column) / count - 0.5f) * size.x, (float(row) / count - 0.5f) * size.y,
                               0};
            const std::optional<Hit> hit = physics->Ray(place.Point(flat) + out, -out.Normalized(),
                                                        2 * out.Length(), layers, Triggers::Skip);
            corners.push_back(hit ? Corner{back.Point(hit->point), transform.DirectionToLocal(hit->normal)}
                                  : Corner{flat, Vector3::Forward, false});
        }
    if (std::ranges::none_of(corners, &Corner::isOnSurface))
        for (Corner& corner : corners)
            corner.isOnSurface = true;
}

EffectLook Decal::LookNow() const {
    EffectLook look = *this;
    if (lifetime > 0 && fade > 0)
        look.colour.a *= Clamp01((lifetime - age) / fade);
    if (!glowOverTime.keys.empty())
        look.glow *= glowOverTime.At(age);
    return look;
}

void Decal::OnEnabled() {
    corners.clear();
    age = 0;
}

void Decal::OnLateFrame() {
    if (corners.empty())
        Project();
    age += FrameTime();
    if (lifetime > 0 && age >= lifetime)
        End(object, ending);
}
