#include "battle/triggers/trigger_properties.h"

#include <algorithm>
#include <set>
#include <vector>

#include "battle/combat/attack/attack_commond_utils.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/soldier_system.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/records/heroes.h"

namespace game {

namespace {

using IntList = tolvi::FixedArray<int32_t>;
using Bonds = std::set<std::string>;

template <class Record, class Read>
TriggerValue Of(const Record* record, const Read& read) {
    return record ? TriggerValue(read(*record)) : TriggerValue();
}

IntList Sorted(const BasicHero::EnemyIds& ids) {
    return IntList(std::vector<int32_t>(ids.begin(), ids.end()));
}

int32_t CountActive(const BasicHero& hero, const Bonds& active) {
    const std::vector<std::string>& bonds = hero.heroConfigData->fetters_id;
    return static_cast<int32_t>(std::count_if(
        bonds.begin(), bonds.end(), [&](const std::string& bond) { return active.contains(bond); }));
}

// All heroes of the player who belong to an active bond.
IntList HeroesInBonds(const PlayerInGameVO& player) {
    const auto active = player.all_ready_fetter_list.Get();
    return player.heroInBattleSMID.GetReadOnlyArray().FindFixedAll([&](int32_t smid) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        return hero && hero->heroConfigData && CountActive(*hero, *active) > 0;
    });
}

IntList EquipmentOf(const BasicHero& hero) {
    std::vector<int32_t> ids;
    for (const Equipment& equipment : hero.equipment_backpack.GetReadOnlyArray()) {
        ids.push_back(equipment->equipment_config_id);
    }
    return IntList(ids);
}

// What only the battle's own thread may read.
TriggerValue ChangingValueOf(const BasicHero& hero, TriggerPropertyHero type) {
    switch (type) {
        case TriggerPropertyHero::ATTACK_COUNT:
            return hero.attack_count;
        case TriggerPropertyHero::NORMAL_RANGE_ENEMY_ARRAY:
            return Sorted(hero.attack_enemy_targets);
        case TriggerPropertyHero::SKILL_RANGE_ENEMY_ARRAY:
            return Sorted(hero.skill_enemy_targets);
        case TriggerPropertyHero::CURRENT_TARGET_ENEMY:
            return hero.firstAttackEnemyTarget();
        case TriggerPropertyHero::SKILL_TARGET_POS:
            return hero.hand_skill_target_pos.XZ();
        default:
            return {};
    }
}

TriggerValue BondValueOf(const BasicHero& hero, TriggerPropertyHero type) {
    const PlayerInGameVO* owner = PlayerInGameManager::GetPlayer(hero.player_session_id);
    if (!owner) return {};
    if (type == TriggerPropertyHero::FETTER_IN_HERO_ARRAY) return HeroesInBonds(*owner);
    return hero.heroConfigData ? CountActive(hero, *owner->all_ready_fetter_list.Get()) : 0;
}

TriggerValue ConfigValueOf(const HeroDataVO& config, TriggerPropertyHero type) {
    switch (type) {
        case TriggerPropertyHero::HERO_LABEL:
            return config.hero_style;
        case TriggerPropertyHero::ATTACK_TYPE:
            return NormalAttackBits(config.attack_type);
        case TriggerPropertyHero::COLOR:
            return config.colour;
        default:
            return config.hero_config_id;
    }
}

}  // namespace

int32_t NormalAttackBits(int32_t attack_type) {
    using Utils = AttackCommondUtils;
    const bool is_physic = attack_type == 0 || attack_type == 1;
    const bool is_near = attack_type % 2 == 0;
    return (is_physic ? Utils::TYPE::PHYSIC : Utils::TYPE::MAGIC) | Utils::ACTION_TYPE::NORMAL |
           (is_near ? Utils::ACTION_MODE::NEAR : Utils::ACTION_MODE::FAR);
}

SoliderData* FindSoldier(int32_t enemy_smid, GameMode game_mode) {
    // Triggers don't see how far besiegers have come.
    const SoldierSystem* soldiers =
        IsMode(game_mode, ModeFamily::bsyz) ? nullptr : SoldierSystem::Of(game_mode);
    return soldiers ? soldiers->FindData(enemy_smid) : nullptr;
}

tolvi::Cell<int32_t>* FindDuelHp(const PlayerInGameVO& player) {
    BaseGameDataInBattleManager* battle = IsMode(player.game_mode, ModeFamily::pvp)
                                              ? BaseGameDataInBattleManager::Of(player.game_mode)
                                              : nullptr;
    return battle && battle->init_finish() ? battle->SideHp(player.is_blue_team) : nullptr;
}

int32_t CurrentBattleWave(GameMode game_mode) {
    constexpr uint32_t families_with_waves =
        ModeFamily::pvp | ModeFamily::gve | ModeFamily::endless | ModeFamily::raid;
    if (!IsMode(game_mode, families_with_waves)) return 0;
    const BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(game_mode);
    return battle && battle->init_finish() ? battle->current_wave() : 0;
}

