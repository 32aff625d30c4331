/*
 * Measures the cost of network play in one process: a host serving seven clients over loopback
 * sockets, a pair of message links joined directly, and the cipher over a single datagram. The
 * first two run on simulated time that moves one TICK per pass, so results do not hang on real
 * waiting. The host benchmark times itself by hand, which leaves the clients' share out of the
 * figure.
 */
#include "bench/Events.h"

#include "framework/events/RKEventManager.h"
#include "network/RKWinsockNetwork.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/files/Settings.h"

#include "bench/Require.h"

#include <chrono>

namespace {

constexpr double TICK = 1.0 / 32; // seconds

// The size must not exceed the 1,000 bytes of the shared zero buffer.
std::unique_ptr<RKMessage> NewGuaranteed(std::size_t size)
{
    static constexpr std::uint8_t data[1000] = {};
    auto message = std::make_unique<RKMessage>();
    message->SetData(data, size);
    message->isGuaranteed = true;
    return message;
}

// The host's part of a tick with eight players, sockets included, while three guaranteed messages go each way.
void HostUpdate(benchmark::State& state)
{
    StartEvents();
    SteppedTime time;
    Clock::SetSource(&time);
    const std::string before = GetSetting("Local Address").value_or("");
    std::vector<std::unique_ptr<RKWinsockNetwork>> networks;
    for (int i = 0; i < 8; ++i) {
        SetSetting("Local Address", Format("127.8.0.%d", i + 1));
        networks.push_back(std::make_unique<RKWinsockNetwork>());
        networks.back()->Connect(i ? "127.8.0.1" : nullptr);
    }
    SetSetting("Local Address", before);
    for (int tick = 0; tick < 20; ++tick) {
        time.Step(TICK);
        for (const auto& network : networks) {
            network->Update();
            if (!network->GetName())
                network->CreateLocalPlayer("somebody");
        }
    }
    for (auto _ : state) {
        time.Step(TICK);
        for (std::size_t i = 1; i < networks.size(); ++i) {
            // The clients update before the timed part, so the host's update meets 21 fresh
            // messages and has 21 of its own to send.
            for (int k = 0; k < 3; ++k) {
                networks[0]->SendRKMessage(networks[i]->GetLocalID(), NewGuaranteed(24));
                networks[i]->SendRKMessage(RKNetwork::RKNETWORK_HOST_ID, NewGuaranteed(24));
            }
            networks[i]->Update();
        }
        g_kEventManager.ClearEventQueue();
        const auto begin = std::chrono::steady_clock::now();
        networks[0]->Update();
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
        g_kEventManager.ClearEventQueue();
    }
    Require(state, networks[0]->GetNumPlayers() == 8, "not all are there");
    // The clients go before the host, and all of them before the clock lets go of the local time
    // source.
    while (!networks.empty())
        networks.pop_back();
    Clock::SetSource(nullptr);
}
BENCHMARK(HostUpdate)->Unit(benchmark::kMicrosecond)->UseManualTime();

// Both ends, acknowledgements included.
void GuaranteedMessage(benchmark::State& state)
{
    constexpr int A_TICK = 5;
    PeerLink ends[2];
    std::uint32_t arrivals = 0;
    std::uint8_t datagram[511];
    double now = 0;
    std::int64_t received = 0;
    // A pass counts as five iterations, so the figure is for one message, not for one tick.
    while (state.KeepRunningBatch(A_TICK)) {
        now += TICK;
        for (int k = 0; k < A_TICK; ++k)
            ends[0].Queue(NewGuaranteed(64), 512);
        // The sender builds first, so the receiver's answer can return within the same pass.
        for (int i = 0; i < 2; ++i)
            if (const std::size_t size = ends[i].Build(datagram, now))
                ends[1 - i].Receive({datagram, size}, now, arrivals);
        while (ends[1].TakeNextMessage())
            ++received;
    }
    Require(state, received >= state.iterations() - A_TICK, "messages were lost");
}
BENCHMARK(GuaranteedMessage);

void CipherDatagram(benchmark::State& state)
{
    const RKEncrypt encryptor("PemvKorax!");
    std::vector<std::uint8_t> datagram(511, 7);
    for (auto _ : state) {
        if (state.range(0))
            encryptor.Encrypt(datagram);
        else
            encryptor.Decrypt(datagram);
        benchmark::DoNotOptimize(datagram.data());
    }
    Require(state, std::ranges::count(datagram, 7) < std::ssize(datagram), "the datagram is unchanged");
}
BENCHMARK(CipherDatagram)->ArgName("out")->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);

} // namespace
