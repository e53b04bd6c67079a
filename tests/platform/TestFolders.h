/*
 * Points the three file roots at new subfolders of a temporary folder and deletes that with the
 * object; the roots are not set back.
 */
#pragma once

#include "platform/file/Files.h"

#include <cstdlib>

// Empty folders behind all roots for the length of a test.
class TestFolders {
public:
    TestFolders()
    {
        String name = (std::filesystem::temp_directory_path() / "lanternward-XXXXXX").string();
        // Replaces the six X in place, hence a string that can be written to.
        m_folder = ::mkdtemp(name.data());
        for (const char* each : { "app", "storage", "desktop" })
            std::filesystem::create_directory(m_folder / each);
        Files::setFolder(FileRoot::Application, m_folder / "app");
        Files::setFolder(FileRoot::Storage, m_folder / "storage");
        Files::setFolder(FileRoot::Desktop, m_folder / "desktop");
    }
    ~TestFolders()
    {
        // With an error code given, a failed removal does not throw out of the destructor.
        std::error_code error;
        std::filesystem::remove_all(m_folder, error);
    }
    TestFolders(const TestFolders&) = delete;
    TestFolders& operator=(const TestFolders&) = delete;

    const std::filesystem::path& path() const { return m_folder; }

private:
    std::filesystem::path m_folder;
};
