/*
 * Holds a fixed table of jobs for the ground and finds one by its name or by the kind of touch it
 * makes. Jobs that shape the ground carry a function for the change in height at a point; the
 * others have none. Rules about the table are checked while compiling, and the search by touch
 * relies on them. What is handed out points into the table, which lasts as long as the program.
 */
#include "game/editor/ground/GroundJob.h"

#include <algorithm>
#include <stdexcept>
#include <string>

// Some processors can multiply and add in one step, which rounds differently.
#pragma STDC FP_CONTRACT OFF

namespace {

using enum GroundJob::Kind;
using Dab = GroundDab;
using Point = GroundJob::Point;

constexpr float FullHeight = GroundJob::Highest;

// A change is a difference, not a new height: Level with a height of 0.5 gives +0.25 FullHeight at
// a point that is at 0.25 FullHeight, and a negative value above the target.
constexpr GroundJob Jobs[] = {
    {.name = "Raise",
     .title = "RaiseGround",
     .sign = "raise",
     .touch = Dab::Kind::Raise,
     .change = [](const Dab&, const Point&) { return FullHeight; },
     .speed = 0.4f},
    {.name = "Lower",
     .title = "LowerGround",
     .sign = "lower",
     .touch = Dab::Kind::Lower,
     .change = [](const Dab&, const Point&) { return -FullHeight; },
     .speed = 0.4f},
    {.name = "Smooth",
     .title = "SmoothGround",
     .sign = "smooth",
     .touch = Dab::Kind::Smooth,
     .change = [](const Dab&, const Point& point) { return point.around - point.height; }},
    {.name = "Level",
     .title = "LevelGround",
     .sign = "flatten",
     .touch = Dab::Kind::Level,
     .change = [](const Dab& dab, const Point& point) { return dab.height * FullHeight - point.height; },
     .asksForHeight = true},
    {.name = "Hole", .title = "CutHoles", .sign = "hole", .kind = Hole},
    {.name = "Select", .title = "HintSelect", .sign = "select", .kind = Select},
    {.name = "Photo", .title = "MapPhoto", .sign = "photo", .kind = Photo},
    // Each layer has its own button.
    {.name = "Paint", .title = "PaintGround", .sign = "ground", .kind = Paint},
};

// The count runs over all entries, so a shaping job can't use the touch that the others have by
// default either.
static_assert(std::ranges::all_of(Jobs,
                                  [](const GroundJob& job) {
                                      return (job.kind == Shape) == (job.change != nullptr) &&
                                             (job.kind != Shape ||
                                              std::ranges::count(Jobs, job.touch, &GroundJob::touch) == 1);
                                  }),
              "A job that shapes the ground says how, with a touch of its own, and no other does");

}  // namespace

std::span<const GroundJob> GroundJob::All() {
    return Jobs;
}

// The match is exact: "Raise" is found, while its sign "raise" throws.
const GroundJob& GroundJob::Named(std::string_view name) {
    const auto found = std::ranges::find(Jobs, name, &GroundJob::name);
    if (found == std::end(Jobs))
        throw std::invalid_argument("GroundJob.cpp has no job \"" + std::string(name) + "\"");
    return *found;
}

// Null for touches that no job shapes with, such as Resize. The kind is compared too, since the
// other entries also hold some touch.
const GroundJob* GroundJob::Shaping(GroundDab::Kind touch) {
    const auto found = std::ranges::find_if(
        Jobs, [&](const GroundJob& job) { return job.kind == Shape && job.touch == touch; });
    return found == std::end(Jobs) ? nullptr : found;
}
