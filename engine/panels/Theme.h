#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>

#include "engine/classes/Json.h"
#include "engine/maths/Colour.h"

/// What a plate is; the theme says how each looks in every state of its control.
enum class Look { Panel, Strip, Well, Emblem, Control, Field, Card };

/// What a control has to tell by its colours.
enum class ControlState { Normal, Main, Selected, Hovered, Pressed, Disabled, Locked };

enum class TextStyle { Small, Strong, Title, Number, Banner };

/// The colours of a plate, from top to bottom, and of what stands on it.
struct Tone {
    Colour faceTop, faceLow;
    Colour edgeTop, edgeLow;
    Colour foot;  // of the lower end of cards
    Colour text, icon;
    float line = 4;      // width of the edge
    float pictures = 1;  // how clearly pictures show
    float lift = 0;      // toward the viewer
    float scale = 1;

    bool operator==(const Tone&) const = default;
};
Tone Blend(const Tone& a, const Tone& b, float share);

/// How all panels of the game look; read from `panels/theme.json` of the content.
class Theme {
public:
    /// Throws, naming what is wrong.
    explicit Theme(const Json& json);

    struct Font {
        float size = 0;
        bool bold = false;
    };
    struct Motion {
        float hover = 0, leave = 0, press = 0, select = 0, open = 0, close = 0, tip = 0;
    };
    /// What the player hears and feels when a pointer does something; the pulse in seconds.
    struct Feedback {
        std::string sound;
        float pulse = 0;
    };

    std::string firstFont, secondFont;
    float lineHeight = 0;  // share of the text's size
    Motion motion;
    Feedback hovered, pressed, refused;

    const Font& FontOf(TextStyle style) const { return fonts[static_cast<std::size_t>(style)]; }
    const Tone& ToneOf(Look look, ControlState state) const;
    /// How far the top right and bottom left corners are cut.
    float CutOf(Look look) const { return plates[static_cast<std::size_t>(look)].cut; }
    bool HasColour(std::string_view name) const { return colours.contains(name); }
    /// By its name or as "#RRGGBB"; throws when it is neither.
    Colour ColourOf(std::string_view name) const;

private:
    struct Plate {
        float cut = 0;
        std::array<Tone, 7> tones;
    };

    void ReadPlate(Plate& plate, const Json& json);
    void ReadTone(Tone& tone, const Json& json) const;

    std::map<std::string, Colour, std::less<>> colours;
    std::array<Font, 5> fonts;
    std::array<Plate, 7> plates;
};
