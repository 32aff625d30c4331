#include "bench/FrameMeter.h"

#include "bench/WholeProgram.h"

#include "engine/renderer/NiRenderer.h"

#include <epoxy/gl.h>

#include <ctime>

template <class... Arguments> static void Disable(void (*&function)(Arguments...))
{
    function = [](Arguments...) {};
}

// Takes the drawing and the copying of data away from the driver: in software they would outweigh the game. What
// remains of its time, for changes of state, is a few percent of a frame.
static void DisableDriver()
{
    Disable(glDrawElements), Disable(glDrawArrays), Disable(glDrawArraysInstanced);
    Disable(glClear), Disable(glBlitFramebuffer);
    Disable(glBufferData), Disable(glBufferSubData);
    Disable(glTexSubImage2D), Disable(glGenerateMipmap);
}

double FrameMeter::GetThreadSeconds()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

void FrameMeter::Time::BeginFrame()
{
    const double end = GetThreadSeconds();
    Step(std::max(1.0 / FRAMES_PER_SECOND, end - start)); // after a long frame too, it must not go back
    start = end;
}

std::uint64_t FrameMeter::Time::Nanoseconds()
{
    return SteppedTime::Nanoseconds() + static_cast<std::uint64_t>((GetThreadSeconds() - start) * 1e9);
}

FrameMeter::FrameMeter(VeldanApp& app_) : app(app_)
{
    DisableDriver();
    Clock::SetSource(&clock);
}

void FrameMeter::Reset()
{
    app.GetRenderer()->statistics = {};
    sum = worst = 0;
    count = hitches = 0;
    sampler.Reset();
}

void FrameMeter::RunFrame()
{
    constexpr double smooth = 0.016; // seconds
    clock.BeginFrame();
    sampler.BeginFrame(2 * sum / std::max(count, 1));
    const double start = GetThreadSeconds();
    app.RunPass();
    const double time = sampler.EndFrame(GetThreadSeconds() - start);
    ++count;
    sum += time;
    worst = std::max(worst, time);
    hitches += time > smooth;
}

void FrameMeter::Report() const
{
    ReportRemark("The worst frame: " + sampler.DescribeWorstFrame());
    ReportCounter("worst_time", worst);
    ReportCounter("hitches", hitches);
    ReportCounter("draws", app.GetRenderer()->statistics.draws / count);
}