TriggerValue GetPropertyEnemy(int32_t enemy_smid, TriggerPropertyEnemy type, GameMode game_mode) {
    if (enemy_smid == -1) return {};
    const ECSDataManager& units = ECSDataManager::Instance();
    const auto from_config = [&](const auto& read) {
        return Of(units.soliderConfigDataDict.TryGetRefValue(enemy_smid), read);
    };
    const auto from_health = [&](const auto& read) {
        return Of(units.soliderHpDataDict.TryGetRefValue(enemy_smid), read);
    };
    using Config = EnemyConfigComponent;
    using Health = HpComponentData;
    switch (type) {
        case TriggerPropertyEnemy::ENEMY_ID:
            return enemy_smid;
        case TriggerPropertyEnemy::TYPE:
            return from_config([](const Config& config) { return config.enemy_type(); });
        case TriggerPropertyEnemy::OWNER_PLAYER_SESSION_ID:
            return from_config([](const Config& config) { return config.owner_smid; });
        case TriggerPropertyEnemy::DOOR_INDEX:
            return from_config([](const Config& config) { return config.door_index; });
        case TriggerPropertyEnemy::CONFIG_ID:
            return from_config([](const Config& config) { return config.config->config_id; });
        case TriggerPropertyEnemy::ENEMY_LABEL:
            return from_config([](const Config& config) { return config.lable_bit; });
        case TriggerPropertyEnemy::ENEMY_LEVEL:
            return from_config([](const Config& config) { return config.config->level; });
        case TriggerPropertyEnemy::CURRENT_LIFE:
            return from_health([](const Health& health) { return health.hp.Get(); });
        case TriggerPropertyEnemy::TOTAL_HP:
            return from_health([](const Health& health) { return health.total_hp.Get(); });
        case TriggerPropertyEnemy::SHIELD:
            return from_health([](const Health& health) { return health.shield.Get(); });
        case TriggerPropertyEnemy::ARMOUR:
            return from_health([](const Health& health) { return health.armor.Get(); });
        case TriggerPropertyEnemy::POS_TYPE:
            return Of(units.unitTransformDataDict.TryGetRefValue(enemy_smid),
                      [](const UnitTransform& transform) { return transform.Position2D(); });
        case TriggerPropertyEnemy::DIST:
            return Of(FindSoldier(enemy_smid, game_mode),
                      [](const SoliderData& soldier) { return soldier.dist.Get(); });
        case TriggerPropertyEnemy::IS_LOOP_MOVE:
            if (IsMode(game_mode, ModeFamily::versus | ModeFamily::jskp)) return false;
            return Of(FindSoldier(enemy_smid, game_mode),
                      [](const SoliderData& soldier) { return soldier.is_loop_move.Get(); });
    }
    return {};
}

TriggerValue GetPropertyHero(int32_t hero_smid, TriggerPropertyHero type, int32_t session_id,
                             bool is_preview) {
    if (type == TriggerPropertyHero::PLAYER_SESSION_ID) return session_id;
    if (type == TriggerPropertyHero::SMID) return hero_smid;
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    if (!hero) return {};
    switch (type) {
        case TriggerPropertyHero::SMID:
        case TriggerPropertyHero::PLAYER_SESSION_ID:
            break;
        case TriggerPropertyHero::ATTACK_DAMAGE:
            return hero->basic_attack();
        case TriggerPropertyHero::STRENGTH:
            return hero->strength.Get();
        case TriggerPropertyHero::AGILITY:
            return hero->agility.Get();
        case TriggerPropertyHero::INTELLIGENCE:
            return hero->intelligence.Get();
        case TriggerPropertyHero::HERO_LABEL:
        case TriggerPropertyHero::ATTACK_TYPE:
        case TriggerPropertyHero::COLOR:
        case TriggerPropertyHero::CONFIG_ID:
            return hero->heroConfigData ? ConfigValueOf(*hero->heroConfigData, type) : TriggerValue();
        case TriggerPropertyHero::LEVEL:
            return hero->level;
        case TriggerPropertyHero::POS_TYPE:
            return hero->hero_2dpos();
        case TriggerPropertyHero::ATTACK_COUNT:
        case TriggerPropertyHero::NORMAL_RANGE_ENEMY_ARRAY:
        case TriggerPropertyHero::SKILL_RANGE_ENEMY_ARRAY:
        case TriggerPropertyHero::CURRENT_TARGET_ENEMY:
        case TriggerPropertyHero::SKILL_TARGET_POS:
            return is_preview ? TriggerValue() : ChangingValueOf(*hero, type);
        case TriggerPropertyHero::FETTER_IN_HERO_ARRAY:
        case TriggerPropertyHero::ACTIVE_FETTER_COUNT:
            return BondValueOf(*hero, type);
        case TriggerPropertyHero::MAIN_SKILL_ID:
            return hero->GetSkillID();
        case TriggerPropertyHero::CURRENT_MP_VALUE:
            return hero->current_mp();
        case TriggerPropertyHero::TOTAL_MP_VALUE:
            return hero->mp_limit();
        case TriggerPropertyHero::STAR_LEVEL:
            return hero->star.Get();
        case TriggerPropertyHero::EQUIPMENTS:
            return EquipmentOf(*hero);
        case TriggerPropertyHero::CD_REDUCTION:
            return hero->last_skill_index_time.Get();
        case TriggerPropertyHero::HERO_PASSIVE_SMID:
            return hero->passive_buff_caster_id;
        case TriggerPropertyHero::QUALITY_LEVEL:
            return hero->quality_level;
        case TriggerPropertyHero::SKILL_CONFIG_MP:
            return hero->skill_cost_mp;
        case TriggerPropertyHero::DITAI_INDEX:
            return hero->ditai_index.Get();
        case TriggerPropertyHero::SKIN_ID:
            return hero->skin_id;
        case TriggerPropertyHero::ATTACK_RANGE:
            return hero->attack_range();
        case TriggerPropertyHero::SKILL_RANGE:
            return hero->skill_range();
        case TriggerPropertyHero::IS_SUPER_HERO:
            return hero->is_supper_hero.Get();
    }
    return {};
}

