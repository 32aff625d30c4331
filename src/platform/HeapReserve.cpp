#include "platform/HeapReserve.h"

#include "platform/Background.h"

#include <algorithm>
#include <cstdlib>
#include <sys/mman.h>
#include <unistd.h>
#include <utility>

namespace HeapReserve {

constexpr std::ptrdiff_t HUGE_PAGE = 2 << 20;
constexpr std::ptrdiff_t PART = 16 * HUGE_PAGE; // what one thread touches in one go
constexpr std::size_t LEAST_FREE = 64 << 20;

// This leaves their content alone, so the game thread may use them already. Page by page, as other calls to the system
// that concern the heap have to wait meanwhile.
static void TouchPages(char* from, const char* end)
{
    for (; from < end; from += HUGE_PAGE)
        madvise(from, static_cast<std::size_t>(std::min(HUGE_PAGE, end - from)), MADV_POPULATE_WRITE);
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
    for (char *from = std::exchange(knownEnd, end), *next; from < end; from = next) {
        next = from + std::min(PART, end - from);
        Background::Run([=] { TouchPages(from, next); }, Background::Priority::HIGH);
    }
}

} // namespace HeapReserve
