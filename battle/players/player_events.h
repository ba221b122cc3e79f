#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/core/ref.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed.h"
#include "engine/math/fixed_vector.h"

namespace game {

class BasicHero;
struct DropEquipVO;

// When heroes say something, as in AllianceMessage.
enum class DIALOG_TYPE : int32_t { RANDOM, KILL_BOSS, PUT_HERO, STAR_UP, CLEAR_HERO };

// What happens to players and to what they have. Families are named by the player's id.
namespace EVENT_DEFINE {

// For other parts of the battle, at once.
EVENT_FAMILY(HERO_IN_GROUND_CALL_BACK, engine::Ref<BasicHero>)
EVENT_FAMILY(HERO_OUT_GROUND_CALL_BACK, engine::Ref<BasicHero>)
EVENT_FAMILY(REFRESH_EQUIP, engine::Ref<BasicHero>)
EVENT_FAMILY(REFRESH_ALCHEMY_EQUIP, engine::Ref<BasicHero>)
EVENT_FAMILY(REFRESH_HERO_STAR, engine::Ref<BasicHero>)
EVENT_FAMILY(SELL_HERO, int32_t)  // its stars
EVENT_FAMILY(POPULATION_DATA_UPDATE)

// For the player's screens.
EVENT_FAMILY(REFRESH_PLAYER_IN_DATA_VO)
EVENT(REFRESH_PLAYER_RESOURCE)
EVENT_FAMILY(REFRESH_PLAYER_SHOP)
EVENT_FAMILY(REFRESH_RECOMMEND_HEROES, float)  // also by the shop's level; seconds until the next, -1: none
EVENT_FAMILY(REFRESH_HERO_GROUND)
EVENT_FAMILY(REFRESH_EQUIP_DRESS)
inline constexpr tolvi::EventFamily<> REFRESH_EQUIPS_BACKPACK{"REFRESH_EQUIPMENT_BACKPACK"};
EVENT_FAMILY(REFRESH_DROP_EQUIP)
EVENT_FAMILY(SHOW_SMELT_RESULT, int32_t)  // equipment
EVENT_FAMILY(DROP_EQUIP_TIP)
EVENT(SHOW_DROP_EQUIP, int32_t, DropEquipVO, engine::FixedVec3)  // session id, what falls, where
EVENT(SHOW_DROP_ALCHEMY_EQUIP, int32_t, DropEquipVO, engine::FixedVec3)
EVENT_FAMILY(SET_USE_HERO_SKILL_TYPE, int32_t, bool)  // hero, whether it casts by itself
EVENT_FAMILY(HERO_SPELLKILL_UPDATE)
EVENT_FAMILY(GVE_CHALLENGE_CD, int32_t)  // the frame in which it ends
EVENT_FAMILY(ADD_POP_EXP, int32_t)       // by how much
EVENT_FAMILY(POPULATION_LEVEL_UP)
EVENT(POPULATION_LIMIT_TIPS)
EVENT_FAMILY(OPEN_BATTLE_CONDITION_TIPS)
EVENT_FAMILY(COMMON_ANI_TIPS, int32_t)  // banner
inline constexpr tolvi::EventFamily<int32_t> BATTLE_SEND_EMOJI_INDEX{"BATTLE_SEND_EMOJI_ID"};
EVENT_FAMILY(ZHUANG_BEI_CHONG_ZHU_POP, int32_t)                       // equipment that may be recast
EVENT_FAMILY(YING_XIONG_ZHI_HUAN_POP, int32_t, std::vector<int32_t>)  // place on the bench, heroes for it
EVENT_FAMILY(BUY_VIP_SUCCESS, std::vector<int32_t>)                   // cards
EVENT_FAMILY(BUY_FIRST_CHARGE_SUCCESS)
EVENT(BATTLE_SHOW_EMOJI_ID, int32_t, int32_t, int32_t)         // session id, emoji, 0; or phrase, 1
EVENT(ADDITIONAL_INTEREST_GOLD, int32_t, int32_t)              // session id, gold
EVENT(RESOURCE_TIPS_INFO, engine::Fixed, engine::FixedVec3)    // gold, place
EVENT(HERO_ALLIANCE_MESSAGE, int32_t, int32_t)                 // hero, or its skin when it goes; DIALOG_TYPE
EVENT(HERO_POPULATION_TIP, int32_t, engine::FixedVec3)         // by how much, place
EVENT(GOLD_HURT_RANK, engine::BigInt, engine::Fixed, int32_t)  // damage, gold, session id
EVENT(TUTORIAL_HEROEQUIP_PUTDOWN, int32_t)                     // skin of the hero

// Lines about all players, in the corner of the screen. `is_blue` is the side of the player.
EVENT(BATTLE_TIP_INFO, std::string, bool, int32_t)  // text, is_blue, kind
EVENT(BATTLE_TIP_GETMONEY, std::string, bool, int32_t, int32_t,
      int32_t)                                                     // name, is_blue, gold, souls, source
EVENT(BATTLE_TIP_WISH_HERO_TIPS, int32_t, int32_t, int32_t)        // session id, hero, 1: it came unasked
EVENT(BATTLE_TIP_CHALLENGE, int32_t, std::string, int32_t)         // session id, name, kind
EVENT(BATTLE_TIP_NEED_EQUIP, int32_t, int32_t)                     // session id, equipment
EVENT(BATTLE_TIP_SUPER_EQUI, int32_t, int32_t, int32_t, int32_t)   // session id, hero, equipment, source
EVENT(BATTLE_TIP_SUPER_EQUI_QUICK, std::string, int32_t, int32_t)  // name, equipment, session id
EVENT(BATTLE_TIP_EQUIT_BOSS, int32_t, std::string, bool)           // equipment, name, is_blue
EVENT(BATTLE_TIP_ALCHEMY_EQUIT_BOSS, int32_t, std::string, bool)   // the same
// Skin, hero, stars, is_blue, x, z.
EVENT(BATTLE_TIP_LEVEL_UP_IN_BATTLE_AND_BACK_PACK, int32_t, int32_t, int32_t, bool, engine::Fixed,
      engine::Fixed)
// Place among all, name, text, damage, reward, is_blue.
EVENT(BATTLE_TIP_ADD_GOLD_BOSS_RES, int32_t, std::string, std::string, engine::BigInt, engine::Fixed, bool)

}  // namespace EVENT_DEFINE

}  // namespace game
