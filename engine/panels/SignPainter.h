#pragma once

#include <memory>
#include <vector>

#include "engine/panels/Coverage.h"
#include "engine/panels/IconFile.h"
#include "engine/panels/Typefaces.h"

/// Draws glyphs and icons as plain shapes.
class SignPainter {
public:
    explicit SignPainter(const std::vector<Typefaces::Face>& faces);
    ~SignPainter();

    /// `size` is the height of the text in pixels; the origin lies on the base line.
    Coverage Paint(const Glyph& glyph, int size) const;
    /// `size` is that of the icon's grid; the origin is its bottom left.
    Coverage Paint(const Icon& icon, int size) const;

private:
    struct Library;
    std::unique_ptr<Library> library;
};
