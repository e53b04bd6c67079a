#pragma once

#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <spawn.h>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

// The web engine needs a display: one of its own, where the tests run without.
class TestDisplay {
public:
    TestDisplay()
    {
        if (std::getenv("DISPLAY"))
            return;
        int ends[2];
        if (::pipe2(ends, O_CLOEXEC) != 0)
            return;
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_adddup2(&files, ends[1], 1);
        posix_spawn_file_actions_addopen(&files, 2, "/dev/null", O_WRONLY, 0);
        const char* arguments[] = { "Xvfb", "-displayfd", "1", "-screen", "0", "640x480x24", nullptr };
        ::posix_spawnp(&m_process, arguments[0], &files, nullptr, const_cast<char**>(arguments), environ);
        posix_spawn_file_actions_destroy(&files);
        ::close(ends[1]);

        std::string number; // Up to the line's end: a server that cannot write all of it gives up.
        for (char digit = 0; ::read(ends[0], &digit, 1) == 1 && digit != '\n';)
            number += digit;
        if (!number.empty())
            ::setenv("DISPLAY", (":" + number).c_str(), 1);
        ::close(ends[0]);
    }
    ~TestDisplay()
    {
        if (!m_process)
            return;
        ::kill(m_process, SIGTERM);
        ::waitpid(m_process, nullptr, 0);
        ::unsetenv("DISPLAY");
    }

private:
    pid_t m_process = 0;
};
