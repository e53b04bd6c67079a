#pragma once

#include "pack/Drawing.h"

#include <functional>
#include <mutex>

struct PackFolders {
    std::filesystem::path content; // Sources.
    std::filesystem::path app; // What is made: the application folder.
    std::filesystem::path cache; // What earlier runs made, to be used again.
};

// What one step reads and writes. It notes all it looked at, so that the step is made again only when some of
// that has changed. Values must not cross from one step to another, as steps run at the same time.
class Workshop {
public:
    explicit Workshop(const PackFolders& folders)
        : m_folders(folders)
    {
    }

    // Paths are relative to the sources' folder.
    Source read(const std::filesystem::path& path);
    bool has(const std::filesystem::path& path);
    std::vector<std::filesystem::path> list(const std::filesystem::path& folder); // Files, in order.
    Picture draw(const std::filesystem::path& path, const Colours& colours, double density);

    // Below the application folder.
    void write(const std::filesystem::path& path, ByteView content);

    struct Note {
        enum class Kind { Read, Has, List } kind;
        String path, found;
    };
    static String find(const PackFolders& folders, const Note& note); // What is there now.
    const std::vector<Note>& notes() const { return m_notes; }
    const std::vector<String>& written() const { return m_written; }
    const PackFolders& folders() const { return m_folders; }

private:
    String note(Note::Kind kind, const std::filesystem::path& path);

    const PackFolders& m_folders;
    std::mutex m_mutex;
    std::vector<Note> m_notes;
    std::vector<String> m_written;
};

struct Step {
    String name;
    std::function<void(Workshop&)> make;
};

// Makes what has changed, on all cores, and removes files that no step makes any longer. False after faults,
// which were printed; what is sound is made nevertheless. With a word only steps whose names hold it are
// looked at, and the others stay as they are.
bool runSteps(const std::vector<Step>& steps, const PackFolders& folders, const String& only = {});

// Calls for each number below the count, on all cores.
void inParallel(size_t count, const std::function<void(size_t)>& work);
