#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <future>
#include <memory>
#include <sys/types.h>
#include <utility>

// A few threads that do long, self-contained work, such as decoding images, while the game thread goes on.
//
// The work must touch nothing that the game thread uses: no engine or framework object, no path look-up, no script. The
// game thread takes the result where it needs it, so a game runs the same way however long the work takes.
namespace Background {

enum class Priority { HIGH, NORMAL }; // high: the game will soon wait for it

// As soon as a thread is free: high priority first, and else in the order of the calls.
void Run(std::function<void()> work, Priority priority = Priority::NORMAL);

// Whether work of high priority is still queued or running. What can be put off, such as the start of a mission, waits
// until it is done, so that no frame has to.
bool HasUrgentWork();

// Copies the process as `fork` does, once the threads have ended what they were doing. The copy has none of them. There
// a task is done when its result is taken, and work without a result is left undone.
pid_t Fork();

// Work whose result somebody will take. When the task is destroyed before a thread has begun it, it is not done.
template <class Result> class Task {
public:
    Task() = default;
    explicit Task(std::function<Result()> work, Priority priority = Priority::NORMAL)
        : shared(std::make_shared<Shared>(std::move(work)))
    {
        const auto run = [task = std::weak_ptr(shared)] {
            if (const auto wanted = task.lock())
                wanted->RunOnce();
        };
        Run(run, priority);
    }

    explicit operator bool() const { return shared != nullptr; } // until the result is taken

    bool IsDone() const { return shared->result.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }
    // Does the work itself if no thread has begun it, and else waits for its end.
    Result Take()
    {
        shared->RunOnce();
        return std::exchange(shared, nullptr)->result.get();
    }

private:
    struct Shared {
        explicit Shared(std::function<Result()> work_) : work(std::move(work_)) {}
        void RunOnce()
        {
            if (!isBegun.test_and_set())
                work();
        }

        std::packaged_task<Result()> work;
        std::future<Result> result = work.get_future();
        std::atomic_flag isBegun;
    };
    std::shared_ptr<Shared> shared;
};

} // namespace Background
