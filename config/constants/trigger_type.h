#pragma once

#include <array>
#include <cstdint>

// The events that trigger pipelines begin at.
namespace game::TriggerType {

enum Type : int32_t {
    HERO_AFTER_MAKE_DAMAGE,
    HERO_SPELL_SKILL,
    HERO_NORMAL_ATTACK,
    HERO_KILL_ENEMY,
    ENEMY_DEAD,
    HERO_ON_GROUND,
    HERO_TIMER,
    ENEMY_TIMER,
    PLAYER_TIMER,
    HERO_PASSIVE,
    ENEMY_PASSIVE,
    PLAYER_PASSIVE,
    FETTER_ON_READY,
    EQUIP_ITEM,
    BATTLE_WAVE,
    ENEMY_HURT,
    HERO_LEVEL_UP,
    SKILL_EDITOR,
    PLAYER_REFRESH_HERO_SHOP,
    PLAYER_POPULATION_EXP,
    PLAYER_PVP_HP,
    SUMMON_AFTER_MAKE_DAMAGE,
    SUMMON_DEAD,
    PLAYER_BUY_EQUIP,
    HERO_BEFORE_ON_GROUND,
    HERO_SPELL_SKILL_TO_GROUND,
    COUNT,
};

// How many values each event brings.
constexpr std::array<int32_t, COUNT> source_type = {6, 1, 3, 3, 5, 2, 1, 1, 1, 1, 1, 1, 5,
                                                    5, 2, 4, 1, 2, 1, 3, 1, 7, 2, 5, 7, 4};

}  // namespace game::TriggerType
