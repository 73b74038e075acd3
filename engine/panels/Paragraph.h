#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths/Colour.h"
#include "engine/panels/Typefaces.h"

/// Whether <color=#2FE0C0>, <b>, <br> and <icon=lock> in a text do what they say, or are shown as they stand.
/// What other players wrote is always shown.
enum class Tags { Follow, Show };

/// A text as the fonts draw it, ready to be broken into lines. Lengths are shares of the text's size.
class Paragraph {
public:
    Paragraph(const Typefaces& faces, std::string_view text, bool bold, Tags tags);

    struct Part {
        Glyph glyph;
        std::optional<Colour> colour;
        std::string icon;  // instead of the glyph
    };
    struct Line {
        std::size_t first = 0, end = 0;  // parts
        float width = 0;                 // without blanks at its end
    };

    const std::vector<Part>& Parts() const { return parts; }
    /// None is wider than `width`. Words stay whole unless one alone is wider; Chinese and Japanese break
    /// between all characters but before closing marks and after opening ones.
    std::vector<Line> Lines(float width) const;
    /// One of its words is wider, and goes on in the next line.
    bool BreaksWords(float width) const;
    /// How far from the start of the text this character begins.
    float PlaceOf(std::size_t character) const;

private:
    struct Span;

    std::u32string characters;
    std::vector<Part> parts;
};

/// For texts with tags: a foreign text in them that is shown as it stands.
std::string WithoutTags(std::string_view text);
