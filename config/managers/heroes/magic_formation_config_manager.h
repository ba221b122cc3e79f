#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/buffs.h"

namespace game {

struct MagicFormationIndex {
    RowIndex<int32_t, MagicAnimaVO> anima_dict;                // by id; the last one counts
    std::array<std::vector<int32_t>, 3> anima_quality_list{};  // ids by quality

    void InitData(const MagicFormationConfigVO& table);
};

// Magic formations, and the anima stones that fill them.
class MagicFormationConfigManager
    : public tolvi::ManifestData<MagicFormationConfigManager, MagicFormationConfigVO, MagicFormationIndex> {
  public:
    const MagicFormationVO* TryGetFormationVO(int32_t id) const { return Data().formation.Find(id); }
    const std::vector<int32_t>& GetFormationList() const { return Data().formation.Keys(); }
    const tolvi::Rows<MagicAnimaVO>& GetAnimaList() const { return Data().anima; }
    const MagicAnimaVO* TryGetAnimaVO(int32_t id) const { return Find(Lookup().anima_dict, id); }
    const MagicAnimaVO* GetAnimaByIndex(int32_t index, int32_t level) const {
        return FirstWhere(Data().anima, &MagicAnimaVO::index, index, &MagicAnimaVO::lv, level);
    }
    // Empty for an unknown quality.
    const std::vector<int32_t>& GetAnimaListByQuality(int32_t quality) const;
};

}  // namespace game
