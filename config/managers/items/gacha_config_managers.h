#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/items.h"
#include "config/records/shared.h"

// What cards and boxes are drawn from.
namespace game {

struct GachaShopIndex {
    int32_t min_box_quality = 999;
    int32_t max_box_quality = 0;

    void InitData(const GachaConfigVO& table);
};

class GachaShopConfigManager
    : public tolvi::ManifestData<GachaShopConfigManager, GachaConfigVO, GachaShopIndex> {
  public:
    // By position, whatever their ids.
    const GachaReward* GetGveGachaReward(int32_t id) const { return Required(Data().gve_gacha_reward, id); }
    const GveBoxVO* GetGveBox(int32_t id) const { return Required(Data().gve_box, id); }
    const GveBoxVO* GetGveBoxByQuality(int32_t quality) const {
        return FirstWhere(Data().gve_box, &GveBoxVO::quality, quality);
    }
    // 999 and 0 when there are no boxes.
    int32_t GetMinBoxQuality() const { return Lookup().min_box_quality; }
    int32_t GetMaxBoxQuality() const { return Lookup().max_box_quality; }
};

// Draws with better chances for some heroes.
class UpGachaConfigManager : public tolvi::ManifestData<UpGachaConfigManager, UpGachaConfigVO> {
  public:
    const UpGachaConfigVO& GetUpGachaConfigVO() const { return Data(); }
    const tolvi::RowMap<int32_t, DrawCardVO>& GetUpGacha() const { return Data().draw_card; }
    const DrawCardVO* GetUpGachaByType(int32_t type) const {
        return FirstWhere(Data().draw_card, &DrawCardVO::type, type);
    }
    // What a card is worth that the player has already.
    const ResourceCountVO* GetExchangePriceByType(int32_t type, int32_t color) const;
    const BoxRewardConditionVO* GetBoxRewardByType(int32_t type) const {
        return FirstWhere(Data().box_reward_condition, &BoxRewardConditionVO::type, type);
    }
    // What stands between the commas, be it nothing.
    static std::vector<std::string> GetUpGachaConfig(std::string_view config);
};

}  // namespace game
