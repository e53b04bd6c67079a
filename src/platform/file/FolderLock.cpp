/*
 * Locks the folder itself through an open descriptor, without a lock file, and lets go when that
 * is closed.
 */
#include "platform/file/FolderLock.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

FolderLock::FolderLock(const std::filesystem::path& folder, Taken taken)
    : m_folder(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC))
{
    const int wish = taken == Taken::Wait ? LOCK_EX : LOCK_EX | LOCK_NB;
    int result = 0;
    // A signal can break off the wait, so EINTR asks again. A folder that cannot be opened skips
    // the loop with result 0 and counts as ours.
    while (m_folder >= 0 && (result = ::flock(m_folder, wish)) != 0 && errno == EINTR) { }
    m_isOurs = result == 0 || errno != EWOULDBLOCK;
}

FolderLock::~FolderLock()
{
    if (m_folder >= 0)
        ::close(m_folder);
}
