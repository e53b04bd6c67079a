#pragma once

#include <SDL.h>
#include <chrono>
#include <ctime>
#include <optional>
#include <sys/mman.h>
#include <sys/wait.h>
#include <type_traits>
#include <unistd.h>

// What several measurements share.

inline double realSeconds()
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

inline double clockSeconds(clockid_t clock)
{
    timespec time;
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// Processor time: without what the thread waits for, such as the stand-in.
inline double threadSeconds() { return clockSeconds(CLOCK_THREAD_CPUTIME_ID); }
inline double processSeconds() { return clockSeconds(CLOCK_PROCESS_CPUTIME_ID); }

constexpr int kWidth = 640, kHeight = 960;

// Its driver drops what it gets.
inline SDL_Window* openWindow()
{
    setenv("GALLIUM_NOOP", "1", 1);
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    SDL_SetHint(SDL_HINT_RENDER_VSYNC, "0");
    SDL_Init(SDL_INIT_VIDEO);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    return SDL_CreateWindow("bench", 0, 0, kWidth, kHeight, SDL_WINDOW_OPENGL);
}

// Measures in a process that finds nothing cached but the disk. The measure answers an optional; a crash
// gives none too. The calling process must not have started a thread.
template <class Measure> auto inFreshProcess(const Measure& measure)
{
    using Result = decltype(measure());
    static_assert(std::is_trivially_copyable_v<Result>);
    void* const shared
        = ::mmap(nullptr, sizeof(Result), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    Result* const answer = new (shared) Result;
    const pid_t process = ::fork();
    if (process == 0) {
        *answer = measure();
        ::_exit(0);
    }
    ::waitpid(process, nullptr, 0);
    const Result result = *answer;
    ::munmap(shared, sizeof(Result));
    return result;
}
