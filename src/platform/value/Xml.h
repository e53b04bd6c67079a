#pragma once

#include "platform/value/Object.h"

#include <optional>
#include <vector>

// One element of an XML document. What is missing reads as "" and as an empty element, so that a chain of
// look-ups is safe.
struct XmlNode {
    String name;
    String text; // All text directly inside, joined, without blanks at both ends.
    std::vector<std::pair<String, String>> attributes;
    std::vector<XmlNode> children; // In document order.

    const String& attribute(std::string_view attributeName) const;
    const XmlNode& child(std::string_view childName) const; // The first of this name.
    std::vector<const XmlNode*> childrenNamed(std::string_view childName) const;
};

// The root element; empty for bad text. External entities are never read.
[[nodiscard]] std::optional<XmlNode> readXml(std::string_view text);
