// The longest frame of a list of 2,000 guilds that is scrolled from end to end, and then filled anew.
#include <algorithm>
#include <string>
#include <vector>

#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/bench_hall.h"
#include "ui/canvases/hall_screens.h"
#include "ui/guild/guild_ui.h"

namespace game {
namespace {

void LongestFrame(benchmark::State& state) {
    constexpr int count = 2000;
    ReadContent();
    Hall hall;
    HallScreens::Open<GuildUI_V3>([](GuildUI_V3& window) { window.Open(false, GUILD_PAGE::NONE); });
    hall.Frames(10);
    std::vector<S2C_GuildSimpleInfo> guilds(count);
    for (int32_t i = 0; i < count; ++i) {
        S2C_GuildSimpleInfo& guild = guilds[static_cast<size_t>(i)];
        guild = {.guild_id = i + 1,
                 .guild_name = "guild " + std::to_string(i),
                 .icon = i % 2 == 0 ? "guild/lion" : "guild/mountains",
                 .level = i % 10 + 1,
                 .is_applyed = i % 3 == 0,
                 .fight_power = int64_t{1000} * i};
    }
    GuildBasicListAdapter& list = *HallScreens::Held<GuildUI_V3>()->join_guild_UI3->guildListBasicAdapter;
    list.SetData(guilds, true);
    hall.Frames(10);
    for (auto _ : state) {
        double longest = 0;
        for (int step = 0; step <= 100; ++step) {
            if (step == 100) list.SetData(guilds, true);
            list.SetNormalizedPosition(step / 100.0);
            longest = std::max(longest, hall.Frames(1));
        }
        state.SetIterationTime(longest);
    }
    if (list.GetItemsCount() != count) state.SkipWithError("the list is empty");
}

BENCHMARK(LongestFrame)->Name("guild_list/ours")->UseManualTime()->Iterations(5)->Repetitions(1);
BENCHMARK(MayTake<16'000>)->Name("guild_list/peer")->UseManualTime();

}  // namespace
}  // namespace game
