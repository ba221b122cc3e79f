/*
 * Keeps the tables of unit records in step: all are emptied together, and a leaving unit is taken
 * out of each by its id. Positions are read from the transform table alone.
 */
#include "battle/units/ecs_data_manager.h"

namespace game {

void ECSDataManager::Init() {
    Clear();
    is_init_ = true;
}

void ECSDataManager::Clear() {
    // Lowered before the tables empty, and raised by Init only after, so IsInit never vouches for
    // half-cleared tables.
    is_init_ = false;
    unitTransformDataDict.Clear();
    unitLookDict.Clear();
    soliderHpDataDict.Clear();
    soliderConfigDataDict.Clear();
    soldier_look_summon.Clear();
    summonSoliderDataDict.Clear();
    summonSoliderConfigDataDict.Clear();
}

void ECSDataManager::ClearData(int32_t target_smid) {
    unitTransformDataDict.TryRemove(target_smid);
    unitLookDict.TryRemove(target_smid);
    soliderHpDataDict.TryRemove(target_smid);
    soliderConfigDataDict.TryRemove(target_smid);
    soldier_look_summon.TryRemove(target_smid);
    summonSoliderDataDict.TryRemove(target_smid);
    summonSoliderConfigDataDict.TryRemove(target_smid);
}

bool ECSDataManager::GetEcsDataPos(int32_t smid, engine::FixedVec3& pos) const {
    const UnitTransform* transform = unitTransformDataDict.TryGetRefValue(smid);
    // Written in both cases, so a caller's old value never survives a failed lookup.
    pos = transform ? transform->Position.Get() : engine::FixedVec3();
    return transform != nullptr;
}

bool ECSDataManager::GetEcsDataPos2D(int32_t smid, engine::FixedVec2& pos) const {
    engine::FixedVec3 place;
    const bool found = GetEcsDataPos(smid, place);
    pos = place.XZ();
    return found;
}

}  // namespace game

INSTANCE(game::ECSDataManager)
