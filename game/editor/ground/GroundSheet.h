#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <string_view>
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

    /// For a land of that size, from 1 to 5.
    explicit GroundSheet(int size);
    GroundSheet() : GroundSheet(1) {}
    int Size() const { return size; }
    /// The other sizes don't count.
    bool IsLike(const GroundSheet& other) const;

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
    /// As a terrain reads a picture of any size. Green and blue count only when it is fine. The first row of
    /// the right half is the last one of the left.
    void SetHeights(Half half, const Image& picture, bool isFine);
    const Image& Weights(Half half) const { return weights[half]; }
    void SetWeights(Half half, const Image& picture);
    /// Each by the number of its first point.
    std::vector<int> Holes(Half half) const;
    void SetHoles(Half half, const std::vector<int>& keys);

    // ---- The other sizes that this land has had, and how it was then: who goes back finds all that a
    // smaller land has cut off, and that was too fine for a larger one

    bool HasOtherSizes() const { return !others.empty(); }
    /// It takes long, and is work for a side task.
    std::string OtherSizes() const;
    /// Throws when the bytes are none of `OtherSizes`.
    void SetOtherSizes(std::string_view bytes);

private:
    static constexpr int Columns = Cells + 1, Rows = 2 * Cells + 1;

    void Shape(const GroundDab& dab, const GroundJob& job);
    void Roll(int seed);
    void Paint(const GroundDab& dab);
    void Resize(int to);
    /// As it is on a land of another size.
    GroundSheet On(int to) const;
    /// Another size, as it was then, with what has changed on this one since.
    GroundSheet Renewed(const GroundSheet& then) const;

    int size;
    /// Row by row from the north-east, in steps of green.
    std::vector<int> heights;
    std::vector<bool> isHole;
    std::array<Image, 2> weights;
    /// By their size. They have no others themselves.
    std::map<int, std::shared_ptr<const GroundSheet>> others;
};
