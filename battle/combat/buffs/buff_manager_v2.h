#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <variant>
#include <vector>

#include "base/singleton.h"
#include "battle/loop/state_digest.h"
#include "config/constants/trigger_buff_type.h"
#include "engine/core/callback.h"
#include "engine/core/pool.h"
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
    engine::Fixed range;    // radius; -1 everywhere, unless it is watched
    engine::FixedVec2 pos;
    bool skill_target_is_hero = false;  // else enemies
    int32_t override_id = -1;
    engine::Fixed min = -1;
    engine::Fixed max = -1;

    // The same for one of them.
    AddBuffVO BuffFor(int32_t source, int32_t target) const {
        return {source, target, ppline_id, buff_type, buff_value, duration, override_id, min, max};
    }
    bool IsInRange(engine::FixedVec2 place) const { return SquaredDistance(pos, place) <= range * range; }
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

class BuffDB;
class BuffTimerManagerV2;
class BuffTotals;
class BuffV2Edge;
class BuffWatchManagerV2;
class BurnWatchManagerV2;

// Everything that changes a unit or a player for a while. Changes wait for the buff step of the tick, after
// the attacks: until then everybody reads the old totals. What a change brings about in turn belongs to the
// same step.
class BuffManagerV2 : public tolvi::WorldSingleton<BuffManagerV2> {
  public:
    // Which source changed the value of which target, and whether the buff has gone.
    using BuffEvent =
        engine::Callback<void(int32_t source, int32_t target, engine::Fixed value, bool removed)>;

    BuffManagerV2();
    ~BuffManagerV2();

    // Buffs of these types are refused in this battle.
    void Init(const std::vector<int32_t>& filter_buff);
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;
    bool init_finish() const { return init_finish_; }

    // Whenever a buff that a pipeline has added comes or goes by itself, "GAME_EVENT_BUFF_CHANGE" with the
    // pipeline's id tells it: whether it came, its BuffEdgeID and its own id (int64_t).
    void AddBuff(const AddBuffVO& buff);
    void AddRangeBuff(const AddRangeBuffVO& buff);
    void AddBurnBuff(const AddBurnBuffVO& buff);
    // All from this source and on this target.
    void RemoveBuff(int32_t point_id);
    // In both directions.
    void RemoveBuff(int32_t source_smid, int32_t target_smid);
    void RemoveBuffByEdgeID(const BuffEdgeID& edge_id, int64_t buff_id);
    // Buffs that the pipeline has asked for, and that are still to come, go as soon as they do.
    void RemoveWaiting(int32_t ppline_id);

    // The total of one type. False, and 0, without such a buff. From any thread, as the next two.
    bool GetBuffValue(int32_t point_id, TriggerBuffType type, engine::Fixed& value) const;
    // All totals of a target, or of what two points have given each other.
    using AllBuffs = std::map<TriggerBuffType, engine::Fixed>;
    bool GetAllBuff(int32_t point_id, AllBuffs& out_dict) const;
    bool GetAllBuff(int32_t source_id, int32_t target_id, AllBuffs& out_dict) const;

    // Called in the battle when the first buff of this type comes from a source to a target, and when the
    // last one has gone. The latest handler is the first. From any thread.
    void RegisterBuffEvent(TriggerBuffType type, const BuffEvent& handler);
    void UnRegisterBuffEvent(TriggerBuffType type, const BuffEvent& handler);

  private:
    struct RemovePointVO {
        int32_t point_id;
    };
    struct SourceTargetBuffVO {
        int32_t source_smid;
        int32_t target_smid;
    };
    struct RemoveBuffByEdgeIDVO {
        BuffEdgeID edge_id;
        int64_t buff_id;
    };
    using Commond = std::variant<AddBuffVO, AddRangeBuffVO, AddBurnBuffVO, RemovePointVO, SourceTargetBuffVO,
                                 RemoveBuffByEdgeIDVO>;

    void Queue(const Commond& commond);
    bool IsBanned(TriggerBuffType type) const {
        return filter_buff_set_.contains(static_cast<int32_t>(type));
    }

    void Do(const AddBuffVO& buff);
    void Do(const AddRangeBuffVO& buff);
    void Do(const AddBurnBuffVO& buff);
    void Do(const RemovePointVO& commond);
    void Do(const SourceTargetBuffVO& commond);
    void Do(const RemoveBuffByEdgeIDVO& commond);

    void RemovedEege(const std::shared_ptr<BuffV2Edge>& edge);
    void TellHandlers(const BuffV2Edge& edge, bool removed) const;

    bool init_finish_ = false;
    std::set<int32_t> filter_buff_set_;
    std::vector<Commond> commonds_;
    engine::PoolSet<int32_t> ended_pipelines_;  // until no command waits
    const std::unique_ptr<BuffDB> buff_db_;
    const std::unique_ptr<BuffTotals> totals_;
    const std::unique_ptr<BuffTimerManagerV2> buff_timer_manager_;
    const std::unique_ptr<BuffWatchManagerV2> buff_watch_manager_;
    const std::unique_ptr<BurnWatchManagerV2> burn_watch_manager_;

    mutable std::mutex registering_;
    std::map<TriggerBuffType, engine::PoolVector<BuffEvent>> buff_action_;  // in the order of calling
};

}  // namespace game
