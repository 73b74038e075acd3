#pragma once

#include <array>
#include <vector>

#include "engine/data/Image.h"
#include "game/editor/ground/GroundDab.h"

struct GroundJob;

/// The ground of a map as numbers, its north and its south half in one, so that brushes know no seam. It only
/// counts: the same dabs in the same order make the same ground on all machines.
class GroundSheet {
public:
    /// As maps call them: the north and the south one.
    enum Half { Left, Right };
    /// Of a half: cells along each side, and pixels of its weights.
    static constexpr int Cells = 30, Across = 256;

    GroundSheet();

    /// It must be tame.
    void Apply(const GroundDab& dab);

    // Places are as in `GroundDab`.
    /// As a share of the highest ground, also over a hole.
    float HeightAt(Vector2 place) const;
    /// In metres, at a place of the played world with these `Limits` of its land.
    float MetresAt(Vector3 place, Vector2 limits) const;
    bool IsHole(Vector2 place) const;
    /// The number of its first point.
    static std::size_t CellAt(Vector2 place);

    // ---- As maps keep them

    /// A pixel for each point: red, with the steps between two of red in green.
    Image Heights(Half half) const;
    /// For whoever comes later: blue goes on above the highest ground.
    Image HeightsWithHidden(Half half) const;
    /// As a terrain reads a picture of any size. Green and blue count only when it is fine. The first row of
    /// the right half is the last one of the left.
    void SetHeights(Half half, const Image& picture, bool isFine);
    const Image& Weights(Half half) const { return weights[half]; }
    void SetWeights(Half half, const Image& picture);
    /// Each by the number of its first point.
    std::vector<int> Holes(Half half) const;
    void SetHoles(Half half, const std::vector<int>& keys);

private:
    static constexpr int Columns = Cells + 1, Rows = 2 * Cells + 1;

    void Shape(const GroundDab& dab, const GroundJob& job);
    void Roll(int seed);
    void Paint(const GroundDab& dab);

    /// Row by row from the north-east, in steps of green. What a smaller land has cut off its peaks is still
    /// there, above the highest ground, and seen again on a larger one.
    std::vector<int> heights;
    std::vector<bool> isHole;
    std::array<Image, 2> weights;
};
