// A battle pass with 100 levels: how long it takes to open, and the longest frame while it's scrolled from
// end to end.
#include <algorithm>

#include "app/trials/hear.h"
#include "base/serialization/byte_buf.h"
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/bench_hall.h"
#include "net/messages/recharge.h"
#include "ui/battle_pass/battle_pass_ui.h"
#include "ui/battle_pass/passes.h"
#include "ui/canvases/hall_screens.h"

namespace game {
namespace {

// With the rewards of the sample, again and again.
void MakeItLong() {
    constexpr int32_t count = 100;
    BattlePassConfigVO pass = PassOfSeason();
    const tolvi::Rows<BattlePassInfo> sample = std::exchange(pass.battlepass, {});
    for (int32_t index = 0; index < count; ++index) {
        BattlePassInfo& level = pass.battlepass.Add();
        level = sample[static_cast<size_t>(index) % sample.Count()];
        level.index = index;
        level.exp_level_up = (index + 1) * 100;
    }
    tolvi::ByteBuf table(pass.bit_length());
    pass.write(table);
    BattlePassConfigManager::Instance().Read(table.GetRaw());
}

void Prepare() {
    ReadContent();
    AskForNoPictures();
    MakeItLong();
}
void OpenPass(Hall& hall) {
    Hear(S2C_MESSAGE_TYPE::BATTLEPASS_PUSH, {.is_senior = true, .exp = 5020, .self_selected_hero = 0});
    HallScreens::Open<BattlePassUI>([](BattlePassUI& screen) { screen.Open(); });
    hall.Frames(3);  // it's asked for, it has come, it's filled
}

void Open(benchmark::State& state) {
    Prepare();
    for (auto _ : state) {
        Hall hall;
        const auto begin = std::chrono::steady_clock::now();
        OpenPass(hall);
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
    }
}

void Scroll(benchmark::State& state) {
    constexpr int frames = 200;
    Prepare();
    Hall hall;
    OpenPass(hall);
    hall.Frames(60);
    auto* way =
        HallScreens::Held<BattlePassUI>()->rewardUI->way_root->GetBelow<BattlePassRewardBasicListAdapter>();
    if (!way || way->GetItemsCount() != 100) return state.SkipWithError("there are no levels");
    for (auto _ : state) {
        double longest = 0;
        for (int frame = 0; frame <= frames; ++frame) {
            way->SetNormalizedPosition(static_cast<double>(frame) / frames);
            longest = std::max(longest, hall.Frames(1));
        }
        state.SetIterationTime(longest);
    }
}

BENCHMARK(Open)->Name("battle_pass_open/ours")->UseManualTime()->Iterations(3);
BENCHMARK(MayTake<100'000>)->Name("battle_pass_open/peer")->UseManualTime();
BENCHMARK(Scroll)->Name("battle_pass_scroll/ours")->UseManualTime()->Iterations(5);
BENCHMARK(MayTake<16'000>)->Name("battle_pass_scroll/peer")->UseManualTime();

}  // namespace
}  // namespace game
