#pragma once

#include <cstdint>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/element_cards.h"
#include "config/records/shared.h"

namespace game {

// Element cards, and what they bring when they fit together. Lookups answer null or 0 for what is not there,
// or as they tell.
class ElementCardConfigManager : public tolvi::ManifestData<ElementCardConfigManager, ElementCardConfigVO> {
  public:
    // The ids of the effects of card pairs, not of the cards.
    const std::vector<int32_t>& GetElementCardList() const { return Data().slot_combo_effect.Keys(); }
    const std::vector<int32_t>& GetElementCardIdList() const { return Data().element_card.Keys(); }
    const ElementCardVO* GetElementCardVO(int32_t id) const { return Data().element_card.Find(id); }
    const ElementCardVO* GetElementCardVO(int32_t card_type, int32_t colour) const {
        return FirstWhere(Data().element_card, &ElementCardVO::card_type, card_type, &ElementCardVO::color,
                          colour);
    }
    const ElementCardVO* GetElementCardVOByType(int32_t master_type, int32_t slave_type) const {
        return FirstWhere(Data().element_card, &ElementCardVO::master_type, master_type,
                          &ElementCardVO::slave_type, slave_type);
    }

    const ElementCardLevelVO* GetElementCardLevelVO(int32_t colour, int32_t level) const {
        return FirstWhere(Data().card_level, &ElementCardLevelVO::color, colour, &ElementCardLevelVO::level,
                          level);
    }
    // The last but one.
    const ElementCardLevelVO* GetElementCardLevelVOMax() const {
        return RowAt(Data().card_level, static_cast<int32_t>(Data().card_level.Count()) - 2);
    }
    int32_t GetElementCardRangeUpVO(int32_t colour) const {
        return FieldOf(Data().card_range_up.Find(colour), &ElementCardRangeUpVO::num);
    }
    // How many levels a card gains that has `held` towards its next level.
    int32_t GetElementCardLevelExpAddLevel(int32_t colour, int32_t level, int32_t held, int32_t added) const;

    const tolvi::Rows<ElementCardSlotComboVO>& GetSlotCombos() const { return Data().slot_combo; }
    // Whether two cards have an effect together, in this order; the id is -1 when they don't.
    bool IsComboEffect(int32_t master_id, int32_t slave_id, int32_t& effect_id) const;
    const ElementCardSlotComboEffectVO* GetSlotComboEffectVO(int32_t id) const {
        return Data().slot_combo_effect.Find(id);
    }
    const ElementCardSlotComboEffectVO* GetSlotPlusComboEffectVO(int32_t id) const {
        return Data().slotplus_combo_effect.Find(id);
    }
    const ElementCardSeasonComboEffectVO* GetSeasonComboEffectVO(int32_t season) const {
        return Data().season_combo_effect.Find(season);
    }
    const tolvi::Rows<ElementCardSeasonSpecialComboEffectVO>& GetSeasonSpecialComboEffecs() const {
        return Data().season_special_combo_effect;
    }
    const tolvi::Rows<ElementCardZhouYiComboVO>& GetZhouyiCombos() const { return Data().zhouyi_combo; }
    int32_t GetZhouyiType(int32_t id) const {
        return FieldOf(Required(Data().zhouyi_attribute, id), &ElementCardZhouYiAttributeVO::type);
    }

    const tolvi::Rows<ElementCardHeroAccessoryEffectVO>& GetHeroAccessoryEffects() const {
        return Data().hero_accessory_effect;
    }
    int32_t GetHeroAccessoryExp(int32_t colour, int32_t star) const {
        return FieldOf(FirstWhere(Data().hero_accessory_exp, &ElementCardHeroAccessoryExpVO::color, colour,
                                  &ElementCardHeroAccessoryExpVO::star, star),
                       &ElementCardHeroAccessoryExpVO::exp);
    }
    int32_t GetAccessoryScore(int32_t colour, int32_t star) const {
        return FieldOf(FirstWhere(Data().hero_accessory_score, &ElementCardHeroAccessoryScoreVO::color,
                                  colour, &ElementCardHeroAccessoryScoreVO::star, star),
                       &ElementCardHeroAccessoryScoreVO::score);
    }

    const ElementCardDescPoolVO* GetBuffPoolVO(int32_t id) const { return Data().desc_pool.Find(id); }
    // Whether the value of the buff is a plain number.
    bool IsBuffValueNumber(int32_t id) const {
        return FieldOf(GetBuffPoolVO(id), &ElementCardDescPoolVO::val_type) == 1;
    }
    const tolvi::Rows<ResourceCountVO>& GetResourceVO() const { return Data().cost_resource; }
    const tolvi::Rows<ItemRewardConfigVO>& GetItemRewardVO() const { return Data().cost_item; }
};

}  // namespace game
