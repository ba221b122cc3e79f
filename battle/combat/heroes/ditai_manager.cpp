#include "battle/combat/heroes/ditai_manager.h"

#include "engine/core/log.h"

namespace game {

void DitaiManager::Init(const tolvi::Rows<DiTaiConfigVO>& pads) {
    pads_ = pads;
    is_init_ = true;
}

int32_t DitaiManager::GetDitaiLength() const {
    return is_init_ ? static_cast<int32_t>(pads_.Count()) : 0;
}

const DiTaiConfigVO* DitaiManager::GetDitaiConfigVO(int32_t ditai_index) const {
    if (!Has(ditai_index)) {
        engine::LogError("没有这个地台index ====== ", ditai_index);
        return nullptr;
    }
    return pads_.Find(static_cast<size_t>(ditai_index));
}

const std::vector<int32_t>& DitaiManager::GetNeighbour(int32_t ditai_index) const {
    static const std::vector<int32_t> none;
    const DiTaiConfigVO* pad = GetDitaiConfigVO(ditai_index);
    return pad ? pad->neighbour : none;
}

}  // namespace game

INSTANCE(game::DitaiManager)
