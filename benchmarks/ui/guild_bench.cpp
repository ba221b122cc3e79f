// The longest frame of a long list that is scrolled from end to end, and then filled anew: of 2,000 guilds,
// and of a guild's 500 members.
#include <algorithm>
#include <string>
#include <vector>

#include "app/stores/people/guild.h"
#include "app/stores/store.h"
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/bench_hall.h"
#include "ui/canvases/hall_screens.h"
#include "ui/guild/guild_ui.h"

namespace game {
namespace {

template <class List, class Fill>
void LongestFrame(benchmark::State& state, Hall& hall, List& list, int count, const Fill& fill) {
    fill();
    hall.Frames(10);
    for (auto _ : state) {
        double longest = 0;
        for (int step = 0; step <= 100; ++step) {
            if (step == 100) fill();
            list.SetNormalizedPosition(step / 100.0);
            longest = std::max(longest, hall.Frames(1));
        }
        state.SetIterationTime(longest);
    }
    if (list.GetItemsCount() != count) state.SkipWithError("the list is empty");
}

void ManyGuilds(benchmark::State& state) {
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
    LongestFrame(state, hall, list, count, [&] { list.SetData(guilds, true); });
}

void ManyMembers(benchmark::State& state) {
    constexpr int count = 500;
    ReadContent();
    Hall hall;
    std::vector<S2C_GuildMember> members(count);
    for (int32_t i = 0; i < count; ++i)
        members[static_cast<size_t>(i)] = {.session_id = 90001 + i,
                                           .title = i == 0  ? 1
                                                    : i < 9 ? 2
                                                            : 3,
                                           .image = {.image_type = 1, .imageurl = "avatar/fox"},
                                           .name = "member " + std::to_string(i * 7 % count),
                                           .online = i % 3,
                                           .level = i % 60 + 1,
                                           .contribution = i * 11 % count};
    Store<Guild>().SetGuild(
        {.joined = true, .guild_info = {.guild_id = 1, .guild_name = "guild", .level = 1}});
    Store<Guild>().guild_info.SetMemberDetail(members);
    HallScreens::Open<GuildUI_V3>([](GuildUI_V3& window) { window.Open(true, GUILD_PAGE::MEMBER); });
    hall.Frames(10);
    GuildMember_V2& page = *HallScreens::Held<GuildUI_V3>()->guild_main_UI3->guild_member_UI;
    // Sorted anew, too.
    LongestFrame(state, hall, *page.guildMemberListBasicGridAdapter, count, [&] { page.heads->sorted(); });
}

BENCHMARK(ManyGuilds)->Name("guild_list/ours")->UseManualTime()->Iterations(5)->Repetitions(1);
BENCHMARK(MayTake<16'000>)->Name("guild_list/peer")->UseManualTime();
BENCHMARK(ManyMembers)->Name("guild_members/ours")->UseManualTime()->Iterations(5)->Repetitions(1);
BENCHMARK(MayTake<16'000>)->Name("guild_members/peer")->UseManualTime();

}  // namespace
}  // namespace game
