#pragma once

#include <cstdint>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/buffs.h"

namespace game {

// Lookups answer null when there is no such row.
class BuffConfigManager : public tolvi::ManifestData<BuffConfigManager, BuffConfigListVO> {
  public:
    const BuffConfigVO* GetBuffConfigVOById(int32_t buff_id) const {
        return RowAt(Data().buff_list, buff_id);
    }
    const tolvi::Rows<BuffArgs>& GetBuffConfigArgs() const { return Data().buff_args_count; }
    const BuffArgs* GetBuffConfigArgByType(int32_t type) const { return RowAt(Data().buff_args_count, type); }
    // 1 when this value of a buff is a plain number, given its BuffArgs::is_number.
    static int32_t GetIsNumber(int32_t is_number, int32_t bit_offset) {
        return (is_number >> (bit_offset & 31)) & 1;
    }
};

}  // namespace game
