#include "platform/HostLookup.h"

#include "platform/Socket.h"

#include <chrono>
#include <thread>

// The thread uses nothing but its own data, so the program can end without it; one of Background's would have to be
// waited for.
HostLookup::HostLookup(const std::string& name)
{
    std::packaged_task<std::vector<std::uint32_t>()> work([name] { return LookUpHost(name); });
    answer = work.get_future();
    if (name.find_first_not_of("0123456789.") == name.npos)
        work();
    else
        std::thread(std::move(work)).detach();
}

std::optional<std::vector<std::uint32_t>> HostLookup::Take()
{
    if (!IsPending() || answer.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        return std::nullopt;
    return answer.get();
}
