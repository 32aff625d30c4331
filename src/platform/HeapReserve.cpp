#include "platform/HeapReserve.h"

#include <algorithm>
#include <atomic>
#include <climits>
#include <cstdlib>
#include <malloc.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <thread>
#include <unistd.h>

namespace HeapReserve {

constexpr std::ptrdiff_t HUGE_PAGE = 2 << 20;
constexpr std::size_t LEAST_FREE = 32 << 20; // as much as the largest texture takes
constexpr std::ptrdiff_t STEP = 64 << 20;
constexpr rlim_t RANGE = 1 << 30; // of addresses, which cost nothing unless they are limited

static char* start = nullptr;    // of the heap; stays null with the sanitizers' allocator, which cannot be tuned
static std::ptrdiff_t ready = 0; // bytes from the start on whose pages have been touched, or soon will be
static std::atomic<int> stepsLeft = 0;

static char* GetEnd() { return static_cast<char*>(sbrk(0)); }

// The end of a free block of that size. The heap grows if it has none. The compiler must not leave out the two calls.
static char* FindFree(std::size_t size)
{
    void* volatile block = std::malloc(size);
    std::free(block);
    return static_cast<char*>(block) + size;
}

// Huge pages halve the time that it takes to read the textures. A system without them refuses, and nothing is lost.
static void Extend()
{
    rlimit addresses{}, data{};
    getrlimit(RLIMIT_AS, &addresses);
    getrlimit(RLIMIT_DATA, &data);
    char* const from = GetEnd();
    FindFree(std::min({RANGE, addresses.rlim_cur / 8, data.rlim_cur / 8}));
    madvise(from, static_cast<std::size_t>(GetEnd() - from), MADV_HUGEPAGE);
}

void Start()
{
    if (!mallopt(M_ARENA_MAX, 1)) // or what one thread frees, the others could not use
        return;
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, INT_MAX);
    mallopt(M_TOP_PAD, STEP);
    start = GetEnd();
    Extend();
}

// This leaves their content alone, so the game thread may use them already. Page by page, as other calls to the system
// that concern the heap have to wait meanwhile.
static void TouchPages(char* from, const char* end)
{
    for (; from < end; from += HUGE_PAGE)
        madvise(from, static_cast<std::size_t>(std::min(HUGE_PAGE, end - from)), MADV_POPULATE_WRITE);
    --stepsLeft;
}

void Update()
{
    if (!start)
        return;
    const std::ptrdiff_t needed = (FindFree(LEAST_FREE) - start) / STEP * STEP + STEP;
    if (needed > GetEnd() - start)
        Extend();
    const std::ptrdiff_t next = std::min(needed, GetEnd() - start);
    if (next <= ready)
        return;
    ++stepsLeft;
    std::thread(TouchPages, start + ready, start + next).detach(); // those of Background may be busy for long
    ready = next;
}

bool IsReady() { return stepsLeft == 0; }

} // namespace HeapReserve
