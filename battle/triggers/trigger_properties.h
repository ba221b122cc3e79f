#pragma once

#include <cstdint>
#include <string>
#include <variant>

#include "base/fixed_array.h"
#include "battle/units/unit_records.h"
#include "config/constants/game_mode.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed_vector.h"

namespace game {

class PlayerInGameVO;

// What an event brings, or a unit has. Empty: there is no such thing.
using TriggerValue = std::variant<std::monostate, int32_t, bool, engine::Fixed, engine::BigInt, std::string,
                                  tolvi::FixedArray<int32_t>, engine::FixedVec2>;

// What graphs can ask of units, by the numbers of the ports.
enum class TriggerPropertyEnemy : int32_t {
    ENEMY_ID,
    TYPE,
    CURRENT_LIFE,
    POS_TYPE,
    OWNER_PLAYER_SESSION_ID,
    ARMOUR,
    TOTAL_HP,
    SHIELD,
    DIST,
    DOOR_INDEX,
    IS_LOOP_MOVE,
    CONFIG_ID,
    ENEMY_LABEL,
    ENEMY_LEVEL,
};
enum class TriggerPropertyHero : int32_t {
    SMID,
    PLAYER_SESSION_ID,
    ATTACK_DAMAGE,
    STRENGTH,
    AGILITY,
    INTELLIGENCE,
    ATTACK_COUNT,
    HERO_LABEL,
    ATTACK_TYPE,
    LEVEL,
    POS_TYPE,
    NORMAL_RANGE_ENEMY_ARRAY,
    SKILL_RANGE_ENEMY_ARRAY,
    CURRENT_TARGET_ENEMY,
    FETTER_IN_HERO_ARRAY,
    MAIN_SKILL_ID,
    CURRENT_MP_VALUE,
    TOTAL_MP_VALUE,
    STAR_LEVEL,
    COLOR,
    ACTIVE_FETTER_COUNT,
    EQUIPMENTS,
    CD_REDUCTION,
    CONFIG_ID,
    HERO_PASSIVE_SMID,
    QUALITY_LEVEL,
    SKILL_CONFIG_MP,
    SKILL_TARGET_POS,
    DITAI_INDEX,
    SKIN_ID,
    ATTACK_RANGE,
    SKILL_RANGE,
    IS_SUPER_HERO,
};
enum class TriggerPropertyPlayer : int32_t {
    PLAYER_ID,
    GOLD,
    SOUL,
    IN_BATTLE_ALL_HERO,
    CONSUME_GOLD,  // nothing
    ACTIVE_FETTER_ALL_COUNT,
    IN_BATTLE_ALL_ENEMY_COUNT,
    All_HERO_CARD_LEVEL,
    GET_INTEREST_GOLD,
    REFRESH_SHOP_IS_FREE,
    POPULATION_LIMIT,
    CURRENT_POPULATION_LIMIT,
    USED_POPULATION,  // what is free, in spite of its name
    CURRENT_PVP_HP,
    CURRENT_POPULATION_EXP,
};
enum class TriggerPropertySummon : int32_t {
    SUMMON_SMID_ID,
    SUMMON_CONFIG_ID,
    ATTACK,
    HP,  // as configured
    ATTACK_SPEED,
    MOVE_SPEED,
    IS_NEAR_ATTACK,
    IS_RESIST,
    POS,
};

TriggerValue GetPropertyEnemy(int32_t enemy_smid, TriggerPropertyEnemy type, GameMode game_mode);
// `session_id` is the player whose trigger asks. A hero changes some things without a thought for other
// threads: a preview for a screen does without them.
TriggerValue GetPropertyHero(int32_t hero_smid, TriggerPropertyHero type, int32_t session_id,
                             bool is_preview);
TriggerValue GetPropertyPlayer(int32_t player_session_id, TriggerPropertyPlayer type);
TriggerValue GetPropertySummon(int32_t summon_smid, TriggerPropertySummon type);

// Where an enemy walks in a battle of this mode. Null when it is not there.
SoliderData* FindSoldier(int32_t enemy_smid, GameMode game_mode);
// What the player's side still has to lose in a duel; null elsewhere.
tolvi::Cell<int32_t>* FindDuelHp(const PlayerInGameVO& player);
// AttackCommondUtils flags of a hero's normal attack, by the attack type of its row.
int32_t NormalAttackBits(int32_t attack_type);
// The wave, in modes where graphs may ask for it; 0 in others.
int32_t CurrentBattleWave(GameMode game_mode);

}  // namespace game
