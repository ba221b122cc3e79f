#pragma once

#include <array>
#include <cstdint>

#include "base/storage/manifest_data.h"
#include "config/constants/system_config_id.h"
#include "config/managers/lookup.h"
#include "config/records/system.h"

namespace game {

struct SystemIndex {
    RowIndex<int32_t, SystemVO> system_dict;
    std::array<tolvi::OrderedMap<int32_t, int32_t>, 3> hero_extra_values;

    void InitData(const SystemConfigVO& table);
};

// The settings of the game. Whoever reads one says what holds without it.
class SystemConfigManager : public tolvi::ManifestData<SystemConfigManager, SystemConfigVO, SystemIndex> {
  public:
    const SystemVO* GetSystemVOByIndex(int32_t index) const { return Find(Lookup().system_dict, index); }
    const SystemVO* GetSystemVOByIndex(SYSTEMCONFIG_ID index) const {
        return GetSystemVOByIndex(static_cast<int32_t>(index));
    }
    bool IsShowVipShopItem() const;
    int32_t GetMainAttributeCoefficient() const;
    // The lowest level that needs any is 3.
    int32_t GetEquipNeedPoint(int32_t equip_lv) const;
    // What an id is worth in one of the three extra slots of a hero soul, from 1.
    int32_t GetHeroSoulExtraValue(int32_t index, int32_t id) const;
};

}  // namespace game
