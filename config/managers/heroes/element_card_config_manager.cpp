#include "config/managers/heroes/element_card_config_manager.h"

namespace game {

int32_t ElementCardConfigManager::GetElementCardLevelExpAddLevel(int32_t colour, int32_t level, int32_t held,
                                                                 int32_t added) const {
    int32_t gained = 0;
    int64_t left = added;
    for (const ElementCardLevelVO* step : AllWhere(Data().card_level, &ElementCardLevelVO::color, colour)) {
        if (step->level < level || step->exp == 0) continue;
        left += (step->level == level ? held : 0) - step->exp;
        if (left < 0) break;
        ++gained;
    }
    return gained;
}

bool ElementCardConfigManager::IsComboEffect(int32_t master_id, int32_t slave_id, int32_t& effect_id) const {
    const ElementCardVO* master = Required(Data().element_card, master_id);
    const ElementCardVO* slave = Required(Data().element_card, slave_id);
    const auto is_of = [](const std::vector<int32_t>& pair, const ElementCardVO& card) {
        return pair.size() >= 2 && pair[0] == card.master_type && pair[1] == card.slave_type;
    };
    const auto fits = [&](const ElementCardSlotComboEffectVO& effect) {
        return master && slave && is_of(ItemAt(effect.conditions, 0), *master) &&
               is_of(ItemAt(effect.conditions, 1), *slave);
    };
    const ElementCardSlotComboEffectVO* effect = FirstWhere(Data().slot_combo_effect, fits);
    effect_id = FieldOr(effect, &ElementCardSlotComboEffectVO::id, -1);
    return effect != nullptr;
}

}  // namespace game

INSTANCE(game::ElementCardConfigManager)
