#include "platform/HeapReserve.h"

#include "platform/Background.h"

#include <algorithm>
#include <sys/mman.h>
#include <unistd.h>
#include <utility>

constexpr std::ptrdiff_t HUGE_PAGE = 2 << 20;

// This leaves their content alone, so the game thread may use them already. Page by page, as other calls to the system
// that concern the heap have to wait meanwhile.
static void TouchPages(char* from, const char* end)
{
    for (; from < end; from += HUGE_PAGE)
        madvise(from, static_cast<std::size_t>(std::min(HUGE_PAGE, end - from)), MADV_POPULATE_WRITE);
}

void HeapReserve::Update()
{
    static char* knownEnd = nullptr;
    char* const end = static_cast<char*>(sbrk(0));
    if (char* const from = std::exchange(knownEnd, end); from && from < end)
        Background::Run([=] { TouchPages(from, end); }, Background::Priority::HIGH);
}
