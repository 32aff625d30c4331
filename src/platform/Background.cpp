/*
 * A pool of one to four threads takes work from a queue that is sorted by priority. One mutex
 * guards the queue, the count of busy threads and the fork flag, and is released while work runs.
 * A fork raises the flag so that no thread starts anything new, waits until none is busy, and
 * copies the process with the mutex held.
 */
#include "platform/Background.h"

#include <algorithm>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>
#include <unistd.h>
#include <vector>

namespace Background {

static std::atomic<int> urgentCount = 0; // of what is waiting or being done

namespace {

class Threads {
public:
    Threads()
    {
        // One processor is left for the caller: 4 give 3 threads, 16 give 4. An unknown number is
        // reported as 0, and still gives 1.
        const int count = std::clamp(static_cast<int>(std::thread::hardware_concurrency()) - 1, 1, 4);
        // Threads count as busy from the start, because `Work` begins by counting itself down.
        busy = count;
        for (int i = 0; i < count; ++i)
            threads.emplace_back([this](const std::stop_token& stop) { Work(stop); });
    }

    void Add(std::function<void()> work, Priority priority)
    {
        // Counted before it is queued, or a quick thread could count it down first.
        if (priority == Priority::HIGH)
            ++urgentCount;
        {
            const std::lock_guard lock(mutex);
            waiting.emplace(priority, std::move(work));
            // No thread may take it now; `Fork` wakes them all afterwards.
            if (isForking)
                return;
        }
        added.notify_one();
    }

    pid_t Fork()
    {
        std::unique_lock lock(mutex);
        isForking = true;
        ended.wait(lock, [this] { return busy == 0; });
        const pid_t copy = fork();
        // A failed fork returns -1 and comes here too, so the threads go on.
        if (copy != 0) {
            isForking = false;
            added.notify_all();
        }
        return copy;
    }

private:
    void Work(const std::stop_token& stop)
    {
        std::unique_lock lock(mutex);
        while (true) {
            --busy;
            ended.notify_one();
            // A stop wins over waiting work, which is then left undone.
            if (!added.wait(lock, stop, [this] { return !waiting.empty() && !isForking; }) || stop.stop_requested())
                return;
            const auto first = waiting.extract(waiting.begin());
            ++busy;
            lock.unlock();
            first.mapped()();
            if (first.key() == Priority::HIGH)
                --urgentCount;
            lock.lock();
        }
    }

    std::mutex mutex;
    std::condition_variable_any added;
    std::condition_variable ended;
    int busy = 0;                                           // threads; also those that are still starting
    bool isForking = false;                                 // in the copy for ever
    std::multimap<Priority, std::function<void()>> waiting; // equal ones stay in the order of the calls
    std::vector<std::jthread> threads;                      // last, so that they end first
};

} // namespace

static Threads& GetThreads()
{
    static Threads threads;
    return threads;
}

void Run(std::function<void()> work, Priority priority) { GetThreads().Add(std::move(work), priority); }

pid_t Fork() { return GetThreads().Fork(); }

bool HasUrgentWork() { return urgentCount > 0; }

} // namespace Background
