// A frame of a leaderboard that is scrolled: one with 100,000 places beside one with 100.
#include <vector>

#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/bench_hall.h"
#include "net/messages/pvp_records.h"
#include "ui/canvases/hall_screens.h"
#include "ui/ranks/rank_ui.h"

namespace game {
namespace {

// Fills the board of the ranks with as many places as the template says, scrolls it to another
// place before each frame and reports the mean of 100 frames. The same code runs for the long and
// the short list, so the two differ only in their length. The hall draws and times the frames, and
// those that fill the board come before the counted loop.
template <int count>
void Scroll(benchmark::State& state) {
    constexpr int frames = 100;
    ReadContent();
    Hall hall;
    HallScreens::Open<RankUI>([](RankUI& ranks) { ranks.Open(RankUI::nothing, PlayerCard::nobody); });
    hall.Frames(10);
    RankBoard& board = *HallScreens::Held<RankUI>()->rankGveUI->board;
    std::vector<S2C_PVPRankPlayerInfo> places(count);
    for (int i = 0; i < count; ++i) {
        const auto place = static_cast<size_t>(i);
        places[place].session_id = i + 1;
        places[place].name = "player " + std::to_string(i);
    }
    board.Show(std::move(places),
               [](const S2C_PVPRankPlayerInfo& place, int32_t rank) -> RankLine {
                   return {
                       .rank = rank, .player = CardOf(place), .facts = "58", .score = std::to_string(rank)};
               },
               {});
    hall.Frames(10);
    for (auto _ : state) {
        double seconds = 0;
        for (int frame = 0; frame < frames; ++frame) {
            // Moves on by three places a frame and stays below count - 10, so count has to be more
            // than 10. With 100 places frame 27 goes to 88 and frame 28 to 91 % 90 = 1; with
            // 100,000 it goes from 7 to 304 without turning back.
            board.rankListAdapter->ScrollTo((frame * 3 + 7) % (count - 10));
            seconds += hall.Frames(1);
        }
        state.SetIterationTime(seconds / frames);
    }
    // Looks at the end whether the board really held all places, since an empty one would scroll
    // quickly too.
    if (board.rankListAdapter->GetItemsCount() != count) state.SkipWithError("the board is empty");
}

BENCHMARK(Scroll<100'000>)->Name("rank_board/ours")->UseManualTime()->Iterations(5);
BENCHMARK(Scroll<100>)->Name("rank_board/peer")->UseManualTime()->Iterations(5);

}  // namespace
}  // namespace game
