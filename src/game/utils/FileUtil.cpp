#include "game/utils/FileUtil.h"

#include "game/utils/ConfigFile.h"
#include "platform/app/Log.h"
#include "platform/file/Files.h"
#include "platform/value/Json.h"

Value FileUtil::list = Value::record();

namespace {

bool isFile(std::string_view path) { return path.size() > 2 && path.find('.') != std::string_view::npos; }

String addressOf(std::string_view path, bool isStorage)
{
    return addressText(isStorage ? FileRoot::Storage : FileRoot::Application, path);
}

std::optional<String> read(std::string_view path, const String& address)
{
    return isFile(path) ? Files::readText(address) : std::nullopt;
}

void enqueueFolder(const std::vector<Files::Entry>& entries)
{
    for (const Files::Entry& entry : entries) {
        if (entry.isHidden)
            continue;
        if (!entry.isFolder)
            FileUtil::list.set(entry.address, entry.name);
        else if (const auto inside = Files::list(entry.address))
            enqueueFolder(*inside);
    }
}

}

bool FileUtil::checkFile(std::string_view path, bool isStorage)
{
    return Files::exists(addressOf(path, isStorage));
}

Value FileUtil::readXML(std::string_view path, bool isStorage, bool isDesktop)
{
    const auto text
        = read(path, isDesktop ? addressText(FileRoot::Desktop, path) : addressOf(path, isStorage));
    return text ? readConfigFile(*text) : Value();
}

Value FileUtil::readJSON(std::string_view path, bool isStorage)
{
    const auto text = read(path, addressOf(path, isStorage));
    return text ? readJson(*text).value_or(Value()) : Value();
}

std::optional<String> FileUtil::readString(std::string_view path, bool isStorage)
{
    return Files::readText(addressOf(path, isStorage));
}

String FileUtil::saveFileToByte(Bytes& data, std::string_view path, bool isStorage)
{
    if (data.empty() || !isFile(path))
        return {};
    const String error = save(data, addressOf(path, isStorage));
    if (error.empty())
        Bytes().swap(data);
    return error;
}

String FileUtil::saveFileToString(std::string_view text, std::string_view path, bool isStorage)
{
    return text.empty() || !isFile(path) ? String() : save(bytesOf(text), addressOf(path, isStorage));
}

String FileUtil::save(ByteView content, const String& address)
{
    if (Files::freeSpace(FileRoot::Storage) <= content.size())
        return String(NO_SPACE);
    return Files::write(address, content) ? String() : String(NOT_WRITTEN);
}

bool FileUtil::checkAppSDIsEnough(double sizeKb)
{
    constexpr double kTolerance = 1024;
    return static_cast<double>(Files::freeSpace(FileRoot::Storage)) / 1024 + kTolerance >= sizeKb;
}

void FileUtil::enqueueAssets(const std::vector<Item>& items)
{
    for (const Item& item : items) {
        const File* const file = std::get_if<File>(&item);
        const String& address = file ? file->address : std::get<String>(item);
        if (file && !Files::exists(address))
            logLine("files", "File or directory not found: '" + address + "'");
        else if (const auto entries = file ? Files::list(address) : std::nullopt)
            enqueueFolder(*entries);
        else
            list.set(address, address);
    }
}
