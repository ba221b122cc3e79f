#pragma once

#include <cstdint>
#include <string_view>

#include "base/singleton.h"
#include "battle/units/unit_records.h"
#include "engine/core/pool.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed_vector.h"

namespace game {

struct EnemyVO;

struct MakeEnemyDoorData;

// An enemy to be made. What a mode does not say stays as it is here.
struct EnemySpawn {
    // It comes now, by the paths of this door. Doors with several loops send their enemies along them in
    // turn.
    void ComeThrough(const MakeEnemyDoorData& door, const EnemyVO& enemy, int32_t turn);

    const EnemyVO* config = nullptr;
    int32_t owner_session_id = 0;  // on whose side it walks
    uint8_t group = EnemyConfigComponent::BLUE_GROUP;
    int32_t init_frame = 0;
    int32_t wave_group_count = 0;
    int32_t door_index = 0;

    engine::FixedVec3 start_pos;
    engine::FixedVec3 forward;
    std::string_view once_path_id = "empty";
    std::string_view loop_path_id = "empty";
    engine::Fixed dist;  // already walked
    bool is_loop_move = false;

    int32_t player_count = 0;      // makes it stronger; 0 leaves it as it is
    engine::BigInt total_hp = -1;  // -1: what its row and the players make of it
    engine::BigInt hp = -1;        // -1: all of it
    engine::BigInt init_shield;
    bool has_key_enemy_triggers = false;  // what the owner's perks do to such enemies
    bool has_time_limit = true;           // where it is a boss that must die in time

    int32_t smid = -1;             // -1: a new id
    engine::Fixed armor = -1;      // -1: that of its row
    bool is_shadow_enemy = false;  // of one that has died on the other side: worth nothing
    bool has_reward = true;
    bool has_body = true;         // else nobody finds it, until it gets one
    int32_t last_frame = -1;      // of its life; -1: what its row says
    int32_t soul_boss_index = 0;  // which boss it is, among all of the battle
    int32_t atk_charge_max = 0;   // of a boss that was charged: how often, and which one it is
    int32_t atk_charge_index = 0;

    // How it looks.
    bool is_seen = true;
    std::string_view prefab;  // empty: the model of its row
    int32_t animation_index = 0;
    engine::Fixed scale = 1;
    engine::Fixed shadow_scale = 1;
};

// A fighter that a hero summons, with what the hero adds to its record. Parts are of one.
struct SummonSpawn {
    int32_t owner_session_id = 0;
    int32_t summon_hero_smid = 0;
    int32_t fellow_target_smid = 0;  // the hero whom it follows
    int32_t summon_index = 0;        // among those of one call
    int32_t target_smid = -1;        // whom it goes for first
    std::string_view prefab_key;
    std::string_view config_id;
    engine::FixedVec3 start_pos;
    engine::FixedVec3 forward;
    int32_t animation_index = 0;

    int32_t init_frame = 0;
    int32_t add_life_time = 0;                   // frames
    engine::Fixed add_duartion_time_percentage;  // a part
    engine::Fixed critical_percent;
    engine::Fixed critical_damage_percentage;
    engine::Fixed move_speed_add_percent;    // a part
    engine::Fixed attack_speed_add_percent;  // a part
    engine::Fixed attack_range_add;
    engine::BigInt damage;
};

// For whoever shows a new enemy.
struct CreateEnemyPrefab {
    int32_t solider_smid = 0;
    engine::PoolString config_id;
    engine::PoolString prefab_key;
    engine::FixedVec3 start_pos;
    engine::FixedVec3 forward;
    int32_t animation_index = 0;
    float scale = 1;
    float shadow_scale = 1;
    bool is_black = false;  // a shadow of another one
    int32_t once_path_id = 0;
    int32_t loop_path_id = 0;
    float dist = 0;
    bool is_move_loop = false;
};

struct CreateSummonSoilderPrefab {
    int32_t summon_soilder_smid = 0;
    engine::PoolString prefab_key;
    engine::FixedVec3 start_pos;
    engine::FixedVec3 forward;
    int32_t animation_index = 0;
    engine::Fixed scale = 1;
};

// Makes all units but the heroes. Each takes one id; when the call comes back, its records, its body and its
// triggers are there. It acts from the next tick on.
class InstantiateEcsManager : public tolvi::WorldSingleton<InstantiateEcsManager> {
  public:
    // For the modes in which enemies walk along paths to the players' base. -1 when the battle has no such
    // enemy.
    int32_t InstantiateGVEEnemy(const EnemySpawn& spawn);
    // One that appears on its path, as far from the door as `dist` says.
    int32_t InstantiateGVEReviveEnemy(EnemySpawn spawn);
    // Nobody sees it, and it is worth nothing: it carries the triggers of something on the map.
    int32_t InstantiateVirtualEnemy(EnemySpawn spawn);
    // The same in a raid: whoever follows its bosses and clones hears of them at once. Those that only its
    // scene shows stay unseen.
    int32_t InstantiateRaidEnemy(EnemySpawn spawn, int32_t door_group_index);
    // For the modes in which a city is besieged.
    int32_t InstantiateBSYZEnemy(const EnemySpawn& spawn);
    int32_t InstantiateJSKPEnemy(const EnemySpawn& spawn);
    int32_t InstantiateJSKPReviveEnemy(EnemySpawn spawn);
    // For the modes in which two sides fight, and enemies follow behaviour trees.
    int32_t InstantiatePVPEnemy(const EnemySpawn& spawn);
    // One of a wave. The boss that charges others cannot be hit before it stands in its place.
    int32_t InstantiateRandomPVPEnemy(EnemySpawn spawn);
    // One that such a boss has sent to the other side.
    int32_t InstantiateChargingBOSS(EnemySpawn spawn);
    // Answers the last frame of its life.
    int32_t SummonSoilder(const SummonSpawn& spawn);
};

}  // namespace game
