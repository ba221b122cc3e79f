#include "net/voice_line.h"

#include <algorithm>
#include <condition_variable>
#include <gtest/gtest.h>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/core/error.h"
#include "tools/far_end/voice_relay.h"

namespace tolvi {
namespace {

constexpr int32_t anna_id = 1, ben_id = 2, room = 7;

// What a player hears, on whatever thread.
class Ears {
  public:
    VoiceLink::Events Events() {
        return {.members = [this](const auto& now) { Note([&] { members_ = now; }); },
                .heard =
                    [this](int32_t player, engine::ByteView said) {
                        Note([&] { heard_.emplace_back(player, engine::Bytes(said.begin(), said.end())); });
                    }};
    }
    // Only a fault takes this to its end.
    bool SeesMembers(size_t count) {
        return WaitFor(std::chrono::minutes(1), [&] { return members_.size() == count; });
    }
    // What is said once may be lost on a busy machine.
    bool Hear(VoiceLine& line, int32_t player, const engine::Bytes& said) {
        constexpr int most_tries = 600;
        for (int i = 0; i < most_tries; ++i) {
            line.Say(said);
            if (WaitFor(std::chrono::milliseconds(100),
                        [&] { return std::ranges::count(heard_, std::pair(player, said)) > 0; }))
                return true;
        }
        return false;
    }

  private:
    void Note(const auto& change) {
        const std::lock_guard lock(mutex_);
        change();
        changed_.notify_all();
    }
    bool WaitFor(std::chrono::milliseconds time, const auto& is_so) {
        std::unique_lock lock(mutex_);
        return changed_.wait_for(lock, time, is_so);
    }

    std::mutex mutex_;
    std::condition_variable changed_;
    std::vector<int32_t> members_;
    std::vector<std::pair<int32_t, engine::Bytes>> heard_;
};

struct VoiceLineThreads : testing::Test {
    std::unique_ptr<VoiceLine> Enter(int32_t player, Ears& ears) {
        relay.Allow(player, room);
        const auto pass = relay.Admit(player, room);
        return std::make_unique<VoiceLine>("127.0.0.1:" + std::to_string(relay.Port()), pass->ticket,
                                           pass->key, ears.Events());
    }

    far_end::VoiceRelay relay;
    Ears anna, ben;
};

TEST_F(VoiceLineThreads, PlayersHearEachOtherUntilOneLeaves) {
    auto to_anna = Enter(anna_id, anna), to_ben = Enter(ben_id, ben);
    ASSERT_TRUE(anna.SeesMembers(2));
    ASSERT_TRUE(ben.SeesMembers(2));
    EXPECT_TRUE(anna.Hear(*to_ben, ben_id, {3}));
    {
        std::vector<std::jthread> mouths;
        for (uint8_t i = 0; i < 10; ++i)
            mouths.emplace_back([&, i] { EXPECT_TRUE(ben.Hear(*to_anna, anna_id, {1, i})); });
    }
    to_ben.reset();
    EXPECT_TRUE(anna.SeesMembers(1));
    relay.Allow(anna_id, 0);
    while (!to_anna->IsLost()) std::this_thread::yield();
}

TEST_F(VoiceLineThreads, WithoutARelayTheLineIsLost) {
    const engine::Bytes key(16);
    for (const char* address : {"", "127.0.0.1", "127.0.0.1:voices", "localhost:80", ":"}) {
        VoiceLine line(address, 1, key, anna.Events());
        line.Say(key);
        EXPECT_TRUE(line.IsLost()) << address;
    }
    EXPECT_THROW(VoiceLine("127.0.0.1:80", 1, engine::Bytes(15), anna.Events()), engine::Error);
}

}  // namespace
}  // namespace tolvi
