/*
 * Turns the theme's JSON into tables that are indexed by the values of TextStyle, Look and
 * ControlState. Colours are read first, since the plates look them up by name. Each plate goes
 * through ReadPlate, which fills the tone at rest and then those of the other states, leaving the
 * single keys to ReadTone. A required key that is missing or an unknown colour throws, and the
 * constructor puts the name of the file before the message.
 */
#include "engine/panels/Theme.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/classes/Enumeration.h"
#include "engine/maths/Numbers.h"
#include "engine/text/Utf8.h"

namespace {

/// "Selected" stands as "selected" in the theme.
template <class E>
std::string KeyOf(E value) {
    return LowerCase(NameOf(value));
}

Theme::Feedback ReadFeedback(const Json& json) {
    return {json.at("sound"), json.at("pulse")};
}

}  // namespace

Tone Blend(const Tone& a, const Tone& b, float share) {
    // In the order of Tone's fields. One added there must be added here, or a blend would give it
    // its default.
    return {Blend(a.faceTop, b.faceTop, share),   Blend(a.faceLow, b.faceLow, share),
            Blend(a.edgeTop, b.edgeTop, share),   Blend(a.edgeLow, b.edgeLow, share),
            Blend(a.foot, b.foot, share),         Blend(a.text, b.text, share),
            Blend(a.icon, b.icon, share),         Blend(a.line, b.line, share),
            Blend(a.pictures, b.pictures, share), Blend(a.lift, b.lift, share),
            Blend(a.scale, b.scale, share)};
}

Theme::Theme(const Json& json) {
    try {
        // ColourOf searches what has been read so far, so a colour may be given by the name of an
        // earlier one.
        for (const auto& [name, value] : json.at("colours").items())
            colours.emplace(name, ColourOf(value.get<std::string>()));

        const Json& faces = json.at("fonts");
        firstFont = faces.at("first");
        secondFont = faces.at("second");
        lineHeight = faces.at("line");
        // The length of the array must match the number of styles, as each index is turned into
        // one.
        for (std::size_t i = 0; i < fonts.size(); ++i) {
            const Json& font = json.at("texts").at(KeyOf(static_cast<TextStyle>(i)));
            fonts[i] = {font.at("size"), font.at("bold")};
        }
        for (std::size_t i = 0; i < plates.size(); ++i)
            ReadPlate(plates[i], json.at("looks").at(KeyOf(static_cast<Look>(i))));

        const Json& times = json.at("motion");
        motion = {times.at("hover"), times.at("leave"), times.at("press"), times.at("select"),
                  times.at("open"),  times.at("close"), times.at("tip")};
        const Json& feedback = json.at("feedback");
        hovered = ReadFeedback(feedback.at("hovered"));
        pressed = ReadFeedback(feedback.at("pressed"));
        refused = ReadFeedback(feedback.at("refused"));
    } catch (const std::exception& error) {
        throw std::runtime_error(std::string("panels/theme.json: ") + error.what());
    }
}

const Tone& Theme::ToneOf(Look look, ControlState state) const {
    return plates[static_cast<std::size_t>(look)].tones[static_cast<std::size_t>(state)];
}

Colour Theme::ColourOf(std::string_view name) const {
    if (const auto found = colours.find(name); found != colours.end())
        return found->second;
    if (const std::optional<Colour> colour = Colour::Read(name))
        return *colour;
    throw std::invalid_argument("there is no colour \"" + std::string(name) + "\"");
}

void Theme::ReadPlate(Plate& plate, const Json& json) {
    // What a state leaves out is as in the look that this one resembles, or else as at rest.
    const bool isLike = json.contains("like");
    // Copies the other plate as it is now, so that look must stand before this one in Look.
    // "panel" becomes "Panel" to match the enumerator.
    if (isLike)
        plate = plates[static_cast<std::size_t>(
            ValueOf<Look>(UpperCase(json["like"].get<std::string>().substr(0, 1)) +
                          json["like"].get<std::string>().substr(1)))];
    plate.cut = json.value("cut", plate.cut);
    Tone& rest = plate.tones[0];
    if (!isLike)
        rest.text = rest.icon = rest.foot = ColourOf("text");
    // Clear until a foot is given, even in a look that was copied.
    rest.foot.a = 0;
    ReadTone(rest, json.at("normal"));
    for (std::size_t i = 1; i < plate.tones.size(); ++i) {
        // A copied look keeps the other's tones for its states: a new normal face does not reach
        // hovered.
        if (!isLike)
            plate.tones[i] = rest;
        if (const auto state = json.find(KeyOf(static_cast<ControlState>(i))); state != json.end())
            ReadTone(plate.tones[i], *state);
    }
}

void Theme::ReadTone(Tone& tone, const Json& json) const {
    const auto read = [&](const char* key, Colour& top, Colour& low) {
        if (!json.contains(key))
            return;
        top = ColourOf(json[key].at(0).get<std::string>());
        low = ColourOf(json[key].at(1).get<std::string>());
    };
    read("face", tone.faceTop, tone.faceLow);
    read("edge", tone.edgeTop, tone.edgeLow);
    if (json.contains("foot"))
        tone.foot = ColourOf(json["foot"].get<std::string>());
    // Sets the icon too, so "icon" has to be read afterwards to differ from it.
    if (json.contains("text"))
        tone.text = tone.icon = ColourOf(json["text"].get<std::string>());
    if (json.contains("icon"))
        tone.icon = ColourOf(json["icon"].get<std::string>());
    tone.line = json.value("line", tone.line);
    tone.pictures = json.value("pictures", tone.pictures);
    tone.lift = json.value("lift", tone.lift);
    tone.scale = json.value("scale", tone.scale);
}
