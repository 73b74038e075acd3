/*
 * Finds the installed fonts of the theme through fontconfig, opens them with HarfBuzz, and turns a
 * text into glyphs whose lengths are shares of the text's size. The constructor fills three lists
 * that have to stay in step: family n has its regular cut at 2n in both `faces` and `fonts`, and
 * its bold one at 2n + 1. `Shape` computes those places itself, and a glyph carries the same
 * number as its `face`. All shaping on one object goes through a single buffer, though `Shape` is
 * const, so two calls must not overlap.
 */
#include "engine/panels/Typefaces.h"

#include <fontconfig/fontconfig.h>
#include <harfbuzz/hb.h>

#include <algorithm>
#include <array>
#include <numeric>
#include <stdexcept>

#include "engine/panels/SharedSigns.h"
#include "engine/text/Strings.h"

namespace {

/// Made bold by this much of the size on each side.
constexpr float BolderBy = 0.035f;

// Lets a unique_ptr give a C library's handle back through that library's own function, which is
// part of the type and takes no room in the pointer.
template <class T, void (*free)(T*)>
struct Freed {
    void operator()(T* thing) const { free(thing); }
};
template <class T, void (*free)(T*)>
using Owned = std::unique_ptr<T, Freed<T, free>>;

/// A font, and the language whose shapes it has; empty when it serves all.
struct Family {
    std::string name, language;
};

/// Such as "WenQuanYi Micro Hei, BIZ UDPGothic:lang=ja", as fontconfig writes it.
std::vector<Family> ReadFamilies(const std::string& list) {
    constexpr std::string_view Language = ":lang=";
    std::vector<Family> families;
    for (const std::string& each : Split(list, ',')) {
        const std::string family(Trimmed(each));
        const std::size_t end = family.find(Language);
        // "BIZ UDPGothic:lang=ja" becomes the name "BIZ UDPGothic" and the language "ja". The test
        // for npos is needed because npos + 6 wraps round to 5, which would take the tail of a
        // plain name for a language.
        families.push_back(
            {family.substr(0, end), end == family.npos ? "" : family.substr(end + Language.size())});
    }
    return families;
}

/// Controls, joiners, and the place of an icon.
bool IsUnseen(char32_t c) {
    return c < U' ' || (c >= 0x200B && c < 0x2010) || (c >= 0x2028 && c < 0x2070) ||
           (c >= 0xFE00 && c < 0xFE10) || c == 0xFEFF || c == 0xFFFC;
}

// Fontconfig answers with the nearest font it has, so only comparing the family's name shows
// whether the wanted one is there. The weight may still differ: a family without a bold cut
// answers with a lighter one, which is then thickened.
Typefaces::Face FindFace(FcConfig* fonts, const std::string& family, bool bold) {
    const Owned<FcPattern, FcPatternDestroy> wanted(FcPatternBuild(
        nullptr, FC_FAMILY, FcTypeString, family.c_str(), FC_WEIGHT, FcTypeInteger,
        bold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR, FC_FONTFORMAT, FcTypeString, "TrueType", nullptr));
    FcConfigSubstitute(fonts, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());
    FcResult result;
    const Owned<FcPattern, FcPatternDestroy> found(FcFontMatch(fonts, wanted.get(), &result));
    FcChar8 *name = nullptr, *file = nullptr;
    int number = 0, weight = 0;
    if (!found || FcPatternGetString(found.get(), FC_FAMILY, 0, &name) != FcResultMatch ||
        reinterpret_cast<const char*>(name) != family ||
        FcPatternGetString(found.get(), FC_FILE, 0, &file) != FcResultMatch)
        throw std::runtime_error("The font \"" + family +
                                 "\" is not installed; tools/packages.txt lists it.");
    FcPatternGetInteger(found.get(), FC_INDEX, 0, &number);
    FcPatternGetInteger(found.get(), FC_WEIGHT, 0, &weight);
    // The lower 16 bits are the face's place in its file; those above name an instance of a
    // variable font. The path is copied here, since `found` frees its own on return.
    return {reinterpret_cast<const char*>(file), number & 0xFFFF,
            bold && weight < FC_WEIGHT_BOLD ? BolderBy : 0};
}

}  // namespace

struct Typefaces::Fonts {
    struct Font {
        Owned<hb_font_t, hb_font_destroy> font;
        float unit;  // one of the font's units as a share of the size

        // Blob and face may be released at the end, as HarfBuzz counts references: the font keeps
        // its face, and the face its blob.
        explicit Font(const Face& face) {
            const Owned<hb_blob_t, hb_blob_destroy> blob(hb_blob_create_from_file(face.file.c_str()));
            const Owned<hb_face_t, hb_face_destroy> read(
                hb_face_create(blob.get(), static_cast<unsigned>(face.number)));
            font.reset(hb_font_create(read.get()));
            unit = 1 / static_cast<float>(hb_face_get_upem(read.get()));
        }
        bool Has(char32_t character) const {
            hb_codepoint_t glyph;
            return hb_font_get_nominal_glyph(font.get(), character, &glyph);
        }
        /// The fonts give some letters, such as a bold "ъ", less room than they are wide.
        float Advance(const hb_glyph_info_t& glyph, const hb_glyph_position_t& place) const {
            // With an advance of 0.5 and ink from 0.05 to 0.65, the ink reaches out by more than
            // 0.1, so the result is 0.7: the gap on the left is repeated on the right. Ink that
            // ends at 0.58 leaves 0.5. Marks without an advance stay at zero, or they would push
            // the next letter away.
            constexpr float MayReachOut = 0.1f;
            const float advance = static_cast<float>(place.x_advance) * unit;
            hb_glyph_extents_t ink;
            if (advance <= 0 || !hb_font_get_glyph_extents(font.get(), glyph.codepoint, &ink))
                return advance;
            const float end = static_cast<float>(ink.x_bearing + ink.width) * unit;
            return end > advance + MayReachOut ? end + static_cast<float>(ink.x_bearing) * unit : advance;
        }
    };

