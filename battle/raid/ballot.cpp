/*
 * Counts votes as one set of session ids per option, published as a whole so that a reader gets a
 * complete state. Start has to come first, since it makes the sets: without them a vote finds no
 * option to go to.
 */
#include "battle/raid/ballot.h"

#include <algorithm>
#include <numeric>

namespace game {

void Ballot::Start(int32_t options) {
    votes_.Set(Votes(static_cast<size_t>(std::max(options, 0))));
}

void Ballot::Vote(int32_t session_id, int32_t option) {
    votes_.Change([&](Votes& votes) {
        // Taking the player out of all sets first is what keeps him at one vote.
        for (std::set<int32_t>& players : votes) players.erase(session_id);
        const auto place = static_cast<size_t>(option);
        // A negative option turns into a huge size_t, so this one test refuses both ends.
        if (place < votes.size()) votes[place].insert(session_id);
    });
}

int32_t Ballot::GetTotalVoteCount() const {
    const auto votes = votes_.Get();
    return std::accumulate(votes->begin(), votes->end(), 0,
                           [](int32_t sum, const std::set<int32_t>& players) {
                               return sum + static_cast<int32_t>(players.size());
                           });
}

std::optional<int32_t> Ballot::GetVoteResult() const {
    const auto votes = votes_.Get();
    const auto best = std::ranges::max_element(*votes, {}, &std::set<int32_t>::size);
    if (best == votes->end() || best->empty()) return {};
    const auto leads = [&](const std::set<int32_t>& players) { return players.size() == best->size(); };
    // Sizes 2, 2, 1 give two leaders and no result; 1, 3, 0 give option 1.
    if (std::ranges::count_if(*votes, leads) > 1) return {};
    return static_cast<int32_t>(best - votes->begin());
}

void Ballot::AddTo(StateDigest& digest) const {
    const auto votes = votes_.Get();
    for (const std::set<int32_t>& players : *votes) digest.AddList(players);
}

}  // namespace game
