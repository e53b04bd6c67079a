/*
 * Writes the value as JSON and copies the text unchanged into the bytes for the dialog.
 */
#include "game/view/layer/single/SingleFlie.h"

#include "platform/file/Files.h"
#include "platform/value/Json.h"

bool SingleFlie::save(const Value& data, const String& fileName)
{
    const String text = writeJson(data);
    Files::saveWithDialog(fileName, Bytes(text.begin(), text.end()));
    return true;
}
