#pragma once

#include <cstdint>

#include "base/concurrent_ref_dictionary.h"
#include "base/singleton.h"
#include "battle/units/unit_records.h"

namespace game {

// The units of a battle but for the heroes, by id. The battle changes the records where they stand, and
// screens read them meanwhile. What a lookup finds stays valid to the end of the tick, also when units come
// and go; a unit that has left is not found any more.
//
//     if (HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(smid)) health->hp -= damage;
class ECSDataManager : public tolvi::WorldSingleton<ECSDataManager> {
  public:
    template <class Record>
    using Table = tolvi::ConcurrentRefDictionary<int32_t, Record>;

    static constexpr int32_t SOLIDER_GRAPH_STATE_MOVE = 0;
    static constexpr int32_t SOLIDER_GRAPH_STATE_JUMP = 1;
    static constexpr int32_t SOLIDER_GRAPH_STATE_DROP = 2;
    static constexpr int32_t SOLIDER_GRAPH_STATE_ATTACK_SUMMON = 3;
    static constexpr int32_t SOLIDER_GRAPH_STATE_MONDLE = 4;
    static constexpr int32_t SOLIDER_GRAPH_STATE_START_TO_END = 5;

    Table<UnitTransform> unitTransformDataDict;
    Table<UnitLook> unitLookDict;
    Table<HpComponentData> soliderHpDataDict;
    Table<EnemyConfigComponent> soliderConfigDataDict;
    Table<tolvi::Cell<int32_t>> soldier_look_summon;  // whom an enemy fights; -1 nobody
    Table<SummonSoliderData> summonSoliderDataDict;
    Table<SummonSoliderConfigComponent> summonSoliderConfigDataDict;

    bool IsInit() const { return is_init_; }
    void Init();
    void Clear();
    // The unit leaves all tables.
    void ClearData(int32_t target_smid);

    // Zero, and false, for a unit without a place.
    bool GetEcsDataPos(int32_t smid, engine::FixedVec3& pos) const;
    bool GetEcsDataPos2D(int32_t smid, engine::FixedVec2& pos) const;

  private:
    std::atomic<bool> is_init_{false};
};

}  // namespace game
