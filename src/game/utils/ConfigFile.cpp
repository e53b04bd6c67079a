#include "game/utils/ConfigFile.h"

#include "platform/value/Xml.h"

namespace {

constexpr std::string_view kRepeated = "item";

Value recordOf(const XmlNode& element)
{
    const Value record = Value::record();
    for (const auto& [name, text] : element.attributes)
        record.set(name, text);
    for (const XmlNode& child : element.children) {
        if (child.name != kRepeated) {
            record.set(child.name, recordOf(child));
            continue;
        }
        if (!record[kRepeated].isList())
            record.set(kRepeated, Value::list());
        record[kRepeated].push(recordOf(child));
    }
    return record;
}

}

Value readConfigFile(std::string_view xml)
{
    const auto root = readXml(xml);
    return root ? recordOf(*root) : Value();
}
