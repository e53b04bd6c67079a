#pragma once

#include <filesystem>

// Keeps a folder for this copy of the program, against others that ask in the same way; the system ends it
// with a killed process. Where a folder cannot be locked, everybody gets it.
class FolderLock {
public:
    enum class Taken { Wait, GiveUp }; // What to do while another one has the folder.

    explicit FolderLock(const std::filesystem::path& folder, Taken taken = Taken::Wait);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    bool isOurs() const { return m_isOurs; }

private:
    int m_folder;
    bool m_isOurs = true;
};
