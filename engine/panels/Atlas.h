#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/panels/SignPainter.h"

/// A rectangle: of a panel in its units, or of a texture in shares of it.
struct Area {
    Vector2 low, high;

    bool operator==(const Area&) const = default;
    Vector2 Size() const { return high - low; }
    Vector2 Middle() const { return (low + high) * 0.5f; }
    bool Has(Vector2 point) const {
        return point.x >= low.x && point.x <= high.x && point.y >= low.y && point.y <= high.y;
    }
};

/// Where a glyph or icon lies in the atlas, and around its origin, in shares of its size.
struct Sign {
    Area place;
    Area texture;
};

/// One texture with the outlines of all glyphs and icons that were asked for, as distances: 0.5 is on the
/// outline, more is inside. Rows go from the bottom up.
class Atlas {
public:
    static constexpr int Width = 2048;
    static constexpr int Height = 4096;
    /// Distances are known as far as this many pixels to both sides of an outline.
    static constexpr int Reach = 6;

    /// `readIcon` gives the text of an icon's file.
    Atlas(const std::vector<Typefaces::Face>& faces, std::function<std::string(const std::string&)> readIcon);

    Sign Find(const Glyph& glyph);
    /// One that can't be read is logged once, and empty.
    Sign Find(const std::string& icon);
    /// A place with a distance, for plain shapes: 0 is far outside, 1 far inside.
    static Vector2 Distance(float share);

    const std::vector<std::uint8_t>& Pixels() const { return pixels; }
    /// Grows with every new sign.
    int Version() const { return version; }
    /// Signs are added in rows from the bottom up: what lies below this stays as it is, and nothing lies
    /// above the end.
    int RowStart() const { return rowBottom; }
    int RowEnd() const { return rowBottom + rowHeight; }
    /// Grows when the atlas was full and started anew: all signs have other places since then.
    int Edition() const { return edition; }

private:
    Sign Add(const Coverage& shape, int size);
    void Clear();

    SignPainter painter;
    std::function<std::string(const std::string&)> readIcon;
    std::map<std::pair<int, std::uint32_t>, Sign> glyphs;
    std::map<std::string, Sign> icons;

    std::vector<std::uint8_t> pixels;
    int version = 0, edition = 0;
    // Signs stand in rows; the present one is filled from left to right.
    int rowBottom = 0, rowHeight = 0, rowEnd = 0;
};
