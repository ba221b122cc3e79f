// From the moment in which somebody says a line in the world until it's on another player's screen, in the
// bar of the hall, with all servers on this machine.
#include <chrono>
#include <optional>
#include <stdexcept>
#include <string>

#include "benchmarks/battle/battle_scene.h"
#include "tests/app/road/chat_guest.h"
#include "tests/app/road/client_test.h"

namespace game {
namespace {

using Clock = std::chrono::steady_clock;

class Reader final : public ClientTest {
  public:
    Reader() {
        Start();
        if (!Play().empty() || !Settle()) throw std::runtime_error("there's no way into the hall");
        MainSceneCanvasUI::Instance()->mainUI->chatMainSmallUI->SetChatPage(
            ChatChannelType::Chat_Channel_World);
        ben_.emplace(Servers(), account_);  // who knows by now what channels are called
        if (!Await([this] { return ben_->IsThere() && ChatSocketManager::Instance().IsConnected(); }))
            throw std::runtime_error("there is no chat");
    }

    double Hear(const std::string& line) {
        // The one before has been shown, and whoever has talked meanwhile.
        const auto quiet = Clock::now() + std::chrono::milliseconds(300);
        Await([quiet] { return Clock::now() > quiet; });
        const auto begin = Clock::now();
        ben_->Say(ben_->world, line);
        if (!Await([&] { return IsInChatBar(line); })) throw std::runtime_error("nobody is heard");
        return std::chrono::duration<double>(Clock::now() - begin).count();
    }

  private:
    void TestBody() override {}

    Guest account_{Servers(), "ben"};
    std::optional<ChatGuest> ben_;
};

void LineIsSeen(benchmark::State& state) {
    Reader reader;
    int line = 0;
    for (auto _ : state) state.SetIterationTime(reader.Hear("line " + std::to_string(++line)));
}

BENCHMARK(LineIsSeen)->Name("chat_line/ours")->UseManualTime()->Iterations(20);
BENCHMARK(MayTake<100'000>)->Name("chat_line/peer")->UseManualTime();

}  // namespace
}  // namespace game
