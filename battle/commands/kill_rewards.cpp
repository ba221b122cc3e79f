#include "battle/commands/kill_rewards.h"

#include <algorithm>

#include "base/string_data.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/unit_events.h"
#include "battle/commands/actor.h"
#include "battle/commands/equipment/alchemy.h"
#include "battle/commands/equipment/equipment_drops.h"
#include "battle/commands/equipment/magic_formations.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/wave_events.h"
#include "battle/players/gve_players.h"
#include "battle/players/player_events.h"
#include "battle/players/raid_players.h"
#include "battle/raid/raid_events.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/units/unit_records.h"
#include "config/constants/shared_events.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/records/enemies.h"

// What a dead enemy is worth.
namespace game {

using engine::BigInt;
using engine::Fixed;

namespace {

constexpr Fixed owner_part = 85;  // %, when somebody else killed the enemy

void TellHero(const EnemyKill& kill, Fixed gold) {
    EVENT_DEFINE::ENEMY_DEAD_CALL_BACK(kill.hero_smid)
        .Raise(kill.enemy_smid, kill.enemy_type, gold.ToInt(), kill.soul);
}

// How many times its gold an own kill brings.
Fixed GoldFactor(const PlayerInGameVO& player, int32_t enemy_type) {
    Fixed factor = 1;
    if (player.gold_tower_level >= 0) {
        factor += FieldOf(ShopConfigManager::Instance().GetGoldTowerVOByLevel(player.gold_tower_level),
                          &GoldTowerVO::gold_addition);
    }
    factor += player.GetVipPrivilegeValue(VIP_PRIVILEGE_TYPE::KILL_ENEMY_ADD_GOLD).value_or(0);
    factor += player.GetTitleEffectValue(TitleEffectType::enemy_dead_gold_addition);
    if (enemy_type == EnemyType::GOLD_ENEMY) {
        factor += player.GetTitleEffectValue(TitleEffectType::gold_enemy_gold_addition);
    }
    return factor + player.GetBuffValue(TriggerBuffType::enemy_dead_gold_addition) / 100;
}

void ShowOwnKill(const EnemyKill& kill, Fixed gold) {
    const BattleSettingManager& settings = BattleSettingManager::Instance();
    if (gold > 0 && settings.GetIsHasEffect()) {
        ShowLive(EVENT_DEFINE::EFFECT_SOLDIER_SELF, "fx/battle/coin.prefab", kill.enemy_smid, Fixed(2));
    }
    Show(EVENT_DEFINE::RESOURCE_TIPS_INFO, gold, kill.pos);
    if (EnemyType::IsBoss(kill.enemy_type) && kill.hero_smid != -1 && settings.GetIsAllianceMessage()) {
        Show(EVENT_DEFINE::HERO_ALLIANCE_MESSAGE, kill.hero_smid,
             static_cast<int32_t>(DIALOG_TYPE::KILL_BOSS));
    }
    if (const EnemyVO* enemy = BattleConfigManager::Instance().GetEnemyDataByID(kill.enemy_config_id)) {
        ShowLive(EVENT_DEFINE::EVENT_ENEMY_DEAD_SOUND, enemy->prefab);
    }
}

void PayOwnKill(const Actor& attacker, const EnemyKill& kill) {
    const Fixed gold = kill.coin * GoldFactor(*attacker.vo, kill.enemy_type);
    attacker.vo->CheckGoldTower();
    attacker.vo->SetGold(attacker.vo->gold() + gold);
    TellHero(kill, kill.coin);
    StatisticsManager::Instance().AddHeroGold(attacker.session_id, kill.hero_smid, gold.ToInt());
    attacker.Refresh();
    if (attacker.IsLocal()) ShowOwnKill(kill, gold);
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
    if (attacker.IsLocal()) {
        Show(EVENT_DEFINE::RESOURCE_TIPS_INFO, of_attacker, kill.pos);
    } else if (owner.IsLocal()) {
        Show(EVENT_DEFINE::BATTLE_TIP_INFO, tolvi::StringData::Instance().GetString("ROB_ENEMY"),
             attacker.vo->is_blue_team, 0);
    }
}

// A kill by somebody without the card counts for what the card would have brought its owner.
void CountForPreview(const Actor& attacker, const Actor& owner, const EnemyKill& kill) {
    auto* gve_player = dynamic_cast<GvePlayerInGameVO*>(owner.vo);
    if (gve_player && !attacker.vo->GetVipPrivilegeValue(VIP_PRIVILEGE_TYPE::KILL_ENEMY_ADD_GOLD)) {
        gve_player->UpdateVipResourcePreviewByEnemyDead(kill.coin);
    }
}

// In a raid such a boss leaves the colour with which others can be hurt.
void TakeColour(const Actor& owner, RaidPlayerInGameVO& raider) {
    raider.player_color = RaidPlayerColor::BLACK;
    if (!owner.IsLocal()) return;
    ShowLive(EVENT_DEFINE::TIPS, tolvi::StringData::Instance().GetString("SYSTEM_TIPS_1510"));
    Show(EVENT_DEFINE::RAID_UPATE_DISPEL_ITEM);
}

// The drops of a boss are for the player on whose side it walked.
void DropFromBoss(const Actor& owner, const EnemyKill& kill) {
    switch (kill.enemy_type) {
        case EnemyType::EQUIT_CHARGING_BOSS: {
            const int32_t count =
                owner.vo->IsInBuffChance(TriggerBuffType::add_equip_challenge_drop_equipment_count) ? 2 : 1;
            if (owner.vo->IsInBuffChance(TriggerBuffType::equip_challenge_can_drop_exclusive_equipment)) {
                return InGameShopManager::EquipBossDropEquipByItemLevel(owner.session_id, 5, kill.pos, count);
            }
            return InGameShopManager::EquipBossDropEquip(owner.session_id, kill.enemy_config_id, kill.pos,
                                                         count);
        }
        case EnemyType::EQUIT_BOSS:
            return InGameShopManager::EquipBossDropEquip(owner.session_id, kill.enemy_config_id, kill.pos, 1);
        case EnemyType::SMELT_EQUIP_BOSS:
            return InGameShopManager::SmeltBossDropEquip(owner.session_id, kill.enemy_config_id, kill.pos);
        case EnemyType::ALCHEMY_EQUIP_BOSS:
            if (auto* raider = dynamic_cast<RaidPlayerInGameVO*>(owner.vo)) return TakeColour(owner, *raider);
            if (IsMode(owner.vo->game_mode, ModeFamily::gve)) {
                if (owner.vo->game_mode == GameMode::tutorial) return;
                return InGameShopManager::AlchemyEquipBossDropAnima(owner.session_id, kill.enemy_config_id,
                                                                    kill.pos);
            }
            return InGameShopManager::AlchemyEquipBossDropEquip(owner.session_id, kill.enemy_config_id,
                                                                kill.pos);
        case EnemyType::LIMITED_TIME_BOSS:
            return EVENT_DEFINE::LIMITED_TIME_ENEMY_UPDATE.Raise(kill.enemy_smid, -1, owner.session_id);
        default:
            return;
    }
}

// From ten-thousandths for each hundred of damage.
Fixed BossReward(const BigInt& damage, const BigInt& per_damage, int64_t limit) {
    const BigInt reward = damage / 100 * per_damage / 10000;
    constexpr int64_t most = 2147483647;  // more than anybody may have
    return static_cast<int32_t>(std::min<BigInt>(reward, std::clamp<int64_t>(limit, 0, most)).ToLong());
}

}  // namespace

// A clone is worth souls only.
void InGameShopManager::EnemyDead(const EnemyKill& kill) {
    const Actor attacker(kill.attacker_session_id), owner(kill.enemy_owner_session_id);
    if (!attacker || !owner) return;
    const bool pays = !IsMode(owner.vo->game_mode, ModeFamily::jskp);
    if (pays) {
        attacker.vo->SetSoul(attacker.vo->soul() + kill.soul);
        CountForPreview(attacker, owner, kill);
    }
    if (pays && !kill.is_clone_enemy) {
        if (attacker.session_id == owner.session_id) {
            PayOwnKill(attacker, kill);
        } else {
            ShareGold(attacker, owner, kill);
        }
    }
    if (!kill.is_clone_enemy) DropFromBoss(owner, kill);
    StatisticsManager::Instance().AddKillCount(attacker.session_id, kill.enemy_smid, kill.enemy_type);
}

void InGameShopManager::AddGoldBossRes(int32_t session_id, std::string_view enemy_id, const BigInt& damage,
                                       int32_t place) {
    const Actor actor(session_id);
    const GoldBossInfo* boss = BattleConfigManager::Instance().GetGoldBossInfo(enemy_id);
    if (!actor || !boss) return;
    const int64_t more_gold = actor.vo->GetBuffValue(TriggerBuffType::add_charge_enemy_gold_limit).ToLong();
    const Fixed gold = BossReward(damage, boss->per_damage_to_gold, boss->gold_limit + more_gold);
    const Fixed soul = BossReward(damage, boss->per_damage_to_soul, boss->soul_limit);
    const auto tell = [&](std::string_view text, Fixed reward) {
        Show(EVENT_DEFINE::BATTLE_TIP_ADD_GOLD_BOSS_RES, place, actor.vo->name, std::string(text), damage,
             reward, actor.vo->is_blue_team);
    };
    if (gold > 0) {
        actor.vo->SetGold(actor.vo->gold() + gold);
        tell("GOLD_RANKING", gold);
    }
    if (soul > 0) {
        actor.vo->SetSoul(actor.vo->soul() + soul);
        tell("SOUL_RANKING", soul);
    }
    ShowLive(EVENT_DEFINE::GOLD_HURT_RANK, damage, gold, session_id);
    actor.Refresh();
    Show(EVENT_DEFINE::GOLD_BOSS_DEAD);
    StatisticsManager::Instance().ClearGoldBossDamage(session_id);
}

}  // namespace game
