/*
 * Measures small platform services that a game calls constantly: resolving file names, reading the
 * clock, polling window messages and reading keys. Each runs its call in a tight loop and
 * afterwards checks that the call still does its work, so a service that does nothing cannot pass
 * as a fast one.
 */
#include "platform/Clock.h"
#include "platform/WindowMessage.h"
#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "platform/files/Path.h"
#include "platform/input/Keyboard.h"

#include "bench/Require.h"

#include <filesystem>

namespace {

// A name in a folder of 500 files: as it stands on disk, in another case, and one that is not there.
void ResolveName(benchmark::State& state, const char* name, bool isThere)
{
    const std::string folder = std::filesystem::temp_directory_path() / "speed-folder";
    CreateFolders(folder);
    // The files are numbered 0 to 499, so Texture500.tga is the name that is missing.
    for (int i = 0; i < 500; ++i)
        ReplaceFile(folder + "/Texture" + std::to_string(i) + ".tga", "");
    const std::string path = folder + "/" + name;
    for (auto _ : state)
        benchmark::DoNotOptimize(ResolvePath(path));
    Require(state, std::filesystem::exists(ResolvePath(path)) == isThere, "the wrong file was found");
    DeleteFolderTree(folder);
}
BENCHMARK_CAPTURE(ResolveName, exact, "Texture250.tga", true);
BENCHMARK_CAPTURE(ResolveName, other_case, "TEXTURE250.TGA", true);
BENCHMARK_CAPTURE(ResolveName, missing, "Texture500.tga", false);

void ReadClock(benchmark::State& state)
{
    const double before = Clock::Seconds();
    for (auto _ : state)
        benchmark::DoNotOptimize(Clock::Seconds());
    Require(state, Clock::Seconds() > before, "the clock stands still");
}
BENCHMARK(ReadClock);

void PassWithoutMessages(benchmark::State& state)
{
    WindowMessage message;
    // Once waiting messages are drained, each iteration is a single call that finds the queue
    // empty.
    for (auto _ : state)
        while (NextMessage(message)) {
        }
    // An empty queue proves nothing about reading, so one message is sent through it.
    PushMessage({.kind = WindowMessage::QUIT});
    Require(state, NextMessage(message) && message.kind == WindowMessage::QUIT, "the queue is not read");
}
BENCHMARK(PassWithoutMessages);

void ReadKeys(benchmark::State& state)
{
    Keyboard::Get().DropRecords(); // of earlier benchmarks
    std::vector<KeyRecord> records;
    for (auto _ : state) {
        Keyboard::Get().Push({KY_W, true});
        Keyboard::Get().Push({KY_W, false});
        Keyboard::Get().Read(records);
    }
    // The vector is reused in every iteration, so exactly two records also means that they do not
    // pile up.
    Require(state, records.size() == 2, "keys were lost");
}
BENCHMARK(ReadKeys);

} // namespace
