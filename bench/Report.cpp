#include "bench/Goals.h"

#include "platform/Format.h"
#include "platform/HeapReserve.h"

#include <benchmark/benchmark.h>

#include <cstdio>
#include <map>
#include <set>

namespace {

std::string FormatTime(double seconds)
{
    for (const char* unit : {"s ", "ms", "us"}) {
        if (seconds >= 0.9995)
            return Format("%.3g %s", seconds, unit);
        seconds *= 1000;
    }
    return Format("%.3g ns", seconds);
}

// Counters whose names end in "_time" are seconds.
std::string FormatFigure(std::string_view counter, double value)
{
    return counter.empty() || counter.ends_with("_time") ? FormatTime(value) : Format("%.6g   ", value);
}

// Empty if the benchmark has run. The library has renamed the member in version 1.8.
template <class Run> const std::string& GetError(const Run& run)
{
    if constexpr (requires { run.skip_message; })
        return run.skip_message;
    else
        return run.error_message;
}

// Prints each figure beside its goal, and at the end those that missed it once more. A missed goal is no failure,
// because the figures depend on the machine.
class GoalReporter : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context& context) override
    {
        PrintBasicContext(&GetErrorStream(), context);
        std::printf("%-44s %12s %12s\n", "Benchmark", "Figure   ", "Goal   ");
        return true;
    }

    void ReportRuns(const std::vector<Run>& runs) override
    {
        for (const Run& run : runs) {
            if (run.run_type != Run::RT_Iteration)
                continue;
            const std::string name = GetName(run);
            if (const std::string& error = GetError(run); !error.empty()) {
                std::printf("%-44s FAILED: %s\n", name.c_str(), error.c_str());
                continue;
            }
            times[name] = GetSeconds(run);
            PrintFigure(name, "", times[name]);
            for (const auto& [counter, value] : run.counters)
                PrintFigure(name, counter, value);
            if (!run.report_label.empty())
                std::printf("    %s\n", run.report_label.c_str());
        }
        std::fflush(stdout);
    }

    void Finalize() override
    {
        std::printf("\nGoals met: %d. Goals missed: %zu.\n", metCount, misses.size());
        for (const std::string& line : misses)
            std::puts(line.c_str());
    }

    // After a run of all benchmarks, this shows the goals whose benchmark has failed or has been renamed.
    void PrintUnmeasuredGoals() const
    {
        for (const Goal& goal : GetGoals())
            if (!measured.contains(&goal))
                std::printf("%-44s NOT MEASURED\n", std::string(goal.benchmark).c_str());
    }

private:
    static std::string GetName(const Run& run)
    {
        constexpr std::string_view wrapper = "WholeProgram/";
        const benchmark::BenchmarkName& name = run.run_name;
        return name.function_name.substr(name.function_name.starts_with(wrapper) ? wrapper.size() : 0) +
               (name.args.empty() ? "" : "/" + name.args);
    }

    // Processor time, unless the benchmark asks for real time or times itself.
    static double GetSeconds(const Run& run)
    {
        return (run.run_name.time_type.empty() ? run.cpu_accumulated_time : run.real_accumulated_time) /
               static_cast<double>(run.iterations);
    }

    // Null also where the goal depends on a benchmark that has not run.
    const Goal* FindGoal(std::string_view name, std::string_view counter) const
    {
        for (const Goal& goal : GetGoals())
            if (goal.benchmark == name && goal.counter == counter)
                return goal.timesOf.empty() || times.contains(goal.timesOf) ? &goal : nullptr;
        return nullptr;
    }

    void PrintFigure(const std::string& name, const std::string& counter, double value)
    {
        const std::string title = counter.empty() ? name : name + ", " + counter;
        std::string line = Format("%-44s %12s", title.c_str(), FormatFigure(counter, value).c_str());
        if (const Goal* goal = FindGoal(name, counter)) {
            measured.insert(goal);
            const double limit = goal->limit * (goal->timesOf.empty() ? 1 : times.find(goal->timesOf)->second);
            line += Format(" %12s", FormatFigure(counter, limit).c_str());
            if (value <= limit) {
                ++metCount;
            } else {
                line += Format("   MISSED by %.0f %%", 100 * (value / limit - 1));
                misses.push_back(line);
            }
        }
        std::puts(line.c_str());
    }

    std::map<std::string, double, std::less<>> times;
    std::set<const Goal*> measured;
    std::vector<std::string> misses;
    int metCount = 0;
};

} // namespace

int main(int count, char** words)
{
    HeapReserve::Start();
    benchmark::Initialize(&count, words);
    if (benchmark::ReportUnrecognizedArguments(count, words))
        return 2;
    GoalReporter reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
    if (const std::string filter = benchmark::GetBenchmarkFilter(); filter.empty() || filter == ".")
        reporter.PrintUnmeasuredGoals();
    benchmark::Shutdown();
    return 0;
}
