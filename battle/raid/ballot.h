#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <vector>

#include "base/published.h"
#include "battle/loop/state_digest.h"

namespace game {

// What the players of a room choose among a few options. Everybody has one vote, and can change his mind.
class Ballot {
  public:
    void Start(int32_t options);
    // For an option that there is not, the vote is taken back.
    void Vote(int32_t session_id, int32_t option);

    int32_t GetTotalVoteCount() const;
    // Nothing without a vote, or while several options lead.
    std::optional<int32_t> GetVoteResult() const;

    using Votes = std::vector<std::set<int32_t>>;  // session ids by option
    Votes All() const { return *votes_.Get(); }    // from any thread
    void AddTo(StateDigest& digest) const;

  private:
    tolvi::Published<Votes> votes_;
};

}  // namespace game
