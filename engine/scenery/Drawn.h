#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scenery/MaterialValues.h"
#include "engine/scenery/Visible.h"

/// A material in the place of one paint of a model.
struct Repaint {
    static void Describe(ClassOf<Repaint>& it);

    std::string paint;
    MaterialAsset material;

    bool operator==(const Repaint&) const = default;
};

/// What a mesh wears instead of, and over, its own paints.
struct Dress {
    /// In the place of all paints; it counts more than `paints`.
    MaterialAsset material;
    std::vector<Repaint> paints;
    MaterialValues values;

    /// What is seen through throws no shadow in any case.
    bool castsShadows = true;
    bool receivesShadows = true;

    /// A line around it, unless its cover is 0; as wide as so many thousandths of the picture's height.
    Colour outline{0, 0, 0, 0};
    float outlineWidth = 3;
    /// Where something hides the mesh, its shape shows in the colour of the outline.
    bool showsThroughWalls = false;

    bool operator==(const Dress&) const = default;

    /// What a paint looks like with all this.
    Material Over(const Material& own, std::string_view paint) const;
};

/// Shows a mesh: what models, shapes and built meshes have in common. Every field may change at any time.
class Drawn : public Visible, public Dress {
public:
    static void Describe(ClassOf<Drawn>& it);

    /// A field of `Material` for this object alone: on all its paints, or on the one of this name. They throw
    /// when there is no such field of this type.
    void SetFloat(std::string_view name, float value, std::string_view paint = {});
    void SetColour(std::string_view name, Colour value, std::string_view paint = {});
    void SetTexture(std::string_view name, const TextureAsset& value, std::string_view paint = {});
    /// With the object's own values, and the defaults in the place of what only a model's file knows.
    Material Wears(std::string_view paint = {}) const { return Over(OwnMaterial(), paint); }

    /// Whether it was in the view of a camera in the last frame. Where nothing is drawn, all that is on
    /// counts as seen.
    bool IsSeen() const;

protected:
    virtual Material OwnMaterial() const { return {}; }
};
