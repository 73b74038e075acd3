/*
 * Turns the text of an SVG icon into lists of points. `ReadIcon` gives each path element to a
 * `PathReader`, which eats its text from the front and appends to the icon's shared list of paths.
 * Curves and arcs are cut into short lines that go through `LineTo`, the one place that stores
 * points. Errors get the icon's name on the way out.
 */
#include "engine/panels/IconFile.h"

#include <cctype>
#include <stdexcept>

#include "engine/data/Xml.h"
#include "engine/maths/Numbers.h"
#include "engine/text/NumberText.h"

namespace {

constexpr int CurveSteps = 16;

/// Follows one path text. y points down in it.
class PathReader {
public:
    PathReader(std::string_view text, float line, std::vector<Icon::Path>& paths)
        : rest(text), line(line), paths(paths) {}

    void Read() {
        char command = 0;
        // A command holds until the next letter, so "L 1 2 3 4" draws two lines.
        while (SkipBlanks()) {
            if (std::isalpha(static_cast<unsigned char>(rest.front()))) {
                command = rest.front();
                rest.remove_prefix(1);
            }
            Follow(command);
        }
    }

private:
    void Follow(char command) {
        switch (command) {
            case 'M':
                paths.push_back({.line = line});
                return LineTo(Point());
            case 'L':
                return LineTo(Point());
            case 'H':
                return LineTo({Number(), pen.y});
            case 'V':
                return LineTo({pen.x, Number()});
            case 'C':
                return CurveTo();
            case 'a':
            case 'A':
                return ArcTo(command == 'A');
            case 'Z':
                Last().isClosed = true;
                // The next command goes on from the first point of the path.
                pen = start;
                return;
            default:
                throw std::runtime_error("an icon can't have the path command '" + std::string(1, command) +
                                         "'");
        }
    }

    bool SkipBlanks() {
        const std::size_t start = rest.find_first_not_of(" ,\n\t");
        rest.remove_prefix(std::min(start, rest.size()));
        return !rest.empty();
    }

    float Number() {
        SkipBlanks();
        // The search begins at the second character, so a minus is taken only in front: "3-4"
        // gives 3 and then -4.
        const std::size_t end = std::min(rest.find_first_not_of("0123456789.", 1), rest.size());
        const std::optional<float> number = ReadFloat(rest.substr(0, end));
        if (!number)
            throw std::runtime_error("expected a number at \"" + std::string(rest.substr(0, 20)) + "\"");
        rest.remove_prefix(end);
        return *number;
    }

    Vector2 Point() {
        const float x = Number();
        return {x, Number()};
    }

    Icon::Path& Last() {
        if (paths.empty())
            throw std::runtime_error("a path must begin with M");
        return paths.back();
    }

    void LineTo(Vector2 point) {
        Icon::Path& path = Last();
        if (path.points.empty())
            start = point;
        // Stored points have y up, while `pen` stays in the file's direction, as the next commands
        // count on it: y 10 is stored as 54.
        path.points.push_back({point.x, Icon::Grid - point.y});
        pen = point;
    }

    void CurveTo() {
        // `pen` is kept in `from`, since each `LineTo` below moves it.
        const Vector2 from = pen, first = Point(), second = Point(), to = Point();
        for (int i = 1; i <= CurveSteps; ++i) {
            const float t = static_cast<float>(i) / CurveSteps, left = 1 - t;
            LineTo(from * (left * left * left) + first * (3 * left * left * t) + second * (3 * left * t * t) +
                   to * (t * t * t));
        }
    }

    /// Part of a circle.
    void ArcTo(bool isInGrid) {
        const float radius = Number();
        Number();  // the other radius, which is the same
        Number();  // turning a circle changes nothing
        const bool isLarge = Number() != 0, isClockwise = Number() != 0;
        const Vector2 to = Point(), way = isInGrid ? to - pen : to, half = way * 0.5f;
        // Distance from the middle of the chord to the centre: radius 5 and a chord of 6 give 4. A
        // radius too small for the chord gives 0, so the arc becomes a half circle over it.
        const float toChord = std::sqrt(std::max(radius * radius - half.x * half.x - half.y * half.y, 0.0f));
        // Two circles pass through both ends; the flags pick the side of the centre. From (0, 0)
        // to (6, 0) with radius 5, the small clockwise arc has its centre at (3, 4), y down.
        const float side = isLarge == isClockwise ? -1 : 1;
        const Vector2 aside = Vector2{-way.y, way.x} * (side * toChord / std::max(way.Length(), 1e-6f));
        const Vector2 centre = pen + half + aside;
        const Vector2 from = pen - centre, last = from + way;
        float angle = std::atan2(from.x * last.y - from.y * last.x, from.x * last.x + from.y * last.y);
        // `atan2` gives the shorter way round; a full turn is added or taken off where its sign is
        // against the wanted direction. With y down, a positive angle is clockwise.
        if (isClockwise && angle <= 0)
            angle += 2 * Pi;
        else if (!isClockwise && angle >= 0)
            angle -= 2 * Pi;
        for (int i = 1; i <= CurveSteps; ++i) {
            const float turn = angle * static_cast<float>(i) / CurveSteps;
            LineTo(centre + Vector2{from.x * std::cos(turn) - from.y * std::sin(turn),
                                    from.x * std::sin(turn) + from.y * std::cos(turn)});
        }
    }

    std::string_view rest;
    float line;
    std::vector<Icon::Path>& paths;
    Vector2 pen, start;
};

float LineOf(const XmlElement& path) {
    for (const auto& [key, value] : path.attributes)
        if (key == "stroke-width")
            return ReadFloat(value).value_or(0);
    // Without a `stroke-width` the path is filled.
    return 0;
}

}  // namespace

Icon ReadIcon(std::string_view text, const std::string& name) {
    Icon icon;
    try {
        for (const XmlElement& path : ParseXml(text, name).children) {
            if (path.name != "path")
                throw std::runtime_error("an icon has only paths, no \"" + path.name + "\"");
            PathReader(path.Attribute("d"), LineOf(path), icon.paths).Read();
        }
    } catch (const std::exception& error) {
        throw std::runtime_error(name + ": " + error.what());
    }
    return icon;
}
