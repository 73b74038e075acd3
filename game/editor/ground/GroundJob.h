#pragma once

#include <span>
#include <string_view>

#include "game/editor/ground/GroundDab.h"

/// What the trigger can do to the ground. All jobs stand in one table, in `GroundJob.cpp`: the page makes a
/// button for each, tools tell its words and sign, and everybody's ground takes its touches.
struct GroundJob {
    /// Where a press goes: to the things that lie in the land, to heights, layers or cells of the ground, or
    /// to the camera.
    enum class Kind { Select, Shape, Paint, Hole, Photo };

    /// A point of the ground, and the mean of those around it, in steps.
    struct Point {
        float height = 0, around = 0;
    };
    /// Steps from the lowest ground to the highest.
    static constexpr int Highest = 255 * 256;

    /// Of its button.
    const char* name;
    /// The key of its words.
    const char* title;
    const char* sign;
    Kind kind = Kind::Shape;

    // ---- Of brushes

    GroundDab::Kind touch = GroundDab::Kind::Paint;
    /// Of those that `Shape`: by how many steps a touch of full force changes a point in its middle. It only
    /// counts, as the sheet does.
    float (*change)(const GroundDab& dab, const Point& point) = nullptr;
    /// How many such touches come in a second of pressing.
    float speed = 6;
    /// The player sets a height for it instead of its force.
    bool asksForHeight = false;

    /// It has a size and a force.
    bool IsBrush() const { return kind == Kind::Shape || kind == Kind::Paint; }
    /// There is none in space.
    bool NeedsGround() const { return IsBrush() || kind == Kind::Hole; }

    /// In the order of their buttons.
    static std::span<const GroundJob> All();
    /// Throws when there is none.
    static const GroundJob& Named(std::string_view name);
    /// The one with such touches; null for those that no brush makes.
    static const GroundJob* Shaping(GroundDab::Kind touch);
};
