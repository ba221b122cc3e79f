#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "base/cell.h"
#include "base/concurrent_ref_dictionary.h"
#include "base/fixed_array.h"
#include "base/published.h"
#include "base/singleton.h"
#include "battle/loop/state_digest.h"
#include "battle/modes/hykes_in_game_vo.h"
#include "battle/players/refusal.h"

namespace game {

// What may happen to a whole duel. The server picks it, and all players are told before they begin.
enum class GameRandomEventType : int32_t {
    none = 0,
    god_bless = 1,            // they vote on a perk for everybody
    exclusive_equipment = 2,  // some waves bring an item that was made for one of their heroes
    ditai_buff = 3,           // some waves bless a pad of each player
    angle_and_demon = 4,      // it's a battle of that mode
    card_pool = 5,            // they vote on the cards that are left
    jing_dian_2 = 6,          // it has a level of its own
};

// Runs the event of a duel, if it has one.
class PvpRandomEventsManager : public tolvi::WorldSingleton<PvpRandomEventsManager> {
  public:
    static constexpr int32_t undecided = -1;
    static constexpr int32_t time_to_vote = 900;  // frames

    void Init(int32_t battle_level, const tolvi::FixedArray<int32_t>& players, GameRandomEventType type);
    void SetWave(int32_t wave);
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    // Commands. Whoever votes again changes his mind.
    Refusal ChooseGodBless(int32_t session_id, int32_t god_bless_id) {
        return Vote(GameRandomEventType::god_bless, session_id, god_bless_id);
    }
    Refusal ChooseCardPool(int32_t session_id, int32_t card_pool_id) {
        return Vote(GameRandomEventType::card_pool, session_id, card_pool_id);
    }

    // From any thread. Empty, undecided and 0 in a duel without such an event.
    std::vector<int32_t> GetCurrentGodBlessList() const { return Offer(GameRandomEventType::god_bless); }
    std::vector<int32_t> GetCurrentCardPoolList() const { return Offer(GameRandomEventType::card_pool); }
    int32_t GetCurrentGodBlessID() const { return Decision(GameRandomEventType::god_bless); }
    int32_t GetCurrentCardPoolID() const { return Decision(GameRandomEventType::card_pool); }
    // The frame in which the battle counts the votes.
    int32_t GetGodBlessEndTime() const { return EndOf(GameRandomEventType::god_bless); }
    int32_t GetCardPoolEndTime() const { return EndOf(GameRandomEventType::card_pool); }
    // By session id: what each player is for.
    std::shared_ptr<const std::map<int32_t, int32_t>> GetVotes() const { return votes_.Get(); }
    tolvi::FixedArray<int32_t> GetHykesIdList(int32_t session_id) const;
    int32_t HykesCount(int32_t session_id) const { return GetHykesIdList(session_id).Count(); }
    // What screens tell of the event: rows of `random_event_config`.
    std::vector<int32_t> GetCardPoolIds() const;
    std::vector<int32_t> GetDitaiEventIds() const;  // each once
    std::vector<int32_t> GetExclusiveEquipmentIds() const;

  private:
    bool Is(GameRandomEventType type) const { return type_ == type; }
    std::vector<int32_t> Offer(GameRandomEventType type) const;
    int32_t Decision(GameRandomEventType type) const { return Is(type) ? decision_.Get() : undecided; }
    int32_t EndOf(GameRandomEventType type) const { return Is(type) ? time_to_vote : 0; }
    Refusal Vote(GameRandomEventType type, int32_t session_id, int32_t option);
    void Decide();
    void PlanExclusiveEquipment();
    void PlanPadEvents();

    tolvi::Cell<GameRandomEventType> type_ = GameRandomEventType::none;
    tolvi::Cell<int32_t> battle_level_ = 0;
    tolvi::FixedArray<int32_t> sessions_;
    int32_t current_wave_ = 0;

    tolvi::Published<std::vector<int32_t>> offer_;
    tolvi::Published<std::map<int32_t, int32_t>> votes_;
    tolvi::Cell<int32_t> decision_ = undecided;
    tolvi::ConcurrentRefDictionary<int32_t, engine::Shared<HykesInGameVO>> blessings_;  // by session id

    std::map<int32_t, int32_t> hero_colours_;  // of the heroes whose equipment comes, by wave
    struct PadEvent {
        int32_t event_id;
        std::vector<int32_t> pads;  // by player
    };
    std::map<int32_t, PadEvent> pad_events_;  // by wave
    tolvi::Published<std::vector<int32_t>> pad_event_ids_;
};

}  // namespace game
