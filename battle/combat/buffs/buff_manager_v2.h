#pragma once

#include <compare>
#include <cstdint>
#include <vector>

#include "base/singleton.h"
#include "battle/loop/state_digest.h"
#include "config/constants/trigger_buff_type.h"
#include "engine/core/callback.h"
#include "engine/math/fixed_vector.h"

namespace game {

struct AddBuffVO {
    int32_t source = 0;
    int32_t target = 0;
    int32_t ppline_id = 0;  // the pipeline that adds it; 0 none
    TriggerBuffType type = TriggerBuffType::add_attack;
    engine::Fixed BuffValue;
    int32_t duration = -1;     // frames; 0 and less for ever
    int32_t override_id = -1;  // -1 adds up; of those with another one the largest counts
    engine::Fixed min = -1;    // of all together; -1 no bound
    engine::Fixed max = -1;
};

// On all who are in a circle now or, when it is watched, for as long as they stay.
struct AddRangeBuffVO {
    int32_t player_session_id = 0;
    int32_t source_id = 0;
    int32_t ppline_id = 0;
    bool is_watch = false;
    TriggerBuffType buff_type = TriggerBuffType::add_attack;
    engine::Fixed buff_value;
    int32_t duration = -1;  // frames
    engine::Fixed range;    // radius
    engine::FixedVec2 pos;
    bool skill_target_is_hero = false;  // else enemies
    int32_t override_id = -1;
    engine::Fixed min = -1;
    engine::Fixed max = -1;
};

// Damage that comes again and again.
struct AddBurnBuffVO {
    int32_t player_session_id = 0;
    int32_t ppline_id = 0;
    engine::Fixed damage;
    int32_t duration = -1;  // frames
    int32_t target_smid = 0;
    int32_t source_id = 0;
};

// Names all buffs of one type between two points that count together.
struct BuffEdgeID {
    uint64_t high = 0;
    uint64_t low = 0;

    auto operator<=>(const BuffEdgeID&) const = default;
};

// Everything that changes a unit or a player for a while. Changes wait for the buff step of the tick, after
// the attacks: until then everybody reads the old totals.
class BuffManagerV2 : public tolvi::WorldSingleton<BuffManagerV2> {
  public:
    // Which source changed the value of which target, and whether the buff has gone.
    using BuffEvent =
        engine::Callback<void(int32_t source, int32_t target, engine::Fixed value, bool removed)>;

    // Buffs of these types are refused in this battle.
    void Init(const std::vector<int32_t>& filter_buff);
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;
    bool init_finish() const;

    // Whenever a buff that a pipeline has added comes or goes, "GAME_EVENT_BUFF_CHANGE" with the pipeline's
    // id tells it: whether it came, its BuffEdgeID and its own id (int64_t).
    void AddBuff(const AddBuffVO& buff);
    void AddRangeBuff(const AddRangeBuffVO& buff);
    void AddBurnBuff(const AddBurnBuffVO& buff);
    // All from this source and on this target.
    void RemoveBuff(int32_t point_id);
    void RemoveBuff(int32_t source_smid, int32_t target_smid);
    void RemoveBuffByEdgeID(const BuffEdgeID& edge_id, int64_t buff_id);

    // The total of one type. False, and 0, without such a buff. From any thread.
    bool GetBuffValue(int32_t point_id, TriggerBuffType type, engine::Fixed& value) const;

    void RegisterBuffEvent(TriggerBuffType type, const BuffEvent& handler);
    void UnRegisterBuffEvent(TriggerBuffType type, const BuffEvent& handler);
};

}  // namespace game