TriggerValue GetPropertyPlayer(int32_t player_session_id, TriggerPropertyPlayer type) {
    if (type == TriggerPropertyPlayer::PLAYER_ID) return player_session_id;
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(player_session_id);
    if (!player) return {};
    switch (type) {
        case TriggerPropertyPlayer::PLAYER_ID:
        case TriggerPropertyPlayer::CONSUME_GOLD:
            break;
        case TriggerPropertyPlayer::GOLD:
            return player->gold();
        case TriggerPropertyPlayer::SOUL:
            return player->soul();
        case TriggerPropertyPlayer::IN_BATTLE_ALL_HERO:
            return player->heroInBattleSMID.GetReadOnlyArray();
        case TriggerPropertyPlayer::ACTIVE_FETTER_ALL_COUNT:
            return static_cast<int32_t>(player->all_ready_fetter_list.Get()->size());
        case TriggerPropertyPlayer::IN_BATTLE_ALL_ENEMY_COUNT:
            return player->enemy_count.Get();
        case TriggerPropertyPlayer::All_HERO_CARD_LEVEL: {
            return AreHeroesEqual(player->game_mode) ? 0 : player->gve_hero_all_quality_level;
        }
        case TriggerPropertyPlayer::GET_INTEREST_GOLD:
            return player->additional_interest_gold.Get();
        case TriggerPropertyPlayer::REFRESH_SHOP_IS_FREE:
            return player->refresh_shop_is_free.Get();
        case TriggerPropertyPlayer::POPULATION_LIMIT:
            return player->FullPopulationLevelLimit();
        case TriggerPropertyPlayer::CURRENT_POPULATION_LIMIT:
            return player->population_limit.Get();
        case TriggerPropertyPlayer::USED_POPULATION:
            return player->population.Get();
        case TriggerPropertyPlayer::CURRENT_PVP_HP: {
            const tolvi::Cell<int32_t>* hp = FindDuelHp(*player);
            return hp ? hp->Get() : 0;
        }
        case TriggerPropertyPlayer::CURRENT_POPULATION_EXP:
            return player->current_pop_exp.Get();
    }
    return {};
}

TriggerValue GetPropertySummon(int32_t summon_smid, TriggerPropertySummon type) {
    if (summon_smid == -1) return {};
    const ECSDataManager& units = ECSDataManager::Instance();
    const auto from_config = [&](const auto& read) {
        const auto* unit = units.summonSoliderConfigDataDict.TryGetRefValue(summon_smid);
        return Of(unit ? unit->config : nullptr, read);
    };
    const auto from_data = [&](const auto& read) {
        return Of(units.summonSoliderDataDict.TryGetRefValue(summon_smid), read);
    };
    using Config = SummonSoliderConfigData;
    switch (type) {
        case TriggerPropertySummon::SUMMON_SMID_ID:
            return summon_smid;
        case TriggerPropertySummon::SUMMON_CONFIG_ID:
            return from_config([](const Config& config) { return config.summon_config_id; });
        case TriggerPropertySummon::ATTACK:
            return from_data([](const SummonSoliderData& summon) { return summon.damage; });
        case TriggerPropertySummon::HP:
            return from_config([](const Config& config) { return config.hp; });
        case TriggerPropertySummon::ATTACK_SPEED:
            return from_config([](const Config& config) { return config.attack_speed; });
        case TriggerPropertySummon::MOVE_SPEED:
            return from_data([](const SummonSoliderData& summon) { return summon.move_speed.Get(); });
        case TriggerPropertySummon::IS_NEAR_ATTACK:
            return from_config([](const Config& config) { return config.is_near_attack_mode; });
        case TriggerPropertySummon::IS_RESIST:
            return from_config([](const Config& config) { return config.is_resist_enemy; });
        case TriggerPropertySummon::POS:
            return Of(units.unitTransformDataDict.TryGetRefValue(summon_smid),
                      [](const UnitTransform& transform) { return transform.Position2D(); });
    }
    return {};
}

}  // namespace game