    /// Where a character is looked for: in the first family, in that of the player's language, in all others.
    std::vector<std::size_t> Order() const {
        // For the families A, B (ja), C (ko) and D, and the language ko, the order is A, C, D, B:
        // those that serve all come before those of another language. The sort is stable, so
        // equals stay as the theme lists them. The language is read at each call, so a change
        // counts from the next text on.
        const auto rank = [this](std::size_t family) {
            const std::string& language = families[family].language;
            return family == 0 ? 0 : language.empty() ? 2 : language == *languageOfSharedSigns ? 1 : 3;
        };
        std::vector<std::size_t> order(families.size());
        std::iota(order.begin(), order.end(), 0);
        std::ranges::stable_sort(order, {}, rank);
        return order;
    }

    std::vector<Family> families;
    /// A regular and a bold one for each family.
    std::vector<Font> fonts;
    Owned<hb_buffer_t, hb_buffer_destroy> buffer{hb_buffer_create()};
};

Typefaces::Typefaces(const std::string& first, const std::string& second) : fonts(std::make_unique<Fonts>()) {
    const Owned<FcConfig, FcConfigDestroy> installed(FcInitLoadConfigAndFonts());
    fonts->families = ReadFamilies(first + "," + second);
    for (const Family& family : fonts->families)
        for (const bool bold : {false, true})
            faces.push_back(FindFace(installed.get(), family.name, bold));
    for (const Face& face : faces)
        fonts->fonts.emplace_back(face);
}

// Defined here because the header only declares `Fonts`, and unique_ptr needs the whole type to
// delete it.
Typefaces::~Typefaces() = default;

// Cuts the text into runs of characters that share a face and shapes each run by itself, because
// HarfBuzz works with one font at a time.
std::vector<Glyph> Typefaces::Shape(std::u32string_view given, bool bold) const {
    std::u32string text(given);
    const auto isLost = [this](char32_t c) {
        return !IsUnseen(c) &&
               std::ranges::none_of(fonts->fonts, [=](const Fonts::Font& font) { return font.Has(c); });
    };
    // One box replaces one character, so places in `text` are still places in `given`. Unseen
    // characters are left alone, or a joiner that no font has would show as a box.
    std::ranges::replace_if(text, isLost, U'\u25A1');
    std::vector<Glyph> glyphs;
    const std::vector<std::size_t> order = fonts->Order();
    // The first family in the order that has the character in the wanted cut. When none has, as
    // may happen with unseen characters, the first family takes it.
    const auto faceOf = [&](char32_t character) {
        const auto faceIn = [&](std::size_t family) { return 2 * family + (bold ? 1 : 0); };
        const auto found = std::ranges::find_if(
            order, [&](std::size_t family) { return fonts->fonts[faceIn(family)].Has(character); });
        return static_cast<int>(faceIn(found == order.end() ? 0 : *found));
    };
    for (std::size_t start = 0; start < text.size();) {
        const int face = faceOf(text[start]);
        std::size_t end = start + 1;
        while (end < text.size() && faceOf(text[end]) == face)
            ++end;

        const Fonts::Font& font = fonts->fonts[static_cast<std::size_t>(face)];
        hb_buffer_t* const buffer = fonts->buffer.get();
        hb_buffer_clear_contents(buffer);
        // The whole text is handed over with the bounds of the run, so HarfBuzz knows the
        // neighbours of the run, and its clusters count from the start of the text.
        // `Glyph::character` relies on that.
        hb_buffer_add_codepoints(buffer, reinterpret_cast<const std::uint32_t*>(text.data()),
                                 static_cast<int>(text.size()), static_cast<unsigned>(start),
                                 static_cast<int>(end - start));
        hb_buffer_guess_segment_properties(buffer);
        // Has to follow the guess, which would set Hebrew, for one, from right to left.
        hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
        hb_shape(font.font.get(), buffer, nullptr, 0);

        unsigned count = 0;
        const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* const places = hb_buffer_get_glyph_positions(buffer, nullptr);
        for (unsigned i = 0; i < count; ++i)
            glyphs.push_back(
                {face, infos[i].codepoint, font.Advance(infos[i], places[i]),
                 Vector2{static_cast<float>(places[i].x_offset), static_cast<float>(places[i].y_offset)} *
                     font.unit,
                 infos[i].cluster});
        start = end;
    }
    return glyphs;
}

// The regular cut of the first family decides for all texts, so lines with signs from other fonts
// keep the same base line. What the line has left over is split evenly above and below: an ascent
// of 0.9 and a descent of 0.3 in a line of 1.5 give 0.9 + 0.15 = 1.05. The descender is negative
// in the font, hence the change of sign.
float Typefaces::Ascent(float lineHeight) const {
    hb_font_extents_t extents;
    const Fonts::Font& font = fonts->fonts.front();
    hb_font_get_h_extents(font.font.get(), &extents);
    const float ascent = static_cast<float>(extents.ascender) * font.unit;
    const float descent = static_cast<float>(-extents.descender) * font.unit;
    return ascent + (lineHeight - ascent - descent) / 2;
}
