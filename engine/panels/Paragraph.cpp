#include "engine/panels/Paragraph.h"

#include <algorithm>

#include "engine/text/Utf8.h"

namespace {

constexpr std::u32string_view NeverFirst =
    U"、。，．・：；？！）］｝」』】〉》”’…ー々ゝゞヽヾ〜～％ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ,.:;"
    U"?!)]}%";
constexpr std::u32string_view NeverLast = U"（［｛「『【〈《“‘([{$";
/// Takes no room and has no looks; it only keeps a "<" from beginning a tag.
constexpr char32_t Joiner = U'\u2060';

bool IsIdeograph(char32_t c) {
    return (c >= 0x2E80 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF00 && c < 0xFFF0) ||
           (c >= 0x20000 && c < 0x40000);
}

bool IsHiragana(char32_t c) {
    return c >= 0x3041 && c < 0x30A0;
}

bool IsBlank(char32_t c) {
    return c == U' ' || c == U'\u3000';
}

bool CanBreak(char32_t before, char32_t after) {
    if (IsBlank(after))
        return false;
    // Many languages write "40 %".
    if (IsBlank(before) || before == U'\u200B')
        return after != U'%';
    if (before == U'-' || before == U'\u2013')
        return after > U'9';
    // A number keeps what it counts.
    const bool isNumber = before >= U'0' && before <= U'9';
    return !isNumber && (IsIdeograph(before) || IsIdeograph(after)) &&
           NeverFirst.find(after) == NeverFirst.npos && NeverLast.find(before) == NeverLast.npos;
}

/// Stands where an icon is.
constexpr char32_t IconMark = U'\uFFFC';
constexpr float IconAdvance = 1.15f;

/// What tags have switched on.
struct Manner {
    std::vector<std::string> icons;
    std::vector<Colour> colours;
    int bold = 0;
};

/// False when the tag is none that we know; it is text then.
bool Follow(const std::string& tag, Manner& manner, std::u32string& characters) {
    const std::string word = LowerCase(tag);
    if (word == "b" || word == "/b") {
        manner.bold += word == "b" ? 1 : -1;
    } else if (word == "br") {
        characters += U'\n';
    } else if (word == "/color") {
        if (!manner.colours.empty())
            manner.colours.pop_back();
    } else if (word.starts_with("icon=")) {
        characters += IconMark;
        manner.icons.push_back(tag.substr(5));
    } else if (word.starts_with("color=")) {
        std::string name = word.substr(6);
        std::erase(name, '"');
        const std::optional<Colour> colour = Colour::Read(name);
        if (!colour)
            return false;
        manner.colours.push_back(*colour);
    } else {
        return false;
    }
    return true;
}

/// Where Japanese breaks most readily: behind a stop, and behind the endings and particles that close a
/// phrase.
bool EndsPhrase(char32_t before, char32_t after) {
    constexpr std::u32string_view Stops = U"、。！？」』）";
    return IsBlank(before) || Stops.find(before) != Stops.npos || (IsHiragana(before) && !IsHiragana(after));
}

enum class Breaks { All, Phrases };

std::vector<Paragraph::Line> InLines(const std::vector<Paragraph::Part>& parts,
                                     const std::u32string& characters, float width, Breaks breaks) {
    // Sums of widths differ in their last digits from the room that was made for them.
    width += 1e-3f;
    std::vector<Paragraph::Line> lines;
    Paragraph::Line line;
    float pen = 0;
    // The last place where the line may end, and how wide it is up to there; and the last where it should.
    Paragraph::Line best, phrase;
    const auto finish = [&](const Paragraph::Line& done, std::size_t next) {
        lines.push_back(done);
        line = best = phrase = {next, next, 0};
        pen = 0;
    };
    for (std::size_t i = 0; i < parts.size(); ++i) {
        const char32_t character = characters[parts[i].glyph.character];
        if (character == U'\n') {
            line.end = i;
            finish(line, i + 1);
            continue;
        }
        const bool startsCharacter =
            i == line.first || parts[i - 1].glyph.character != parts[i].glyph.character;
        if (i > line.first && startsCharacter &&
            CanBreak(characters[parts[i].glyph.character - 1], character)) {
            best = line;
            best.end = i;
            if (breaks == Breaks::Phrases && EndsPhrase(characters[parts[i].glyph.character - 1], character))
                phrase = best;
        }
        pen += parts[i].glyph.advance;
        if (IsBlank(character))
            continue;
        if (pen > width && i > line.first && startsCharacter) {
            if (best.end == line.first) {
                best = line;
                best.end = i;
            }
            // Neither one sign alone nor a line that is mostly empty.
            const bool isLong = phrase.width > std::max(1.5f, 0.45f * best.width);
            const Paragraph::Line done = isLong ? phrase : best;
            i = done.end;
            finish(done, i);
            --i;
            continue;
        }
        line.width = pen;
    }
    line.end = parts.size();
    lines.push_back(line);
    return lines;
}

/// In the middle, for want of room.
bool BreakWords(const std::vector<Paragraph::Line>& lines, const std::vector<Paragraph::Part>& parts,
                const std::u32string& characters) {
    return std::any_of(lines.begin() + 1, lines.end(), [&](const Paragraph::Line& line) {
        if (line.first == 0 || line.first >= parts.size())
            return false;
        const std::size_t next = parts[line.first].glyph.character;
        return characters[next - 1] != U'\n' && !CanBreak(characters[next - 1], characters[next]);
    });
}

}  // namespace

