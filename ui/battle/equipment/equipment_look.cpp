#include "ui/battle/equipment/equipment_look.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "app/text/text_rules.h"
#include "battle/players/wearing.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "engine/core/text.h"

namespace game {

EquipmentLook EquipmentLook::Of(const PlayerInBattleEquipmentVO& item) {
    return item.IsAlchemyEquip() ? OfAlchemy(item.equipment_config_id) : OfConfig(item.equipment_config_id);
}

EquipmentLook EquipmentLook::OfConfig(int32_t equipment_config_id) {
    const EquipmentConfigVO* item = ShopConfigManager::Instance().TryGetEquipmentVOByID(equipment_config_id);
    if (!item) return {};
    return {.icon = item->icon,
            .name = TextRules::GetExclusiveEquipmentNameSimple(TextOf(item->name)),
            .text = TextOf(item->desc),
            .level = item->lv,
            .attributes = {item->strength, item->agility, item->intelligence},
            .points = Wearing::PointsOf(equipment_config_id, item->lv),
            .heroes = item->heroes,
            .full_name = TextOf(item->name)};
}

EquipmentLook EquipmentLook::OfAlchemy(int32_t equipment_config_id) {
    const AlchemyEquipConfigVo* item =
        EndlessLevelCampaignConfigManager::Instance().GetAlchemyInfo(equipment_config_id);
    if (!item) return {};
    return {.icon = item->icon,
            .name = TextOf(item->name),
            .text = TextOf(item->desc),
            .level = LevelFor(item->hero_config_id, item->quality),
            .attributes = {item->strength, item->agility, item->intelligence},
            .value = item->value,
            .heroes = {}};
}

int32_t EquipmentLook::LevelFor(int32_t hero_config_id, int32_t level) {
    constexpr int32_t for_everybody = -1, highest = 6;
    return hero_config_id == for_everybody ? level : highest;
}

EquipmentLook EquipmentLook::OfAnima(int32_t anima_config_id) {
    const MagicAnimaVO* anima = MagicFormationConfigManager::Instance().TryGetAnimaVO(anima_config_id);
    if (!anima) return {};
    return {.icon = anima->icon,
            .name = TextOf(anima->name),
            .text = TextOf(anima->desc),
            .level = anima->lv + 1,
            .heroes = {}};
}

EquipmentLook EquipmentLook::OfFormation(const MagicFormationVO& formation, int32_t level, bool is_whole) {
    level = std::max(level, 0);  // nobody has completed it yet
    std::string icon = ItemAt(formation.icon, level);
    const size_t suffix = icon.find('.');
    if (!is_whole && suffix != std::string::npos) icon.insert(suffix, "_w");
    return {.icon = std::move(icon),
            .name = TextOf(formation.name),
            .text = TextOf(ItemAt(formation.effect_desc, level)),
            .level = level + 1,
            .heroes = {}};
}

engine::Color EquipmentLook::Color() const {
    return QualityColors::GetEquipmentColorByLevel(level);
}

std::string EquipmentLook::IconWithoutArt() const {
    // Some icons are named after a picture.
    constexpr std::string_view named = "item/";
    if (icon.starts_with(named)) return icon.substr(named.size());
    static constexpr struct {
        std::string_view word, icon;
    } known[] = {{"sword", "broadsword"},   {"bow", "high-shot"},
                 {"staff", "wizard-staff"}, {"necklace", "gem-pendant"},
                 {"boots", "boots"},        {"ring", "diamond-ring"},
                 {"box", "locked-chest"},   {"potion", "round-bottom-flask"}};
    for (const auto& [word, name_of_icon] : known) {
        if (icon.find(word) != std::string::npos) return std::string(name_of_icon);
    }
    return "swap-bag";
}

std::string EquipmentLook::Effect() const {
    if (!HasAttributes()) return text;
    const auto [least, most] = std::minmax_element(attributes.begin(), attributes.end());
    if (*least == *most) {
        return TextOf("EQUIPMENT_ALL_ATTRIBUTES", {std::to_string(*most)});
    }
    static constexpr std::string_view keys[] = {"TIP_STRENGTH", "TIP_AGILITY", "TIP_INTELLIGENCE"};
    std::string line;
    for (size_t i = 0; i < attributes.size(); ++i) {
        if (attributes[i] == 0) continue;
        if (!line.empty()) line += "  ";
        line += TextOf(keys[i], {std::to_string(attributes[i])});
    }
    return line;
}

std::string EquipmentLook::Description() const {
    const std::string effect = Effect();
    return effect == text ? effect : engine::Concat(effect, '\n', text);
}

}  // namespace game
