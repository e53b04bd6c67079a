/*
 * Parses XML with pugixml and copies the document into a tree of plain nodes, so nothing returned
 * refers to the parser's memory. convert() copies recursively; the look-ups then search a single
 * level in document order.
 */
#include "platform/value/Xml.h"

#include <pugixml.hpp>

namespace {

constexpr int kMaxDepth = 256;

bool convert(const pugi::xml_node& from, XmlNode& to, int depth)
{
    // The root is at depth 0, so elements may nest 256 deep; one level more fails the whole read,
    // which bounds the recursion.
    if (depth == kMaxDepth)
        return false;
    to.name = from.name();
    for (const pugi::xml_attribute& attribute : from.attributes())
        to.attributes.emplace_back(attribute.name(), attribute.value());
    for (const pugi::xml_node& child : from.children()) {
        if (child.type() == pugi::node_element) {
            if (!convert(child, to.children.emplace_back(), depth + 1))
                return false;
        } else {
            to.text += child.value();
        }
    }
    constexpr const char* kBlank = " \t\r\n";
    // For text of blanks alone, npos + 1 is 0, so all of it goes.
    to.text.erase(to.text.find_last_not_of(kBlank) + 1);
    to.text.erase(0, to.text.find_first_not_of(kBlank));
    return true;
}

}

const String& XmlNode::attribute(std::string_view attributeName) const
{
    static const String none;
    for (const auto& [key, value] : attributes)
        if (key == attributeName)
            return value;
    return none;
}

const XmlNode& XmlNode::child(std::string_view childName) const
{
    static const XmlNode none;
    for (const XmlNode& node : children)
        if (node.name == childName)
            return node;
    return none;
}

// The pointers lead into children and hold only while that vector stays unchanged.
std::vector<const XmlNode*> XmlNode::childrenNamed(std::string_view childName) const
{
    std::vector<const XmlNode*> found;
    for (const XmlNode& node : children)
        if (node.name == childName)
            found.push_back(&node);
    return found;
}

std::optional<XmlNode> readXml(std::string_view text)
{
    pugi::xml_document document;
    if (!document.load_buffer(text.data(), text.size()))
        return {};
    XmlNode root;
    if (!convert(document.document_element(), root, 0))
        return {};
    return root;
}