/// Characters that look alike.
struct Paragraph::Span {
    std::size_t first;
    bool bold;
    std::optional<Colour> colour;
};

Paragraph::Paragraph(const Typefaces& faces, std::string_view text, bool bold, Tags tags) {
    const std::u32string source = Characters(text);
    std::vector<Span> spans{{0, bold, {}}};
    Manner manner;
    for (std::size_t i = 0; i < source.size(); ++i) {
        const std::size_t end =
            source[i] == U'<' && tags == Tags::Follow ? source.find(U'>', i) : source.npos;
        if (end != source.npos && Follow(ToUtf8(source.substr(i + 1, end - i - 1)), manner, characters)) {
            spans.push_back({characters.size(), bold || manner.bold > 0,
                             manner.colours.empty() ? std::nullopt : std::optional(manner.colours.back())});
            i = end;
        } else if (source[i] != U'\r' && source[i] != IconMark) {
            characters += source[i] == U'\t' ? U' ' : source[i];
        }
    }
    auto icon = manner.icons.begin();
    for (std::size_t i = 0; i < spans.size(); ++i) {
        const std::size_t first = spans[i].first;
        const std::size_t end = i + 1 < spans.size() ? spans[i + 1].first : characters.size();
        for (Glyph glyph :
             faces.Shape(std::u32string_view(characters).substr(first, end - first), spans[i].bold)) {
            glyph.character += first;
            const char32_t character = characters[glyph.character];
            if (character == U'\n' || character == Joiner)
                glyph.advance = 0;
            if (character == IconMark)
                glyph.advance = IconAdvance;
            parts.push_back({glyph, spans[i].colour, character == IconMark ? *icon++ : ""});
        }
    }
}

std::vector<Paragraph::Line> Paragraph::Lines(float width) const {
    std::vector<Line> lines = InLines(parts, characters, width, Breaks::All);
    if (lines.size() < 2)
        return lines;
    // Between all its signs Japanese may break, but it reads best in whole phrases, and one sign alone in the
    // last line looks lost. Neither is worth another line.
    const bool isJapanese = std::ranges::any_of(characters, IsHiragana);
    const Line& last = lines.back();
    constexpr float AloneWithStop = 2.1f;
    const bool isLost = last.width < AloneWithStop && last.first < last.end &&
                        IsIdeograph(characters[parts[last.first].glyph.character]);
    if (isJapanese || isLost) {
        std::vector<Line> better = isJapanese ? InLines(parts, characters, width, Breaks::Phrases)
                                              : InLines(parts, characters, width - 2, Breaks::All);
        if (better.size() == lines.size() && !BreakWords(better, parts, characters))
            return better;
    }
    return lines;
}

bool Paragraph::BreaksWords(float width) const {
    return BreakWords(Lines(width), parts, characters);
}

float Paragraph::PlaceOf(std::size_t character) const {
    float place = 0;
    for (const Part& part : parts)
        if (part.glyph.character < character)
            place += part.glyph.advance;
    return place;
}

std::string WithoutTags(std::string_view text) {
    std::string safe;
    for (const char c : text) {
        safe += c;
        if (c == '<')
            safe += ToUtf8(std::u32string_view(&Joiner, 1));
    }
    return safe;
}
