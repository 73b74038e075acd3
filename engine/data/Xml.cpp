/*
 * Parses a text with pugixml and copies the result into plain XmlElement values that no longer
 * need the parser. ParseXml refuses malformed texts and second outermost elements, then a Copier
 * walks the tree once from front to back. The same Copier turns byte offsets into lines and
 * columns for every message, and counts forward only, so places must be asked for in rising order.
 */
#include "engine/data/Xml.h"

#include <algorithm>
#include <pugixml.hpp>
#include <stdexcept>

namespace {

/// Copies the elements out of the parsed text, from its beginning to its end.
class Copier {
public:
    Copier(std::string_view text, const std::string& name) : text(text), name(name) {}

    XmlElement Copy(const pugi::xml_node& node, int depth = 1) {
        constexpr int Deepest = 100;
        XmlElement element;
        // Asked before the children are copied, since their offsets are higher and PlaceOf can't
        // go back. The message below needs it as well.
        element.place = PlaceOf(node.offset_debug());
        if (depth > Deepest)
            throw std::runtime_error(element.place + ": expected at most 100 elements inside each other");
        element.name = node.name();
        for (const pugi::xml_attribute& attribute : node.attributes())
            element.attributes.emplace_back(attribute.name(), attribute.value());
        // Comments are not kept by the parser, so what is no element here is text or CDATA. Inner
        // text joins in its place: " ", "x" and " y" become " x y".
        for (const pugi::xml_node& part : node.children()) {
            if (part.type() == pugi::node_element)
                element.text += element.children.emplace_back(Copy(part, depth + 1)).text;
            else
                element.text += part.value();
        }
        return element;
    }

    std::string PlaceOf(std::ptrdiff_t offset) {
        // Only the part since the last question is counted: there are thousands of elements.
        for (; seen < static_cast<std::size_t>(offset) && seen < text.size(); ++seen)
            if (text[seen] == '\n') {
                ++line;
                lineStart = seen + 1;
            }
        // The column counts bytes from 1. In "<a/>\n<a/>" the second name has offset 6 and its
        // line starts at 5, which gives column 2.
        return name + ", line " + std::to_string(line) + ", column " + std::to_string(seen - lineStart + 1);
    }

private:
    std::string_view text;
    // Only referred to, like the text, so both must outlive the copier.
    const std::string& name;
    std::size_t seen = 0;
    std::size_t line = 1;
    std::size_t lineStart = 0;
};

}  // namespace

// The first match counts. The result refers into this element and lasts no longer than it.
const std::string& XmlElement::Attribute(std::string_view wanted) const {
    for (const auto& [key, value] : attributes)
        if (key == wanted)
            return value;
    throw std::runtime_error(place + ": <" + name + "> has no attribute \"" + std::string(wanted) + "\"");
}

XmlElement ParseXml(std::string_view text, const std::string& name) {
    Copier copier(text, name);
    pugi::xml_document document;
    // The parser works on a copy, so the line breaks in `text` stay countable. Without
    // parse_ws_pcdata, text made of blanks alone would be lost.
    const pugi::xml_parse_result result = document.load_buffer(
        text.data(), text.size(), pugi::parse_default | pugi::parse_ws_pcdata, pugi::encoding_utf8);
    if (!result)
        throw std::runtime_error(copier.PlaceOf(result.offset) + ": " + result.description());
    const pugi::xml_node root = document.document_element();
    // pugixml itself accepts several outermost elements, and only the first would be copied.
    for (const pugi::xml_node& node : document.children())
        if (node.type() == pugi::node_element && node != root)
            throw std::runtime_error(copier.PlaceOf(node.offset_debug()) +
                                     ": expected only one outermost element");
    return copier.Copy(root);
}
