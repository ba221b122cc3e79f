// How long a message takes through a network that loses a fifth of all datagrams: 2,000 small messages each
// way, 30 a second as in a battle, on a simulated clock. Beside it, in the same network: a protocol that
// sends everything again until it is acknowledged, and the ideal, which notices each loss after one round
// trip.
#include <algorithm>

#include "benchmarks/pairs.h"
#include "net/kcp.h"
#include "tools/far_end/lossy_link.h"

namespace {

using Bytes = std::vector<uint8_t>;

constexpr int messages = 2000;
constexpr int spacing = 33;  // ms
constexpr size_t message_size = 40;
constexpr far_end::LossyLink::Faults network = {.lost = 0.2, .delay = 15, .jitter = 10};

class Ours {
  public:
    explicit Ours(far_end::LossyLink& out)
        : kcp_({.conv = 1,
                .interval = 10,
                .nodelay = true,
                .fastresend = 2,
                .nocwnd = true,
                .sndWnd = 300,
                .rcvWnd = 300},
               [this, &out](engine::ByteView datagram) { out.Send(datagram, now_); }) {}

    void Send(const Bytes& message) {
        kcp_.send(message);
        wake_ = now_;
    }
    void Pass(int64_t now, far_end::LossyLink& in, std::vector<int64_t>& arrivals) {
        now_ = now;
        while (const auto datagram = in.Receive(now)) {
            kcp_.input(*datagram, now);
            wake_ = now;
        }
        while (kcp_.mergeRecv()) arrivals.push_back(now);
        if (now >= wake_) wake_ = now + kcp_.update(now);
    }

  private:
    int64_t now_ = 0;
    int64_t wake_ = 0;
    tolvi::Kcp kcp_;
};

// Sends what waits, stops until all of that is acknowledged, and sends it all again after 50 ms without an
// answer. Batch number and size of each message go first; an answer is the number alone.
class StopAndSendAllAgain {
  public:
    explicit StopAndSendAllAgain(far_end::LossyLink& out) : out_(out) {}

    void Send(const Bytes&) { ++waiting_; }
    void Pass(int64_t now, far_end::LossyLink& in, std::vector<int64_t>& arrivals) {
        while (const auto datagram = in.Receive(now)) {
            const int number = (*datagram)[0] | (*datagram)[1] << 8;
            if (datagram->size() == 2) {
                if (number == batch_) under_way_ = 0;
                continue;
            }
            if (number == expected_) {
                arrivals.insert(arrivals.end(), datagram->size() / message_size, now);
                ++expected_;
            }
            out_.Send(std::span(*datagram).first(2), now);
        }
        if (under_way_ == 0 && waiting_ > 0) {
            under_way_ = std::exchange(waiting_, 0);
            ++batch_;
            sent_ = now - 50;
        }
        if (under_way_ > 0 && now - sent_ >= 50) {
            Bytes datagram(2 + under_way_ * message_size);
            datagram[0] = static_cast<uint8_t>(batch_);
            datagram[1] = static_cast<uint8_t>(batch_ >> 8);
            out_.Send(datagram, now);
            sent_ = now;
        }
    }

  private:
    far_end::LossyLink& out_;
    size_t waiting_ = 0;
    size_t under_way_ = 0;
    int batch_ = 0;
    int expected_ = 1;
    int64_t sent_ = 0;
};

struct Result {
    std::vector<int64_t> times;  // sorted, ms
    double megabytes = 0;

    double Part(double part) const {
        return static_cast<double>(times[static_cast<size_t>(part * static_cast<double>(times.size() - 1))]);
    }
};

template <class End>
Result Measure(uint32_t seed) {
    far_end::LossyLink there(seed, network), back(seed + 1, network);
    End a(there), b(back);
    std::vector<int64_t> at_a, at_b;
    for (int64_t now = 0; at_a.size() < messages || at_b.size() < messages; ++now) {
        a.Pass(now, back, at_a);
        b.Pass(now, there, at_b);
        if (now % spacing == 0 && now / spacing < messages) {
            a.Send(Bytes(message_size));
            b.Send(Bytes(message_size));
        }
    }
    Result result;
    for (const auto& arrivals : {at_a, at_b}) {
        for (int64_t i = 0; i < messages; ++i)
            result.times.push_back(arrivals[static_cast<size_t>(i)] - i * spacing);
    }
    std::sort(result.times.begin(), result.times.end());
    result.megabytes = static_cast<double>(there.Bytes() + back.Bytes()) / 1e6;
    return result;
}

// Every loss costs one round trip, and messages still arrive in order.
Result Ideal(uint32_t seed) {
    std::mt19937 random(seed);
    Result result;
    for (int way = 0; way < 2; ++way) {
        int64_t latest = 0;
        for (int64_t i = 0; i < messages; ++i) {
            int64_t arrival = i * spacing + 20;
            while (random() % 5 == 0) arrival += 40;
            latest = std::max(latest, arrival);
            result.times.push_back(latest - i * spacing);
        }
    }
    std::sort(result.times.begin(), result.times.end());
    return result;
}

// Reports the simulated time, not the time it takes to simulate.
void Report(const char* name, Result (*measure)(uint32_t seed), double part) {
    benchmark::RegisterBenchmark(name,
                                 [=](benchmark::State& state) {
                                     for (auto _ : state) {
                                         const Result result = measure(7);
                                         state.SetIterationTime(result.Part(part) / 1e3);
                                         state.counters["sent_MB"] = result.megabytes;
                                     }
                                 })
        ->UseManualTime()
        ->Iterations(1)
        ->Repetitions(1)
        ->Unit(benchmark::kMillisecond);
}

const bool registered = [] {
    Report("kcp_median_delivery/ours", Measure<Ours>, 0.5);
    Report("kcp_median_delivery/peer", Measure<StopAndSendAllAgain>, 0.5);
    Report("kcp_median_delivery_ideal/ours", Measure<Ours>, 0.5);
    Report("kcp_median_delivery_ideal/peer", Ideal, 0.5);
    Report("kcp_99th_delivery/ours", Measure<Ours>, 0.99);
    Report("kcp_99th_delivery/peer", Measure<StopAndSendAllAgain>, 0.99);
    Report("kcp_99th_delivery_ideal/ours", Measure<Ours>, 0.99);
    Report("kcp_99th_delivery_ideal/peer", Ideal, 0.99);
    return true;
}();

}  // namespace
