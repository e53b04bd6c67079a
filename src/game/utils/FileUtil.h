#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Value.h"

#include <optional>
#include <variant>

// Files of the storage folder, which is ours to write, and of the application's own folder. Paths start below
// the folder. The shell uses these too.
class FileUtil final {
public:
    FileUtil() = delete;

    static constexpr std::string_view NO_SPACE = "存储空间不足";
    static constexpr std::string_view NOT_WRITTEN = "文件无法写入";

    static Value list; // What enqueueAssets() found: address to entry.

    static bool checkFile(std::string_view path, bool isStorage = true);
    // See ConfigFile.h. None for a file that is missing or cannot be read, and for a path without "." or of
    // two characters.
    static Value readXML(std::string_view path, bool isStorage = true, bool isDesktop = false);
    static Value readJSON(std::string_view path, bool isStorage = true);
    static std::optional<String> readString(std::string_view path, bool isStorage = true);

    // These answer the error, "" when all went well. Nothing is written, and that is no error, for empty
    // content and for a path that reading passes over. Bytes are emptied when they are written.
    [[nodiscard]] static String saveFileToByte(Bytes& data, std::string_view path, bool isStorage = true);
    [[nodiscard]] static String saveFileToString(
        std::string_view text, std::string_view path, bool isStorage = true);
    // The same for any content and name.
    [[nodiscard]] static String save(ByteView content, const String& address);

    static bool checkAppSDIsEnough(double sizeKb = 0);

    // Adds to the list: a file, a folder with all below it but hidden ones, or a text as it stands.
    struct File {
        String address;
    };
    using Item = std::variant<File, String>;
    static void enqueueAssets(const std::vector<Item>& items);
};
