#pragma once

#include <cstdint>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/robots.h"

namespace game {

// How robot players decide. A score is that of the last row that fits, and 0 when none does. "Colour" is that
// of a card or of a bond.
class RobotConfigManager : public tolvi::ManifestData<RobotConfigManager, RobotConfigVO> {
  public:
    // Whether to raise the population level.
    int32_t GetPopLevelUpWishPopScore(int32_t pop_level, int32_t population) const;
    int32_t GetPopLevelUpWishCoin(int32_t pop_level, int32_t gold, int32_t soul) const;
    // Whether to draw new cards.
    int32_t GetRefreshShopCionScore(int32_t pop_level, int32_t gold, int32_t soul) const;
    int32_t GetRefreshShopPopScore(int32_t pop_level, int32_t population) const;
    int32_t GetRefreshShopHandcardCountScore(int32_t handcards) const;
    // Whether to buy a card.
    int32_t GetBuyCardCionScore(int32_t pop_level, int32_t gold, int32_t soul) const;
    int32_t GetBuyCardColorScore(int32_t pop_level, int32_t colour) const;
    int32_t GetBuyCardHandcardCountScore(int32_t handcards) const;
    int32_t GetBuyCardPopScore(int32_t pop_level, int32_t colour, int32_t population) const;
    int32_t GetBuyCardFetterScore(int32_t pop_level, int32_t colour) const;
    int32_t GetBuyCardLevelUpScore(int32_t pop_level, int32_t colour, int32_t star) const;
    // Whether to put a hero onto the field.
    int32_t GetPutHeroPopScore(int32_t pop_level, int32_t colour, int32_t population) const;
    int32_t GetPutHeroFetterScore(int32_t pop_level, int32_t colour) const;

    // Frames between two decisions; from robot level 1.
    int32_t GetReactionMinTime(int32_t level) const {
        return FieldOf(Required(Data().robot_level, level - 1), &RobotLevel::rreaction_mintime);
    }
    int32_t GetReactionMaxTime(int32_t level) const {
        return FieldOf(Required(Data().robot_level, level - 1), &RobotLevel::rreaction_maxtime);
    }
    // The four groups of pads that a seat puts its heroes onto.
    std::vector<std::vector<int32_t>> GetDitaiIndexBySite(int32_t game_mode, int32_t site) const;
    const std::vector<int32_t>& GetEquipScore(int32_t style) const {
        return ItemAt(Data().equipment_style, style);
    }
    const RobotEquipmentConfigVO* GetRobotEquipmentConfigVO(int32_t id) const {
        return Required(Data().equipment_config, id);
    }
    const GveBotConfigVO* GetGveBotConfigVO(int32_t index) const {
        return Required(Data().gve_bot_config, index);
    }
    const tolvi::RowMap<int32_t, GveBotEquipVO>& GetGveBotEquipConfigVO() const {
        return Data().gve_equipment_config;
    }
    const std::vector<int32_t>& GetBasicCards() const { return Data().basic_cards; }
};

}  // namespace game
