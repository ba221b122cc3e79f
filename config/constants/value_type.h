#pragma once

#include <cstdint>
#include <span>

// The types of values in trigger graphs, and the properties of those that have some.
namespace game::ValueType {

enum class Type : int32_t {
    BOOLEAN,
    FP,
    INT,
    LONG,
    STRING,
    ENEMY_TYPE,
    HERO_LABLE,
    ATTACK_TYPE,
    POS_TYPE,
    HERO_ARRAY,
    ENEMY_ARRAY,
    ENEMY,
    HERO,
    PLAYER,
    CUSTOM_INT_ARRAY,
    CUSTOM__FILTER_HERO_ARRAY_TO_SOLE,
};

enum class POS_TYPE : int32_t { X, Y };

enum class HERO_ARRAY : int32_t {
    ID,
    HERO_LABLE,
    HERO_COUNT,
    STAR_LEVEL,
    ATTACK_DAMAGE,
    STRENGTH,
    AGILITY,
    NTELLIGENCE,
    ATTACK_COUNT,
    ATTACK_TYPE,
    LEVEL,
    MAIN_SKILL_ID,
    CURRENT_MP_VALUE,
    QUALITY,
    ACTIVE_FETTER_COUNT,
    TOTAL_MP_VALUE,
    EQUIPMENT_COUNT,
};

enum class ENEMY_ARRAY : int32_t {
    ENEMY_TYPE,
    ENEMY_COUNT,
};

enum class ENEMY : int32_t {
    TYPE,
    CURRENT_LIFE,
    POS_TYPE,
};

enum class HERO : int32_t {
    ID,
    ATTACK_DAMAGE,
    STRENGTH,
    AGILITY,
    NTELLIGENCE,
    ATTACK_COUNT,
    HERO_LABLE,
    ATTACK_TYPE,
    QUALITY_LEVEL,
    POS_TYPE,
    NORMAL_RANGE_ENEMY_ARRAY,
    SKILL_RANGE_ENEMY_ARRAY,
    CURRENT_TARGET_ENEMY,
    FETTER_IN_HERO_ARRAY,
    MAIN_SKILL_ID,
    CURRENT_MP_VALUE,
    STAR_LEVEL,
    QUALITY,
    ACTIVE_FETTER_COUNT,
    TOTAL_MP_VALUE,
    EQUIPMENT_COUNT,
    CD_REDUCTION,
    CARD_LEVEL,
};

enum class PLAYER : int32_t {
    GOLD,
    SOUL,
    IN_BATTLE_ALL_HERO,
    CONSUME_GOLD,
    ACTIVE_FETTER_ALL_COUNT,
    IN_BATTLE_ALL_ENEMY_COUNT,
    All_HERO_CARD_LEVEL,
    GET_GOLD_ALL,
    IN_BATTLE_STRENGTH_HEROS,
    IN_BATTLE_AGILITY_HEROS,
    IN_BATTLE_INTELLIGENCE_HEROS,
    IN_BATTLE_FULL_ATTRIBUTE_HEROS,
    IN_BATTLE_MELEE_HEROS,
    IN_BATTLE_LONG_RANGE_HEROS,
    IN_BATTLE_MAGIC_HEROS,
    IN_BATTLE_PHYSICAL_HEROS,
    IN_BATTLE_SPECIAL_HEROS,
    IN_BATTLE_SUMMON_HEROS,
    IN_BATTLE_HISTORY_HEROS,
    IN_BATTLE_MYTH_HEROS,
    IN_BATTLE_THREE_KINGDOMS_HEROS,
};

// The types of the properties, in the order of the lists above.
namespace properties {
using enum Type;
constexpr Type of_hero_array[] = {INT,         HERO_LABLE, INT,    INT, FP,  FP,  FP, FP, INT,
                                  ATTACK_TYPE, INT,        STRING, FP,  INT, INT, FP, INT};
constexpr Type of_enemy_array[] = {ENEMY_TYPE, INT};
constexpr Type of_enemy[] = {ENEMY_TYPE, LONG, POS_TYPE};
constexpr Type of_hero[] = {INT,         FP,  FP,       FP,          FP,          INT,   HERO_LABLE,
                            ATTACK_TYPE, INT, POS_TYPE, ENEMY_ARRAY, ENEMY_ARRAY, ENEMY, HERO_ARRAY,
                            STRING,      FP,  INT,      INT,         INT,         FP,    INT};
constexpr Type of_player[] = {FP,         FP,         HERO_ARRAY, FP,         INT,        INT,
                              FP,         INT,        HERO_ARRAY, HERO_ARRAY, HERO_ARRAY, HERO_ARRAY,
                              HERO_ARRAY, HERO_ARRAY, HERO_ARRAY, HERO_ARRAY, HERO_ARRAY, HERO_ARRAY,
                              HERO_ARRAY, HERO_ARRAY, HERO_ARRAY};
}  // namespace properties

// Each stands one place before the number of its type; the first ones have no properties.
constexpr std::span<const Type> types[] = {
    {},
    {},
    {},
    {},
    {},
    {},
    {},
    {},
    properties::of_hero_array,
    properties::of_enemy_array,
    properties::of_enemy,
    properties::of_hero,
    properties::of_player,
};

}  // namespace game::ValueType
