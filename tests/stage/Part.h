#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>

// What a Part waits for. It always resumes at the beginning of a tick.
struct Wait {
    Wait(int ticks_) : ticks(ticks_) {}
    Wait(double seconds_) : seconds(seconds_) {}
    // Until the condition holds, which is polled each tick. If it does not hold in time, the Part has failed.
    Wait(std::function<bool()> until_, double longest) : seconds(longest), until(std::move(until_)) {}

    int ticks = 0;
    double seconds = 0;
    std::function<bool()> until;
};

// The script of one role in a scenario: of one process, or of the director. It is a coroutine that acts, yields what it
// waits for, and resumes.
//
// The stage needs only this interface, so Parts can be written in C++ or Python. `FindPart` creates them.
class Part {
public:
    virtual ~Part() = default;
    // Runs until the next wait; returns nothing at the end. Throws on failure.
    virtual std::optional<Wait> Resume() = 0;
};

// Drives a Part through its waits.
class Performance {
public:
    explicit Performance(std::unique_ptr<Part> part_) : part(std::move(part_)) {}

    // Once at the beginning of each tick. False once the part has ended. Throws what the part throws, and when it has
    // waited for something in vain.
    bool Tick();

private:
    bool IsDue() const;

    std::unique_ptr<Part> part;
    Wait wait{0};
    int ticks = 0;    // since the part rests
    double since = 0; // the clock when it began to
};

// A part written in C++: a coroutine that yields ticks (an int), seconds (a double) or a condition with its limit.
//
//     Play Turning(Stage& stage)
//     {
//         stage.Key(KY_A, true);
//         co_yield 3;
//         ...
//     }
class Play : public Part {
public:
    struct promise_type {
        Play get_return_object() { return Play(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        std::suspend_always yield_value(Wait next)
        {
            wait = std::move(next);
            return {};
        }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }

        Wait wait{0};
        std::exception_ptr error;
    };

    explicit Play(std::coroutine_handle<promise_type> story_) : story(story_) {}
    Play(Play&& other) noexcept : story(std::exchange(other.story, nullptr)) {}
    ~Play() override
    {
        if (story)
            story.destroy();
    }
    std::optional<Wait> Resume() override;

private:
    std::coroutine_handle<promise_type> story;
};
