// The scenario runner: plays one scenario and compares its output with the expected one.
//
//   scenario FOLDER     exit code 0 when all is as it must be. What the scene wrote lies in results/ beside this program.

#include "tests/stage/Director.h"
#include "tests/stage/Stage.h"

#include "platform/Clock.h"
#include "platform/HeapReserve.h"
#include "platform/Random.h"
#include "platform/files/Path.h"
#include "platform/files/Settings.h"

#include <cstdio>
#include <fstream>
#include <net/if.h>
#include <optional>
#include <sched.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace scenario {

// Enters a private network namespace with only the loopback device, so that scenarios that run at the same time do not
// share ports. Where users may not do that, a user namespace is tried first; failing that, the scenario shares the
// machine's network.
static void EnterOwnNetwork()
{
    if (unshare(CLONE_NEWNET) && unshare(CLONE_NEWUSER | CLONE_NEWNET))
        return;
    const int any = socket(AF_INET, SOCK_DGRAM, 0);
    ifreq loopback{.ifr_ifrn = {"lo"}, .ifr_ifru = {}};
    loopback.ifr_flags = IFF_UP;
    ioctl(any, SIOCSIFFLAGS, &loopback);
    close(any);
}

// A part of a scene in a program of its own, as the director starts it.
static void PlayPart(char** words)
{
    const Scene scene{words[0], words[1]};
    const double tick = std::stod(words[3]);
    Random::Seed(static_cast<std::uint32_t>(std::stoul(words[4])));
    const int turns = std::stoi(words[5]);
    const std::string address = words[6];
    if (!address.empty())
        SetSetting("Local Address", address);
    std::optional<TurnTime> time;
    if (turns >= 0)
        Clock::SetSource(&time.emplace(turns));
    const bool hasWindow = !std::string(words[7]).empty();
    Stage(scene, words[2], tick, hasWindow).Play();
    Clock::SetSource(nullptr);
}

static void Direct(const Scene& scene)
{
    Director director(scene);
    try {
        director.Play();
    } catch (const std::exception& error) {
        scene.Log(std::string("direction: ") + error.what());
        director.KeepStacks();
    }
}

// Shows what differs between the logs.
static bool IsLogAsExpected(const Scene& scene)
{
    const fs::path expected = scene.folder / "expected.txt";
    Process difference({{"diff", "-u", "--label", "must come out", "--label", "came out",
                         exists(expected) ? expected.string() : "/dev/null", scene.results / "log.txt"}});
    difference.Wait();
    return difference.GetExitCode() == 0;
}

// Of each program the end of what it wrote, where errors stand, and what it was doing if it had to be stopped.
static void ShowOutputs(const Scene& scene)
{
    for (const fs::path& file : fs::directory_iterator(scene.results)) {
        if ((file.extension() == ".output" || file.extension() == ".stacks") && file_size(file) > 0)
            Process({{"tail", "-v", "-n", "40", file}}).Wait();
    }
}

static int PlayScene(const fs::path& folder)
{
    const fs::path results = fs::path(ExecutablePath()).parent_path() / "results";
    const Scene scene{folder, results / ("scenario." + folder.filename().string())};
    fs::remove_all(scene.results);
    fs::create_directories(scene.results);
    std::ofstream(scene.results / "log.txt");
    EnterOwnNetwork();
    Direct(scene);
    if (!IsLogAsExpected(scene)) {
        ShowOutputs(scene);
        std::printf("The log, the pictures and the programs' folders are in %s\n", scene.results.c_str());
        return 1;
    }
    // Many scenes have large folders; what came out is worth a look also when it is right.
    for (const fs::directory_entry& entry : fs::directory_iterator(scene.results)) {
        if (entry.is_directory())
            fs::remove_all(entry);
    }
    return 0;
}

} // namespace scenario

int main(int count, char** words)
{
    HeapReserve::Start();
    if (count == 10 && std::string(words[1]) == "--part") {
        scenario::PlayPart(words + 2);
        return 0;
    }
    if (count == 2)
        return scenario::PlayScene(fs::canonical(words[1]));
    std::puts("scenario FOLDER");
    return 2;
}
