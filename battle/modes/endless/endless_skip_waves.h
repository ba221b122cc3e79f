#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "base/cell.h"
#include "base/published.h"
#include "base/singleton.h"
#include "battle/loop/state_digest.h"
#include "battle/players/refusal.h"

namespace game {

struct SkipWaveInfo;

// Behind some waves the players vote on how many of the next ones they skip. Each choice has its price: the
// enemy that comes for it.
class EndlessSkipWaveManager : public tolvi::WorldSingleton<EndlessSkipWaveManager> {
  public:
    static constexpr int32_t undecided = -1;
    static constexpr int32_t time_to_choose = 300;  // frames

    void Init(int32_t battle_level);
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    // The last wave whose enemies have all come.
    void UpdateWave(int32_t current_wave) { current_wave_ = current_wave; }
    // A command. Whoever chooses again changes his mind.
    Refusal ChooseSkipWave(int32_t session_id, int32_t skip_wave_id);

    // From any thread. The list is empty while there is nothing to choose.
    std::vector<int32_t> GetCurrentSkipWaveList() const { return *current_skip_wave_list_.Get(); }
    int32_t GetCurrentSkipWaveID() const { return skip_wave_; }           // the latest decision
    int32_t GetSkipWaveEndTime() const { return chose_skip_wave_time_; }  // frame; -1: there is no vote
    // What the latest vote is on; null without one.
    const SkipWaveInfo* GetSkipWaveInfo() const;
    // By session id: what each player is for, also when it's decided.
    std::shared_ptr<const std::map<int32_t, int32_t>> GetVotes() const { return choices_.Get(); }

  private:
    void OpenVote();
    void Decide();
    int32_t CountVotes() const;

    tolvi::Cell<int32_t> battle_level_ = 0;
    std::vector<int32_t> voters_;
    std::vector<int32_t> skip_waves_;  // behind which nobody was asked yet
    tolvi::Cell<int32_t> current_wave_ = 0;
    tolvi::Published<std::vector<int32_t>> current_skip_wave_list_;
    tolvi::Published<std::map<int32_t, int32_t>> choices_;
    tolvi::Cell<int32_t> skip_wave_ = undecided;
    tolvi::Cell<int32_t> chose_skip_wave_time_ = -1;
};

}  // namespace game
