#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "engine/core/ref.h"
#include "engine/math/fixed.h"
#include "net/messages/battle_records.h"

namespace game {

struct MagicFormationVO;

// Small records of a player in a battle. Lists that screens read hold them as Shared<const ...>: whoever
// changes one puts a changed copy in its place.

// What things cost in a battle.
enum class BattleCurrencyType : int32_t { gold = 0, wood = 1, soul = 2 };

// What a VIP card brings to a battle.
enum class VIP_PRIVILEGE_TYPE : int32_t {
    POPULATION_LIMIT = 1,
    GOLD_ADD = 2,
    SOUL_ADD = 3,
    HERO_SHOP_NUM = 4,
    ENEMY_LIMIT = 5,
    SOUL_UP = 6,
    KILL_ENEMY_ADD_GOLD = 7,
    EQUIPMENT_BY_WAVE = 8,
    HP_LIMIT = 9,
    EXCLUSIVE_EQUIP_BY_WAVE = 10,
    ADD_HERO_BY_WAVE = 11,
};

// What the title does that a player wears.
enum class TitleEffectType : int32_t {
    addBuff = 0,
    enemy_dead_gold_addition = 1,
    gold_enemy_gold_addition = 2,
    soul_add = 3,
    gold_add = 4,
    player_count_add_final_damage_percentage = 5,
};

// A player as the room knows him, with the cards that he brings. Never changes during a battle.
struct PlayerRoomInfoVO {
    int32_t session_id = 0;
    std::vector<int32_t> ban_pool_card_list;  // base heroes
    S2C_MapSkin map_skin;
    bool is_blue_team = false;
    tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> ornament_map;  // by slot
    S2C_ImageInfo image;
    tolvi::OrderedMap<int32_t, int32_t>
        hero_map;  // skins that the player owns, by base hero in ascending order
    int32_t guild_id = 0;
    std::string name;
};

// A place in the hero shop.
struct HeroShopVO {
    int32_t hero_skin_id = -1;              // -1: an empty place
    int32_t skill_add_hero_id = -1;         // not -1: the same hero comes twice
    int32_t skill_add_fettrs_hero_id = -1;  // not -1: this one comes along
    bool half_fare = false;

    bool IsEmpty() const { return hero_skin_id == -1; }
    bool IsZaiLaiYIPing() const { return skill_add_hero_id != -1; }
    bool IsTianXuanZhiRen() const { return skill_add_fettrs_hero_id != -1; }

    bool operator==(const HeroShopVO&) const = default;
};

struct ChallengeLevel {
    int32_t level = 0;
    int32_t last_challenge_time_index = 0;  // frame

    bool operator==(const ChallengeLevel&) const = default;
};

struct SoulBuffVO {
    int32_t soul_buff_index = 0;
    int32_t soul_buff_level = 0;
    int32_t soul_buff_count = 0;

    bool operator==(const SoulBuffVO&) const = default;
};

struct PlayerIngameBuffVO {
    int32_t buff_config_id = 0;
    int32_t caster_smid = 0;
    int32_t trigger_config_id = -1;  // -1: made without a trigger

    bool operator==(const PlayerIngameBuffVO&) const = default;
};

struct PlayerInBattleEquipmentVO {
    int32_t smid = 0;
    int32_t equipment_config_id = 0;
    int32_t hero_config_id = -1;  // the only one who may wear it; -1 everybody
    int32_t equip_index = 0;      // kind; -1 for alchemy
    int32_t strength = 0;
    int32_t agility = 0;
    int32_t intelligence = 0;
    int32_t level = 0;         // quality for alchemy
    int32_t equip_value = -1;  // of alchemy; -1 for everything else

    int32_t sorted_cost() const { return equipment_config_id + level * 1000000; }
    bool IsAlchemyEquip() const { return equip_index == -1 && equip_value != -1; }
};
using Equipment = engine::Shared<const PlayerInBattleEquipmentVO>;

// Equipment panels show the most expensive first.
inline bool SortedEquip(const Equipment& a, const Equipment& b) {
    return a->sorted_cost() != b->sorted_cost() ? a->sorted_cost() > b->sorted_cost() : a->smid < b->smid;
}

// What a dead boss leaves: a row of chances, and the frame in which it came.
struct EquipDropVO {
    int32_t index = 0;
    int32_t init_frame = 0;
};
// For whoever shows items that fall.
struct DropEquipVO {
    int32_t max_level = 0;
    std::vector<int32_t> sm_ids;
};

struct SharePlayerInBattleEquipmentVO {
    Equipment playerInBattleEquipmentVO;
    int32_t share_player_session_id = 0;

    bool operator==(const SharePlayerInBattleEquipmentVO&) const = default;
};

struct ShareHeroVO {
    int32_t share_player_session_id = 0;
    int32_t share_hero_id = 0;   // skin
    int32_t share_herosmid = 0;  // an id of category 2, drawn when the hero is offered

    bool operator==(const ShareHeroVO&) const = default;
};

struct PlayerInBattleAnimaVO {
    int32_t sm_id = 0;
    int32_t config_id = 0;
    int32_t level = 0;
    int32_t index = 0;  // the kind that a place of a formation asks for
    std::vector<int32_t> trigger_type;
    engine::Fixed trigger_value;
    int32_t ditai_index = -1;  // where it lies
};
using Anima = engine::Shared<const PlayerInBattleAnimaVO>;

struct PlayerInBattleMagicFormationVO {
    int32_t sm_id = 0;
    int32_t config_id = 0;
    int32_t level = 0;
    int32_t load_state = 0;  // 1 full, 2 worn by a hero
    std::vector<int32_t> actived_anima_list;
    int32_t trigger_id = -1;  // once it is full, if all its stones fit
    std::vector<Anima> animas;
    const MagicFormationVO* magic_formation_vo = nullptr;

    // Of its own, beside that of its stones.
    bool HasEffect() const { return trigger_id != -1; }
};
using MagicFormation = engine::Shared<const PlayerInBattleMagicFormationVO>;

// What lies on a pad and works on whoever stands there, by the id of its source.
struct PlayerInBattleDiTaiBuffVO {
    struct PlayerInBattleMagicFormationBuffVO {
        int32_t trigger_id = 0;
        int32_t magic_formation_id = 0;
    };
    struct PlayerInBattleAnimaBuffVO {
        std::vector<int32_t> trigger_type;
        engine::Fixed trigger_value;
    };
    int32_t ditai_index = 0;
    tolvi::OrderedMap<int32_t, int32_t> buff_list;  // triggers
    tolvi::OrderedMap<int32_t, PlayerInBattleMagicFormationBuffVO> magic_formation_buff_list;
    tolvi::OrderedMap<int32_t, PlayerInBattleAnimaBuffVO> anima_buff_value_list;
};
using DiTaiBuff = engine::Shared<const PlayerInBattleDiTaiBuffVO>;

}  // namespace game
