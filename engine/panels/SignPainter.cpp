/*
 * Turns glyphs and icons into coverage, one byte for each pixel, by way of FreeType outlines.
 * `Library` holds the faces in the order given to the constructor, since a glyph names its face by
 * its place in that list. Both `Paint` methods settle the rectangle of pixels first, make it empty
 * and have `Rasterise` fill it; an icon adds its paths one by one to the same shape. Painting a
 * glyph sets the size of its face and reuses the face's glyph slot, so calls on one painter must
 * not overlap, though they are const.
 */
#include "engine/panels/SignPainter.h"

#include <freetype/freetype.h>
#include <freetype/ftoutln.h>
#include <freetype/ftstroke.h>
#include <ft2build.h>

#include <algorithm>
#include <stdexcept>

namespace {

void Check(FT_Error error, const char* work) {
    if (error)
        throw std::runtime_error(std::string("FreeType could not ") + work + ", error " +
                                 std::to_string(error));
}

/// FreeType counts in 64ths of a pixel.
FT_Pos ToFixed(float pixels) {
    return static_cast<FT_Pos>(std::lround(pixels * 64));
}

FT_Vector ToFixed(Vector2 point) {
    return {ToFixed(point.x), ToFixed(point.y)};
}

/// Adds an outline to a shape that has room for it.
void Rasterise(FT_Library library, FT_Outline& outline, Coverage& shape) {
    // Each outline is filled in a buffer of its own and then merged by the larger value. Where
    // paths overlap, 100 and 200 give 200; a sum would not fit into a byte.
    std::vector<std::uint8_t> pixels(shape.pixels.size());
    FT_Bitmap bitmap{};
    bitmap.width = static_cast<unsigned>(shape.width);
    bitmap.rows = static_cast<unsigned>(shape.height);
    bitmap.pitch = -shape.width;  // rows from the bottom up
    bitmap.buffer = pixels.data();
    bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
    bitmap.num_grays = 256;
    // Brings the lower left pixel of the shape to the origin, where the bitmap begins. This moves
    // the caller's outline, which is not used again afterwards.
    FT_Outline_Translate(&outline, -shape.left * 64, -shape.bottom * 64);
    Check(FT_Outline_Get_Bitmap(library, &outline, &bitmap), "fill an outline");
    std::ranges::transform(pixels, shape.pixels, shape.pixels.begin(),
                           [](std::uint8_t a, std::uint8_t b) { return std::max(a, b); });
}

Coverage Empty(int left, int bottom, int width, int height) {
    return {width, height, std::vector<std::uint8_t>(static_cast<std::size_t>(width * height)), left, bottom};
}

struct StrokerEnd {
    void operator()(FT_Stroker stroker) const { FT_Stroker_Done(stroker); }
};
using Stroker = std::unique_ptr<FT_StrokerRec_, StrokerEnd>;

/// An outline of its own.
struct Outline : FT_Outline {
    Outline(FT_Library library, unsigned points, unsigned contours) : library(library) {
        Check(FT_Outline_New(library, points, static_cast<int>(contours), this), "make an outline");
        // `FT_Outline_New` sets the counts to the full capacity. They must start at 0, because
        // points are appended by counting up and `FT_Stroker_Export` adds behind what is already
        // there.
        n_points = 0;
        n_contours = 0;
    }
    ~Outline() { FT_Outline_Done(library, this); }
    Outline(const Outline&) = delete;

    FT_Library library;
};

}  // namespace

struct SignPainter::Library {
    FT_Library library = nullptr;
    std::vector<FT_Face> faces;
    std::vector<float> thicken;

    // This closes the faces along with the library, also when the constructor throws halfway
    // through the list.
    ~Library() { FT_Done_FreeType(library); }
};

SignPainter::SignPainter(const std::vector<Typefaces::Face>& faces) : library(std::make_unique<Library>()) {
    Check(FT_Init_FreeType(&library->library), "start");
    for (const Typefaces::Face& face : faces) {
        FT_Face opened;
        Check(FT_New_Face(library->library, face.file.c_str(), face.number, &opened),
              ("open " + face.file).c_str());
        library->faces.push_back(opened);
        library->thicken.push_back(face.thicken);
    }
}

// Defined here because the `unique_ptr` needs the complete `Library` to delete it.
SignPainter::~SignPainter() = default;

