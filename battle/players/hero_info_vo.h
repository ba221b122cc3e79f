#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "config/constants/battle_define.h"
#include "config/constants/game_mode.h"
#include "config/constants/trigger_buff_type.h"
#include "engine/math/fixed.h"
#include "net/messages/battle.h"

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

// What a hero has gained outside of the battle: buffs and triggers that come with it to the field.
struct HeroGrowth {
    std::vector<HeroSoulBuffVO> hero_soul_buff_list, hero_accessories_buff_list;
    std::vector<int32_t> hero_trigger_list;
};

// A player's hero in a battle. Filled while the battle is set up, and never changed afterwards.
struct HeroInfoVO : HeroGrowth {
    // Levels and qualities beyond the tables count as the nearest ones.
    HeroInfoVO(int32_t skin_id, int32_t level, int32_t quality);

    int32_t skin_id;
    int32_t level;
    int32_t quality;
    HeroStats stats;
    HeroStats pvp_stats;  // where players fight each other: levels don't count

    const HeroStats& StatsIn(GameMode mode) const;

    void SetHeroAccessoriesInfo(const std::vector<S2C_GveEquipBattle>& accessories);
    // First the slots that are open, then what was drawn for them.
    void SetHeroSoulBaseInfo(bool hero_soul_unlock, int32_t slot_unlock);
    void SetHeroSoulInfo(bool hero_soul_unlock, const S2C_HeroSoulBattleItem& soul);
    void SetHeroTriggers(const std::vector<int32_t>& triggers);
};

}  // namespace game
