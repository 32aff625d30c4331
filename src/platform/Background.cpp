#include "platform/Background.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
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

    void Add(std::function<void()> work)
    {
        {
            const std::lock_guard lock(mutex);
            waiting.push_back(std::move(work));
        }
        added.notify_one();
    }

private:
    void Work(const std::stop_token& stop)
    {
        std::unique_lock lock(mutex);
        while (added.wait(lock, stop, [this] { return !waiting.empty(); }) && !stop.stop_requested()) {
            const std::function<void()> work = std::move(waiting.front());
            waiting.pop_front();
            lock.unlock();
            work();
            lock.lock();
        }
    }

    std::mutex mutex;
    std::condition_variable_any added;
    std::deque<std::function<void()>> waiting;
    std::vector<std::jthread> threads; // last, so that they end first
};

} // namespace

void Run(std::function<void()> work)
{
    static Threads threads;
    threads.Add(std::move(work));
}

} // namespace Background
