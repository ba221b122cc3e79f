/*
 * Settles what follows when an enemy is killed or reaches the end of its path in the modes where
 * two sides fight. The mode picks a table, and the enemy's type and the way it went pick a set of
 * bits from that table. OnEnemyDead then carries out the bits in a fixed order: reward, harm to
 * the base, drop, clone, pay for damage, end of battle. Two counts are kept for each side besides:
 * final bosses that died, which can end the battle, and enemies gone in the current round, which
 * moves the angel modes on.
 */
#include <algorithm>
#include <span>

#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/commands/equipment/equipment_drops.h"
#include "battle/commands/kill_rewards.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/angels/angels_data.h"
#include "battle/modes/angels/angels_events.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/wave_maker.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"

// What follows when an enemy dies, or arrives, where two sides fight.
namespace game {

namespace {

// Each is a bit of its own, so one row can ask for several, and OnEnemyDead tests them one by one.
enum Consequence : uint32_t {
    nothing = 0,
    reward = 1 << 0,
    hurts_base = 1 << 1,
    drop = 1 << 2,
    clone = 1 << 3,  // comes again on the other side, unless it was a clone or was eaten
    pays_for_damage = 1 << 4,
    may_end_battle = 1 << 5,
};
// `arrived` counts if the enemy reached the end of its path, `killed` for every other way to die.
struct DeathRow {
    EnemyType::TYPE type;
    uint32_t arrived;
    uint32_t killed;
};
// An arriving enemy whose type has no row gets `others_arrived`. If it's killed instead, nothing
// follows.
struct DeathRules {
    std::span<const DeathRow> rows;
    uint32_t others_arrived;
};

// A WAVE_BOSS that arrives has 1 | 2 | 4 = 7: it rewards, hurts the base and drops. If it's
// killed, only the drop is left. PVP_CHARGE_BOSS_BASE needs its empty row, since without one it
// would hurt the base on arrival like any type that isn't listed.
constexpr DeathRow battle_rows[] = {
    {EnemyType::NORMAL, reward | hurts_base, clone},
    {EnemyType::EQUIT_CHARGING_BOSS, reward | hurts_base, clone},
    {EnemyType::EQUIT_BOSS, reward | hurts_base, clone},
    {EnemyType::SMELT_EQUIP_BOSS, reward | hurts_base, clone},
    {EnemyType::GOLD_ENEMY, hurts_base, clone},
    {EnemyType::SOUL_BOSS, hurts_base, clone},
    {EnemyType::PVP_CHARGE_BOSS_ATTAKC, reward | hurts_base, nothing},
    {EnemyType::GOLD_BOSS, pays_for_damage, nothing},
    {EnemyType::WAVE_BOSS, reward | hurts_base | drop, drop},
    {EnemyType::FINAL_BOSS_1, hurts_base, may_end_battle},
    {EnemyType::PVP_CHARGE_BOSS_BASE, nothing, nothing},
};
// Nothing is cloned here. Types without a row, such as GOLD_ENEMY, still hurt the base when they
// arrive, through `others_arrived`.
constexpr DeathRow angel_rows[] = {
    {EnemyType::NORMAL, reward | hurts_base, nothing},
    {EnemyType::EQUIT_CHARGING_BOSS, reward | hurts_base, nothing},
    {EnemyType::EQUIT_BOSS, reward | hurts_base, nothing},
    {EnemyType::SMELT_EQUIP_BOSS, reward | hurts_base, nothing},
    {EnemyType::PVP_CHARGE_BOSS_ATTAKC, reward | hurts_base, nothing},
    {EnemyType::GOLD_BOSS, pays_for_damage, nothing},
    {EnemyType::WAVE_BOSS, reward | hurts_base | drop, drop},
};
// No row hurts a base, and neither do types that aren't listed, so arrivals cost no health here. A
// WAVE_BOSS drops only if it's killed.
constexpr DeathRow training_rows[] = {
    {EnemyType::NORMAL, reward, clone},
    {EnemyType::EQUIT_CHARGING_BOSS, reward, clone},
    {EnemyType::EQUIT_BOSS, reward, clone},
    {EnemyType::SMELT_EQUIP_BOSS, reward, clone},
    {EnemyType::PVP_CHARGE_BOSS_ATTAKC, reward, clone},
    {EnemyType::WAVE_BOSS, nothing, drop},
};

// The spans point at the constant tables above, which live as long as the program, so the rules
// can be returned by value.
DeathRules RulesOf(GameMode mode) {
    if (mode == GameMode::pvp_train) return {training_rows, nothing};
    return IsMode(mode, ModeFamily::angels) ? DeathRules{angel_rows, hurts_base}
                                            : DeathRules{battle_rows, hurts_base};
}

uint32_t ConsequencesOf(GameMode mode, int32_t enemy_type, bool has_arrived) {
    const DeathRules rules = RulesOf(mode);
    // The first row of a type wins, so a second one for the same type would have no effect.
    const auto row = std::find_if(rules.rows.begin(), rules.rows.end(),
                                  [&](const DeathRow& one) { return one.type == enemy_type; });
    if (row == rules.rows.end()) return has_arrived ? rules.others_arrived : nothing;
    return has_arrived ? row->arrived : row->killed;
}

void SendClone(const EnemyConfigComponent& enemy, const HpComponentData& health, engine::FixedVec3 place) {
    // An enemy that dies in frame 1000 comes again in frame 1050, with its total health and not
    // what was left of it.
    constexpr int32_t way = 50;  // frames to the other side
    EVENT_DEFINE::PVP_MAKE_SHADOW_CLONE_ENEMY.Raise(
        {.enemy_config_id = enemy.config->config_id,
         .owner_smid = enemy.owner_smid,
         .start_make_index = TimeUtils::GetCurrentTimeIndex() + way,
         .is_blue = enemy.group != EnemyConfigComponent::BLUE_GROUP,
         .total_hp = health.total_hp,
         .dead_pos = place});
}

}  // namespace

void PVPSoldierSystem::OnEnemyDead(const EnemyConfigComponent& enemy, int32_t dead_type) {
    // Comes before the check below, so it happens even for an enemy whose health or transform is
    // gone.
    FuncSoldierAddToRevive(enemy);
    const HpComponentData* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(enemy.smid);
    const UnitTransform* transform =
        ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(enemy.smid);
    // Without both nothing else follows, and the enemy isn't counted in its round either.
    if (!health || !transform) return;
    const engine::FixedVec3 place = transform->Position;
    const bool is_blue = enemy.group == EnemyConfigComponent::BLUE_GROUP;
    const uint32_t consequences =
        ConsequencesOf(start_.game_mode, enemy.enemy_type(), dead_type == SOLDIER_DEAD_TYPE_PATHEND);
    // The owner is entered as the attacker too, whoever struck the last blow.
    if (consequences & reward) {
        InGameShopManager::EnemyDead({.attacker_session_id = enemy.owner_smid,
                                      .enemy_owner_session_id = enemy.owner_smid,
                                      .enemy_smid = enemy.smid,
                                      .enemy_config_id = enemy.config->config_id,
                                      .enemy_type = enemy.enemy_type(),
                                      .is_clone_enemy = enemy.is_clone_enemy(),
                                      .coin = enemy.coin,
                                      .soul = enemy.soul,
                                      .pos = place});
    }
    if (consequences & hurts_base) {
        EVENT_DEFINE::PVP_PLAYER_UNDER_ATTACK_BY_ENEMY.Raise(is_blue, enemy.attack);
    }
    if (consequences & drop) {
        InGameShopManager::DropEquipsByBoss(enemy.owner_smid, {enemy.config->drop_args, enemy.init_frame},
                                            place);
    }
    const bool was_eaten = dead_type == SOLDIER_DEAD_TYPE_SOULEATE && start_.game_mode != GameMode::pvp_train;
    // A clone's own death ends here, otherwise one enemy would go back and forth between the sides
    // without end. The `dead_type` in the health data is separate from the argument and has to be
    // 0 as well.
    if ((consequences & clone) && !was_eaten && !enemy.is_clone_enemy() && health->dead_type == 0) {
        SendClone(enemy, *health, place);
    }
    if (consequences & pays_for_damage) gold_bosses.GoodBossDead(enemy, *health);
    if (consequences & may_end_battle) FinalBossDead(is_blue);
    // Counts kills and arrivals alike, whatever the table says.
    if (IsMode(start_.game_mode, ModeFamily::angels)) CountInRound(is_blue);
}

void PVPSoldierSystem::CountInRound(bool is_blue) {
    const WaveMaker* waves = WaveMaker::Of(start_.game_mode);
    int32_t& gone = gone_in_round_[is_blue];
    // With 10 enemies in a round, nine calls return here and the tenth goes on, sets the count
    // back to 0 and raises the event for its side. In a mode without waves nothing is counted.
    if (!waves || ++gone < waves->EnemiesOfRound(is_blue)) return;
    gone = 0;
    EVENT_DEFINE::ANGLE_AND_DEMON_UPDATE_GAME_STATE.Raise(
        static_cast<int32_t>(is_blue ? AngleAndDemonState::Blue_Attack : AngleAndDemonState::Red_Attack));
}

// The side whose players have killed half of all has won.
void PVPSoldierSystem::FinalBossDead(bool is_blue) {
    const int32_t dead = is_blue ? ++pvp_blue_boss_dead_count_ : ++pvp_red_boss_dead_count_;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    BaseGameDataInBattleManager* rules = BaseGameDataInBattleManager::Of(start_.game_mode);
    // Whole division: with 4 players the second dead boss of a side ends the battle, with 2 or 3
    // players the first one does.
    if (players && rules && dead >= players->GetInGamePlayerCount() / 2) rules->Gameover(is_blue);
}

}  // namespace game
