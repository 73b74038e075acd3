#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// An element of an XML text, with all that is in it.
struct XmlElement {
    std::string name;
    std::vector<std::pair<std::string, std::string>> attributes;
    std::vector<XmlElement> children;
    /// All text inside, blanks and line breaks too, that of inner elements included.
    std::string text;
    /// Where it begins, for messages: "texts.xml, line 3, column 6".
    std::string place;

    /// Throws when the element has no such attribute.
    const std::string& Attribute(std::string_view name) const;
};

/// The outermost element of an XML text. A malformed text throws a message with its name, the line and
/// column.
XmlElement ParseXml(std::string_view text, const std::string& name);
