#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "config/constants/battle_define.h"
#include "config/constants/game_mode.h"
#include "config/constants/trigger_buff_type.h"
#include "engine/math/fixed.h"
#include "net/messages/battle_records.h"

namespace game {

// The properties of a hero, each by star.
struct HeroStats {
    using ByStar = std::array<engine::Fixed, BATTLE_DEFINE::HERO_MAX_STAR + 1>;

    ByStar base_damage{}, strength{}, agility{}, intelligence{}, mp{};
    ByStar attack_speed{};  // seconds between two attacks
    ByStar critical_hit_rate{}, skill_critical_hit_rate{}, critical_hit_damage{}, skill_critical_hit{};
};

struct HeroSoulBuffVO {
    TriggerBuffType trigger_type = TriggerBuffType::add_attack;
    engine::Fixed buff_value;

    bool operator==(const HeroSoulBuffVO&) const = default;
};

inline constexpr int32_t hero_styles = 16;

// Buffs of worn equipment for all heroes of a style, from 0 to 15, or of every style (-1). Each type is there
// once, with the sum of its values.
using EquipCustomBuffs = std::map<int32_t, std::vector<HeroSoulBuffVO>>;
void SetEquipCustomBuff(EquipCustomBuffs& buffs, const S2C_GveEquipBattle& equipment);

// How many pieces of each suit are worn, by suit. Only the highest step that is reached counts: -1 without
// one.
using SuitPieces = std::map<int32_t, int32_t>;
int32_t ReachedSuitStep(const std::vector<int32_t>& needed, int32_t worn);

struct BattleHeroEquipVO {
    int32_t equip_id = 0;
    int32_t base_trigger_id = -1;  // -1 none
    int32_t trigger_id = -1;       // -1 none
};

// Shown when the hero has one of any quality.
struct HeroWingInfo {
    int32_t wing_config_id = 0;  // 0 none
    int32_t wing_quality = 0;
    int32_t wing_level = 0;
};

// What a hero has gained outside of the battle: buffs and triggers that come with it to the field.
struct HeroGrowth {
    std::vector<HeroSoulBuffVO> hero_soul_buff_list, hero_accessories_buff_list;
    std::vector<HeroSoulBuffVO> hero_rune_buff_list;  // and of wings and equipment parts
    std::vector<BattleHeroEquipVO> equip_list;
    EquipCustomBuffs equip_custom_buff_dict;
    std::vector<int32_t> equip_suit_buff_list;  // triggers
    std::vector<std::string> active_fetter;     // bonds that the hero has only by its equipment
    std::vector<int32_t> hero_trigger_list;
    HeroWingInfo wear_wing_info;
};

// A player's hero in a battle. Filled while the battle is set up, and never changed afterwards.
struct HeroInfoVO : HeroGrowth {
    // Levels and qualities beyond the tables count as the nearest ones.
    HeroInfoVO(int32_t skin_id, int32_t level, int32_t quality);
    // With all that the hero wears.
    explicit HeroInfoVO(const S2C_BattleHeroInfo& hero);

    int32_t skin_id;
    int32_t level;
    int32_t quality;
    HeroStats stats;
    HeroStats pvp_stats;  // where players fight each other: levels don't count

    const HeroStats& StatsIn(GameMode mode) const;

    void SetHeroEquipInfo(const std::vector<S2C_GveEquipBattle>& equips);
    void SetHeroRuneInfo(const std::vector<S2C_GveEquipBattle>& runes);
    void SetWingInfo(const S2C_WingShowInfo& info);
    // Levels by part.
    void SetEquipPartInfo(const tolvi::OrderedMap<int32_t, int32_t>& level_map);
    void SetHeroAccessoriesInfo(const std::vector<S2C_GveEquipBattle>& accessories);
    // First the slots that are open, then what was drawn for them.
    void SetHeroSoulBaseInfo(bool hero_soul_unlock, int32_t slot_unlock);
    void SetHeroSoulInfo(bool hero_soul_unlock, const S2C_HeroSoulBattleItem& soul);
    void SetHeroTriggers(const std::vector<int32_t>& triggers);
};

}  // namespace game
