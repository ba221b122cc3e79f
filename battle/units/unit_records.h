#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "base/cell.h"
#include "engine/core/pool.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed_vector.h"

namespace game {

struct EnemyVO;
struct SummonSoliderConfigData;

// A unit is a set of plain records, one in each table, that share its id. What changes during a battle is a
// Cell: screens read it meanwhile.

// The kind of an enemy and, in a bit of its own, whether it is a clone.
struct EnemyType {
    enum TYPE : int32_t {
        NORMAL = 0,
        GOLD_ENEMY = 1,
        NORMAL_BOSS = 2,
        GOLD_BOSS = 3,
        WAVE_BOSS = 4,
        FINAL_BOSS_1 = 5,
        SOUL_BOSS = 6,
        EQUIT_CHARGING_BOSS = 7,
        EQUIT_BOSS = 8,
        RANDOM_BOSS = 9,
        SMELT_EQUIP_BOSS = 10,
        ALCHEMY_EQUIP_BOSS = 11,
        PVP_CHARGE_BOSS_BASE = 12,
        PVP_CHARGE_BOSS_ATTAKC = 13,
        SUMMON_NORMAL = 14,
        VIRTUAL_ENEMY = 15,
        FINAL_DAMAGE_ENEMY = 16,
        LIMITED_TIME_BOSS = 18,
        CANNON_READY_BOSS = 19,
        PHASE_3_BOSS = 20,
        PHASE_3_BOSS_CLONE = 21,
        FINAL_BOSS_2 = 22,
        count,
        CLONE_ENEMY = 1 << 17,
    };

    static bool IsBoss(int32_t type);

    int32_t type_bit = NORMAL;

    int32_t enemy_type() const { return type_bit & 0xFF; }
    bool is_clone_enemy() const { return (type_bit & CLONE_ENEMY) != 0; }
};

// What a battle takes from an enemy's row. The speed-up of a room changes the speed, so units share these and
// not the rows.
struct EnemyConfigData {
    std::string config_id;
    engine::BigInt hp;
    int32_t life_time = 0;  // frames; -1 for ever
    int32_t armor = 0;
    int32_t coin = 0;
    int32_t move_speed = 0;  // hundredths of a map unit a second
    engine::Fixed size;
    int32_t move_type = 0;
    int32_t control_protect_time = 0;
    int32_t resist_c_time = 0;
    int32_t drop_args = 0;
    std::string prefab;
    int32_t immunity_damage_style = 0;
    int32_t level = 0;

    EnemyConfigData() = default;
    explicit EnemyConfigData(const EnemyVO& enemy);
};

struct UnitTransform {
    tolvi::Cell<engine::FixedVec3> Position;
    tolvi::Cell<engine::FixedVec3> Forward;
    tolvi::Cell<engine::FixedVec3> Scale;

    // The place on the ground.
    engine::FixedVec2 Position2D() const { return Position.Get().XZ(); }
    // A facing of nearly no length changes nothing.
    void SetValue(engine::FixedVec3 position, engine::FixedVec3 forward);
    void SetValue(engine::FixedVec3 position, engine::FixedVec3 forward, engine::FixedVec3 scale);
};

// What a unit looks like. Without one nobody sees it: some enemies are there for the rules alone.
struct UnitLook {
    engine::PoolString prefab_key;  // its model
    float scale = 1;
    float shadow_scale = 1;
    bool is_black = false;  // a shadow of another one
};

// What stays the same for the whole life of an enemy.
struct EnemyConfigComponent : EnemyType {
    static constexpr uint8_t BLUE_GROUP = 1;
    static constexpr uint8_t RED_GROUP = 2;

