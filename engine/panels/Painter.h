#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/classes/Ref.h"
#include "engine/maths/Matrix.h"
#include "engine/panels/Atlas.h"
#include "engine/panels/PanelMesh.h"
#include "engine/panels/Theme.h"

class Control;
class Scroll;

/// What a shape is filled with, from its top to its bottom.
struct Fill {
    Colour top, low;
    std::shared_ptr<const Image> picture;
    Area picturePlace;  // where the whole picture would lie

    Fill(Colour colour) : top(colour), low(colour) {}
    Fill(Colour top, Colour low) : top(top), low(low) {}
};

/// Draws the elements of a canvas into a mesh. Each draws around its own middle, y up.
class Painter {
public:
    Painter(const Theme& theme, Atlas& atlas, PanelMesh& mesh) : theme(theme), atlas(atlas), mesh(mesh) {}

    const Theme& theme;
    Atlas& atlas;

    /// What holds for an element and all below it.
    struct Ground {
        Matrix place;
        float alpha = 1;
        /// Whether pointers reach it.
        bool takesInput = true;
        /// Whether its controls are to look as if they could be used.
        bool isUsable = true;
        Ref<Control> control;
        Ref<Scroll> scroll;
        ControlState state = ControlState::Normal, before = ControlState::Normal;
        float change = 1;  // how far the state has come from the one before
        Tone tone;
        /// Corners on the canvas, counter-clockwise; nothing is drawn beyond. Empty is no limit.
        std::vector<Vector2> limit;
    };
    Ground ground;
    /// What pointers can meet, back to front.
    struct Target {
        Ref<Control> control;  // none for a mere plate
        Ref<Scroll> scroll;
        Matrix place;
        Area area;
        std::vector<Vector2> limit;

        /// On the canvas.
        Vector2 Middle() const;
    };
    std::vector<Target> targets;
    /// When the canvas has to be drawn anew though nothing changes it; in real time.
    double redrawAt = std::numeric_limits<double>::infinity();
    /// For elements in motion: in the next frame.
    void KeepMoving() { redrawAt = 0; }

    /// Corners counter-clockwise, without dents. Its edges are smooth.
    void Shape(std::span<const Vector2> corners, const Fill& fill);
    void Rectangle(const Area& area, const Fill& fill);
    /// A rectangle with its top right and bottom left corners cut off.
    void Plate(const Area& area, float cut, const Fill& fill);
    /// Part of a ring, clockwise from the top; shares of the whole turn.
    void Arc(Vector2 middle, float radius, float line, float from, float to, Colour colour);
    /// An ellipse that fades toward its rim.
    void Glow(const Area& area, Colour colour);
    void Draw(const Sign& sign, Vector2 origin, float size, Colour colour);
    /// Its square's lower left corner is the origin.
    void Icon(const std::string& name, Vector2 origin, float size, Colour colour);

    /// Pointers meet the ground's control here, or at least don't reach what lies behind.
    void Catch(const Area& area);
    /// Nothing below is drawn outside of this shape either.
    void Limit(std::span<const Vector2> corners);

    /// Whether a point lies within a shape without dents; one without corners has no end.
    static bool IsWithin(Vector2 point, std::span<const Vector2> corners);
    static std::vector<Vector2> PlateCorners(const Area& area, float cut);

private:
    using Corner = PanelMesh::Corner;

    /// Adds a shape without dents, as far as the limit allows.
    void Add(std::span<const Corner> corners, const std::shared_ptr<const Image>& picture);
    void Cut(Vector2 start, Vector2 end);

    PanelMesh& mesh;
    /// The shape that is being added, and what a cut leaves of it. They are kept for their memory.
    std::vector<Corner> shape, rest;
};
