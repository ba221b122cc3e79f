#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/commands/actor.h"
#include "battle/commands/in_game_shop_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/records/enemies.h"

// What a dead enemy is worth.
namespace game {

using engine::Fixed;

namespace {

constexpr Fixed owner_part = 85;  // %, when somebody else killed the enemy

void TellHero(const EnemyKill& kill, Fixed gold) {
    tolvi::GameEventManager::Instance().DispatchEvent(engine::Concat("ENEMY_DEAD_CALL_BACK", kill.hero_smid),
                                                      kill.enemy_smid, kill.enemy_type, gold.ToInt(),
                                                      kill.soul);
}

void PayOwnKill(const Actor& attacker, const EnemyKill& kill) {
    Fixed more;
    BuffManagerV2::Instance().GetBuffValue(attacker.session_id, TriggerBuffType::enemy_dead_gold_addition,
                                           more);
    const Fixed gold = kill.coin * (1 + more / 100);
    attacker.vo->SetGold(attacker.vo->gold() + gold);
    TellHero(kill, kill.coin);
    StatisticsManager::Instance().AddHeroGold(attacker.session_id, kill.hero_smid, gold.ToInt());
    attacker.Refresh();
    if (!attacker.IsLocal()) return;
    if (BattleSettingManager::Instance().GetIsHasEffect()) {
        Show("EFFECT_SOLDIER_SELF", "fx/battle/coin.prefab", kill.enemy_smid, Fixed(2));
    }
    Show("RESOURCE_TIPS_INFO", Fixed(kill.coin), kill.pos);
    if (const EnemyVO* enemy = BattleConfigManager::Instance().GetEnemyDataByID(kill.enemy_config_id)) {
        ShowLive("EVENT_ENEMY_DEAD_SOUND", enemy->prefab);
    }
}

void ShareGold(const Actor& attacker, const Actor& owner, const EnemyKill& kill) {
    const Fixed of_owner = kill.coin * owner_part / 100;
    const Fixed of_attacker = kill.coin - of_owner;
    owner.vo->SetGold(owner.vo->gold() + of_owner);
    attacker.vo->SetGold(attacker.vo->gold() + of_attacker);
    TellHero(kill, of_attacker);
    StatisticsManager::Instance().AddHeroGold(attacker.session_id, kill.hero_smid, of_attacker.ToInt());
    attacker.Refresh();
    owner.Refresh();
    if (attacker.IsLocal()) Show("RESOURCE_TIPS_INFO", of_attacker, kill.pos);
}

}  // namespace

// A clone is worth no gold.
void InGameShopManager::EnemyDead(const EnemyKill& kill) {
    const Actor attacker(kill.attacker_session_id), owner(kill.enemy_owner_session_id);
    if (!attacker || !owner) return;
    attacker.vo->SetSoul(attacker.vo->soul() + kill.soul);
    if (!kill.is_clone_enemy) {
        if (attacker.session_id == owner.session_id) {
            PayOwnKill(attacker, kill);
        } else {
            ShareGold(attacker, owner, kill);
        }
        if (kill.enemy_type == EnemyType::LIMITED_TIME_BOSS) {
            battle_events::LIMITED_TIME_ENEMY_UPDATE.Raise(kill.enemy_smid, -1, owner.session_id);
        }
    }
    StatisticsManager::Instance().AddKillCount(attacker.session_id, kill.enemy_smid, kill.enemy_type);
}

}  // namespace game
