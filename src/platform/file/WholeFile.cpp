/*
 * Reads and replaces whole files by plain system calls. A write goes to a hidden draft in the same
 * folder, under a lock, and takes the target's place by a rename, so a reader finds either the old
 * content or the new. Writers of one file share its draft name and so wait for each other.
 */
#include "platform/file/WholeFile.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

constexpr std::string_view kDraftEnding = ".part";

class Descriptor {
public:
    explicit Descriptor(int number)
        : m_number(number)
    {
    }
    ~Descriptor() { close(); }
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;
    int get() const { return m_number; }
    // The number is exchanged for -1 before closing, so a second call can't close a descriptor
    // that has since been given to someone else.
    bool close() { return m_number < 0 || ::close(std::exchange(m_number, -1)) == 0; }

private:
    int m_number;
};

bool writeAll(int file, ByteView content)
{
    while (!content.empty()) {
        const ssize_t written = ::write(file, content.data(), content.size());
        if (written < 0 && errno == EINTR)
            continue;
        if (written <= 0)
            return false;
        content = content.subspan(static_cast<size_t>(written));
    }
    return true;
}

}

std::optional<Bytes> readWholeFile(const std::filesystem::path& path)
{
    // O_NONBLOCK keeps the open from hanging on a named pipe without a writer; the check below
    // then refuses it as no regular file.
    const Descriptor file(::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK));
    struct stat status;
    if (file.get() < 0 || ::fstat(file.get(), &status) != 0 || !S_ISREG(status.st_mode))
        return {};
    // The size is only a first guess. If the file shrinks meanwhile, the loop meets its end and
    // the buffer is cut to what was read; bytes added later are left out.
    Bytes content(static_cast<size_t>(status.st_size));
    size_t filled = 0;
    while (filled < content.size()) {
        const ssize_t count = ::read(file.get(), content.data() + filled, content.size() - filled);
        if (count < 0 && errno == EINTR)
            continue;
        if (count < 0)
            return {};
        if (count == 0)
            break;
        filled += static_cast<size_t>(count);
    }
    content.resize(filled);
    return content;
}

bool writeWholeFile(const std::filesystem::path& path, ByteView content, FileAccess access)
{
    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);
    // One name for each file, so that a killed writer leaves at most one, which the next takes over.
    const std::filesystem::path draft
        = path.parent_path() / ("." + path.filename().string()).append(kDraftEnding);
    const mode_t mode = access == FileAccess::OwnerOnly ? 0600 : 0644;
    for (;;) {
        // No O_TRUNC here, as it would empty the draft of a writer who still holds the lock. For
        // "save.dat" the draft is ".save.dat.part".
        Descriptor file(
            ::open(draft.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK, mode));
        if (file.get() < 0 || ::flock(file.get(), LOCK_EX) != 0)
            return false;
        // Another writer may have renamed the draft while this one waited for the lock.
        struct stat mine, named;
        if (::fstat(file.get(), &mine) != 0)
            return false;
        // After that rename our descriptor refers to the finished file itself, and writing would
        // damage it in place. Device and inode show whether the draft's name still means the file
        // we locked; if not, start over.
        if (::stat(draft.c_str(), &named) != 0 || mine.st_ino != named.st_ino || mine.st_dev != named.st_dev)
            continue;
        // fchmod sets the mode despite the umask and also on a draft taken over from before; the
        // truncation removes that draft's old bytes. The rename comes last and still under the
        // lock.
        const bool isWritten = ::fchmod(file.get(), mode) == 0 && ::ftruncate(file.get(), 0) == 0
            && writeAll(file.get(), content) && ::rename(draft.c_str(), path.c_str()) == 0;
        if (!isWritten)
            ::unlink(draft.c_str());
        return isWritten;
    }
}

bool isDraft(std::string_view fileName)
{
    return fileName.starts_with('.') && fileName.ends_with(kDraftEnding);
}
