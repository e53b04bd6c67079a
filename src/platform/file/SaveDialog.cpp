/*
 * Saves content where the player chooses, by running zenity as a child process and reading the
 * chosen path from its output. saveWithDialog() returns at once; a detached thread owns the
 * content, waits for the answer and writes the file. With a recorder present, the content goes
 * there and no dialog or thread starts.
 */
#include "platform/app/Log.h"
#include "platform/app/Recorder.h"
#include "platform/file/Files.h"
#include "platform/file/WholeFile.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

struct DialogAnswer {
    bool isShown = false; // The system has such a dialog.
    fs::path path; // Empty when the player changed their mind.
};

// Waits for the player, in a thread of its own.
DialogAnswer askWhereToSave(const fs::path& proposal)
{
    int pipe[2];
    if (::pipe2(pipe, O_CLOEXEC) != 0)
        return {};
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    // The child gets the pipe as its standard output. The copy made by dup2 survives the exec,
    // while both original ends close by O_CLOEXEC.
    posix_spawn_file_actions_adddup2(&actions, pipe[1], STDOUT_FILENO);
    String name = "zenity";
    String kind = "--file-selection";
    String mode = "--save";
    String warning = "--confirm-overwrite";
    String file = "--filename=" + proposal.string();
    char* const arguments[] = { name.data(), kind.data(), mode.data(), warning.data(), file.data(), nullptr };
    pid_t process = 0;
    // Our own writing end has to be closed after this, or the reading below would never see the
    // end of the output.
    const int spawned = ::posix_spawnp(&process, name.c_str(), &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    ::close(pipe[1]);

    String answer;
    char part[512];
    // Reads to the end before waiting for the process: a child blocked on a full pipe would never
    // exit.
    for (ssize_t count = 0; spawned == 0 && (count = ::read(pipe[0], part, sizeof part)) > 0;)
        answer.append(part, static_cast<size_t>(count));
    ::close(pipe[0]);
    int status = 0;
    if (spawned != 0 || ::waitpid(process, &status, 0) != process || !WIFEXITED(status))
        return {};
    while (answer.ends_with('\n'))
        answer.pop_back();
    // Cancelling gives a shown dialog with an empty path, so nothing is saved. Other codes but 0
    // count as no dialog, and the caller picks a name itself.
    constexpr int kCancelled = 1;
    if (WEXITSTATUS(status) == 0)
        return { true, answer };
    return { WEXITSTATUS(status) == kCancelled, {} };
}

// Counts up from 2 until a name is free: "score.txt", then "score 2.txt", then "score 3.txt". If
// the system can't tell whether a path exists, exists() gives false and the loop ends with that
// path.
fs::path freeName(const fs::path& wanted)
{
    std::error_code error;
    fs::path path = wanted;
    for (int number = 2; fs::exists(path, error); ++number)
        path = wanted.parent_path()
            / (wanted.stem().string() + " " + std::to_string(number) + wanted.extension().string());
    return path;
}

}

void Files::saveWithDialog(const String& defaultName, Bytes content)
{
    if (const auto recorder = Recorder::current()) {
        recorder->savedFiles.push_back({ defaultName, std::move(content) });
        return;
    }
    String name = defaultName;
    // A slash would make folders of the name: "a/b.png" becomes "a_b.png".
    std::replace(name.begin(), name.end(), '/', '_');
    const fs::path proposal = folder(FileRoot::Desktop) / name;
    std::thread([proposal, content = std::move(content)] {
        const DialogAnswer answer = askWhereToSave(proposal);
        // Without a dialog the file goes where the dialog would have begun.
        const fs::path path = answer.isShown ? answer.path : freeName(proposal);
        if (!path.empty() && !writeWholeFile(path, content))
            logLine("files", "could not save " + path.filename().string());
    }).detach();
}