Coverage SignPainter::Paint(const Glyph& glyph, int size) const {
    const auto number = static_cast<std::size_t>(glyph.face);
    const FT_Face face = library->faces[number];
    // A width of 0 means the same as the height.
    Check(FT_Set_Pixel_Sizes(face, 0, static_cast<unsigned>(size)), "set a size");
    // Without hinting the outline keeps its true shape at each size, and an embedded bitmap is not
    // taken in place of the outline that the steps below need.
    Check(FT_Load_Glyph(face, glyph.number, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP), "load a glyph");
    FT_Outline& outline = face->glyph->outline;
    if (const float thicken = library->thicken[number]; thicken > 0) {
        // `thicken` is a share of the text size: 0.02 at 50 pixels is 1 pixel, or 64 in FreeType's
        // units.
        const FT_Pos by = ToFixed(thicken * static_cast<float>(size));
        Check(FT_Outline_Embolden(&outline, by), "thicken a glyph");
        // Emboldening grows the outline to the right and upward, so moving it back by half spreads
        // the growth evenly over both sides.
        FT_Outline_Translate(&outline, -by / 2, -by / 2);
    }
    FT_BBox box;
    FT_Outline_Get_CBox(&outline, &box);
    // Rounds outward to whole pixels, so that no edge is cut off: from -10 to 130 in 64ths becomes
    // pixels -1 to 3. The shift also rounds negative values down.
    const int left = static_cast<int>(box.xMin >> 6), bottom = static_cast<int>(box.yMin >> 6);
    const int right = static_cast<int>((box.xMax + 63) >> 6), top = static_cast<int>((box.yMax + 63) >> 6);
    Coverage shape = Empty(left, bottom, right - left, top - bottom);
    // A glyph without an outline, such as a space, has no pixels and is returned empty.
    if (!shape.pixels.empty())
        Rasterise(library->library, outline, shape);
    return shape;
}

Coverage SignPainter::Paint(const Icon& icon, int size) const {
    // Lines at the rim of the grid reach a little beyond it.
    const int margin = size / 16;
    const float scale = static_cast<float>(size) / Icon::Grid;
    // At size 64 the margin is 4, so the shape is 72 pixels wide and high and starts at -4.
    Coverage shape = Empty(-margin, -margin, size + 2 * margin, size + 2 * margin);
    for (const Icon::Path& path : icon.paths) {
        if (path.points.size() < 2)
            continue;
        // A line width of 0 marks a path that is filled instead of drawn as a line.
        if (path.line == 0) {
            Outline outline(library->library, static_cast<unsigned>(path.points.size()), 1);
            for (const Vector2 point : path.points) {
                // All points lie on the outline itself, so the edges between them are straight.
                outline.tags[outline.n_points] = FT_CURVE_TAG_ON;
                outline.points[outline.n_points++] = ToFixed(point * scale);
            }
            // A contour is given by the index of its last point, 3 for four points; FreeType
            // closes it back to the first.
            outline.contours[outline.n_contours++] = static_cast<short>(outline.n_points - 1);
            Rasterise(library->library, outline, shape);
            continue;
        }
        FT_Stroker made;
        Check(FT_Stroker_New(library->library, &made), "draw lines");
        // Owns the stroker from here on, so that it is released even if a check below throws.
        const Stroker stroker(made);
        // FreeType wants the radius, which is half the line width. The miter limit is a 16.16
        // number, so `3 << 16` is 3.
        FT_Stroker_Set(made, ToFixed(path.line * scale / 2), FT_STROKER_LINECAP_BUTT,
                       FT_STROKER_LINEJOIN_MITER_FIXED, 3 << 16);
        FT_Vector point = ToFixed(path.points.front() * scale);
        // The last argument asks whether the path is open, hence the negation.
        FT_Stroker_BeginSubPath(made, &point, !path.isClosed);
        for (std::size_t i = 1; i < path.points.size(); ++i) {
            point = ToFixed(path.points[i] * scale);
            FT_Stroker_LineTo(made, &point);
        }
        FT_Stroker_EndSubPath(made);
        unsigned points = 0, contours = 0;
        // The counts are known only once the path has ended, and the outline needs them to have
        // room for the export.
        Check(FT_Stroker_GetCounts(made, &points, &contours), "draw a line");
        Outline outline(library->library, points, contours);
        FT_Stroker_Export(made, &outline);
        Rasterise(library->library, outline, shape);
    }
    return shape;
}
