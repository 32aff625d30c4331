#include "platform/Background.h"

#include <algorithm>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

namespace Background {
namespace {

class Threads {
public:
    Threads()
    {
        const int count = std::clamp(static_cast<int>(std::thread::hardware_concurrency()) - 1, 1, 4);
        for (int i = 0; i < count; ++i)
            threads.emplace_back([this](const std::stop_token& stop) { Work(stop); });
    }

    void Add(std::function<void()> work, Priority priority)
    {
        {
            const std::lock_guard lock(mutex);
            waiting.emplace(priority, std::move(work));
        }
        added.notify_one();
    }

private:
    void Work(const std::stop_token& stop)
    {
        std::unique_lock lock(mutex);
        while (added.wait(lock, stop, [this] { return !waiting.empty(); }) && !stop.stop_requested()) {
            const std::function<void()> work = std::move(waiting.extract(waiting.begin()).mapped());
            lock.unlock();
            work();
            lock.lock();
        }
    }

    std::mutex mutex;
    std::condition_variable_any added;
    std::multimap<Priority, std::function<void()>> waiting; // equal ones stay in the order of the calls
    std::vector<std::jthread> threads;                      // last, so that they end first
};

} // namespace

void Run(std::function<void()> work, Priority priority)
{
    static Threads threads;
    threads.Add(std::move(work), priority);
}

} // namespace Background
