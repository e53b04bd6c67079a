#pragma once

#include <functional>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

// Runs the work in a process of its own, which the system kills in the midst of writing a file, when it has
// reached this length. Answers whether that happened.
inline bool isKilledWhileWriting(const std::function<void()>& work, rlim_t fileLength)
{
    const pid_t child = ::fork();
    if (child == 0) {
        const rlimit limit { fileLength, fileLength };
        ::setrlimit(RLIMIT_FSIZE, &limit);
        work();
        ::_exit(0);
    }
    int status = 0;
    return ::waitpid(child, &status, 0) == child && WIFSIGNALED(status);
}
