#include "platform/HeapReserve.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <sys/mman.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace HeapReserve {

constexpr std::ptrdiff_t HUGE_PAGE = 2 << 20;
constexpr std::size_t LEAST_FREE = 32 << 20; // as much as the largest texture takes

static std::atomic<int> stepsLeft = 0;

// This leaves their content alone, so the game thread may use them already. Page by page, as other calls to the system
// that concern the heap have to wait meanwhile.
static void TouchPages(char* from, const char* end)
{
    for (; from < end; from += HUGE_PAGE)
        madvise(from, static_cast<std::size_t>(std::min(HUGE_PAGE, end - from)), MADV_POPULATE_WRITE);
    --stepsLeft;
}

// The heap grows if it has no free block of that size. The compiler must not leave out the two calls.
static void KeepFree(std::size_t size)
{
    void* volatile block = std::malloc(size);
    std::free(block);
}

void Update()
{
    static char* const firstEnd = static_cast<char*>(sbrk(0));
    static char* knownEnd = firstEnd;
    if (knownEnd != firstEnd) // other allocators than the C library's, such as the sanitizers', leave the heap alone
        KeepFree(LEAST_FREE);
    char* const end = static_cast<char*>(sbrk(0));
    if (char* const from = std::exchange(knownEnd, end); from < end) {
        ++stepsLeft;
        std::thread(TouchPages, from, end).detach(); // those of Background may be busy for long
    }
}

bool IsReady() { return stepsLeft == 0; }

} // namespace HeapReserve