    int32_t smid = 0;
    int32_t owner_smid = 0;  // session id of the player on whose side it walks
    int32_t init_frame = 0;
    int32_t coin = 0;
    int32_t soul = 0;
    int32_t pop = 0;
    int32_t attack = 0;
    int32_t damage_summon = 0;
    int32_t lable_bit = 0;
    uint8_t group = 0;  // sides
    int32_t behavior_id = 0;
    engine::PoolVector<int32_t> skill_id;
    std::shared_ptr<const EnemyConfigData> config;  // never null in the table
    int32_t once_paths_config_id = 0;               // -1 none
    int32_t loop_paths_config_id = 0;               // -1 none
    int32_t door_index = 0;
    int32_t bucket_id = 0;
    int32_t soul_boss_index = 0;
    int32_t wave_group_count = 0;
};

struct HpComponentData : EnemyType {
    tolvi::Cell<engine::BigInt> hp;
    tolvi::Cell<engine::BigInt> total_hp;
    tolvi::Cell<int32_t> dead_type = 0;
    tolvi::Cell<engine::Fixed> armor;
    tolvi::Cell<engine::BigInt> shield;
    tolvi::Cell<engine::BigInt> total_shield;
};

// What walking enemies of all modes have in common.
struct SoliderData : EnemyType {
    enum class State : int32_t { IDLE = 0, MOVE = 1, DIZZY = 2, ATTACK = 3, ENTER = 99 };
    enum class Animation : int32_t {
        MOVE = 0,
        DEAD = 1,
        IDLE = 2,
        DIZZY = 3,
        ATTACK = 4,
        SOLIDER_IN_SCENE = 8,
    };

    int32_t smid = 0;
    tolvi::Cell<engine::Fixed> move_speed;
    tolvi::Cell<engine::Fixed> dist;         // walked so far
    tolvi::Cell<bool> is_loop_move = false;  // past the end of its first path
    tolvi::Cell<engine::Fixed> speed_precent;
    int32_t be_control_time = 0;
    bool is_resist_control = false;
    tolvi::Cell<bool> is_dizzy = false;
    tolvi::Cell<engine::Fixed> slow_speed_value;
    tolvi::Cell<engine::Fixed> add_speed_value;
    bool is_can_move = false;
    bool add_to_revive = false;
    int32_t revive_time = 0;  // frames
    int32_t revive_hp_percent = 0;
    int32_t enemy_summon_id = 0;
    tolvi::Cell<bool> is_force_use_logic_pos = false;
    bool is_will_remove_dead = false;
    tolvi::Cell<int32_t> graph_state = 0;  // of ECSDataManager
    tolvi::Cell<engine::FixedVec3> drop_dir;
    int32_t destory_time = 0;  // frame; -1 never
};

struct GVESoliderData : SoliderData {
    tolvi::Cell<State> state = State::IDLE;
    int32_t start_attack_frame = 0;
};

struct PVPSoliderData : SoliderData {
    bool is_begin_dizzy = false;
    tolvi::Cell<engine::Fixed> jump_time;
    tolvi::Cell<engine::FixedVec3> jump_start;
    tolvi::Cell<engine::FixedVec3> jump_end;
    tolvi::Cell<engine::Fixed> jump_height;
    tolvi::Cell<int32_t> atk_charge_max = 0;
    tolvi::Cell<int32_t> atk_charge_index = 0;
    int32_t charge_jump_index = 0;
};

struct SummonSoliderData {
    int32_t smid = 0;
    int32_t summon_index = 0;
    tolvi::Cell<int32_t> move_target_smid = 0;
    tolvi::Cell<int32_t> attack_target_smid = 0;
    tolvi::Cell<int32_t> dead_frame = 0;
    tolvi::Cell<int32_t> state = 0;
    tolvi::Cell<engine::Fixed> move_speed;
    int32_t attack_speed_frame = 0;
    engine::Fixed attack_range;
    int32_t start_attack_frame = 0;
    int32_t init_time = 0;
    bool is_attacked = false;
    engine::Fixed critical_percent;
    engine::Fixed critical_damage_percentage;
    engine::BigInt damage;
    std::span<const int32_t> skill_id;  // of its row
    tolvi::Cell<engine::BigInt> hp;
    tolvi::Cell<engine::BigInt> total_hp;
};

struct SummonSoliderConfigComponent {
    int32_t smid = 0;
    int32_t owner_session_id = 0;
    int32_t fellow_hero_target_smid = 0;
    int32_t summon_hero_smid = 0;
    int32_t hero_level = 0;
    engine::FixedVec2 watch_pos2d;
    engine::Fixed watch_range_squared;
    const SummonSoliderConfigData* config = nullptr;
    int32_t bucket_id = 0;
    int32_t behavior_id = 0;
};

}  // namespace game
