#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths/Vector.h"

/// One sign of a text, as its font draws it. Lengths are shares of the text's size.
struct Glyph {
    int face = 0;
    std::uint32_t number = 0;  // within the face
    float advance = 0;
    Vector2 shift;
    std::size_t character = 0;  // the first one that it stands for
};

/// The installed fonts that the theme names. Characters that the first one lacks are taken from the second.
class Typefaces {
public:
    struct Face {
        std::string file;
        int number = 0;     // within the file
        float thicken = 0;  // fonts without a bold cut are made bolder by this share of the size
    };

    /// Throws when one is not installed.
    Typefaces(const std::string& first, const std::string& second);
    ~Typefaces();

    /// A text in one line, from left to right.
    std::vector<Glyph> Shape(std::u32string_view text, bool bold) const;
    /// The base line of a line of text, below its upper edge.
    float Ascent(float lineHeight) const;

    const std::vector<Face>& Faces() const { return faces; }

private:
    struct Fonts;

    std::vector<Face> faces;
    std::unique_ptr<Fonts> fonts;
};
