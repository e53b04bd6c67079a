#include "platform/app/Memory.h"

#include <cstdint>
#include <cstdlib>
#include <malloc.h>
#include <span>
#include <sys/mman.h>
#include <unistd.h>
#include <utility>

namespace {

std::span<std::byte> g_largePages;

}

void prepareMemory()
{
#ifndef __SANITIZE_ADDRESS__ // It brings a heap of its own.
    constexpr int kMB = 1 << 20;
    constexpr int kReserved = 512 * kMB; // Addresses only; memory comes with its first use.
    constexpr uintptr_t kLargePage = 2 * kMB;
    mallopt(M_ARENA_MAX, 1); // Heaps of other threads would lie elsewhere.
    mallopt(M_MMAP_THRESHOLD, 32 * kMB);
    mallopt(M_TRIM_THRESHOLD, kReserved);
    mallopt(M_TOP_PAD, kReserved);
    void* const block = std::malloc(kMB); // Makes the heap grow.
    const uintptr_t begin = (reinterpret_cast<uintptr_t>(block) + kLargePage - 1) & ~(kLargePage - 1);
    const uintptr_t end = reinterpret_cast<uintptr_t>(sbrk(0)) & ~(kLargePage - 1);
    std::free(block);
    mallopt(M_TOP_PAD, 64 * kMB);
    if (begin < end) { // Without large pages all works as before.
        g_largePages = { reinterpret_cast<std::byte*>(begin), end - begin };
        madvise(g_largePages.data(), g_largePages.size(), MADV_HUGEPAGE);
    }
#endif
}

void returnFreeMemory()
{
    if (const auto pages = std::exchange(g_largePages, {}); !pages.empty())
        madvise(pages.data(), pages.size(), MADV_NOHUGEPAGE);
    malloc_trim(0);
}
