#include <algorithm>
#include <string>
#include <vector>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/soldier_system.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/equipment_drops.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/commands/heroes/hero_shop.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "battle/triggers/trigger_steps.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/core/log.h"

// What triggers change of players, heroes, enemies and other triggers. Each action reads its inputs in the
// order in which they stand here. A connected input of a "Set" action is the new value, not a change.
namespace game {

using engine::BigInt;
using engine::Fixed;
using engine::FixedVec2;

namespace {

using Run = TriggerPipelineInstanceV2;

PlayerInGameVO* OwnerOf(const Run& run) {
    return PlayerInGameManager::GetPlayer(run.start.session_id);
}

void CommondActionPrint(Run& run, const ActionTypePrint& node) {
    if (node.in_text) engine::LogInfo("print:", run.Text(node.in_text));
}

// A graph cannot take all the gold: 0 changes nothing.
void SetGold(const Run& run, PlayerInGameVO& player, Fixed gold) {
    if (gold == 0) return;
    const int32_t difference = (gold - player.gold()).ToInt();
    if (player.additional_interest_buff_trigger_id == run.start.trigger_config_id) {
        Show(EVENT_DEFINE::ADDITIONAL_INTEREST_GOLD, player.session_id, difference);
    }
    EVENT_DEFINE::STATISTICS_EXTRA_ADD_GOLD.Raise(player.session_id, difference);
    player.SetGold(gold);
}

void CommondSetPlayer(Run& run, const ActionTypeSetPlayer& node) {
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(run.Int(node.in_source));
    if (!player) return;
    if (node.in_gold) SetGold(run, *player, run.FP(node.in_gold));
    if (node.in_soul) player->SetRes(BattleCurrencyType::soul, run.FP(node.in_soul));
    if (node.in_get_gold) player->additional_interest_gold = run.FP(node.in_get_gold);
    if (node.in_refresh_shop_is_free) player->refresh_shop_is_free = run.Bool(node.in_refresh_shop_is_free);
    tolvi::Cell<int32_t>* hp = FindDuelHp(*player);
    if (node.in_pvp_hp && hp) *hp = run.Int(node.in_pvp_hp);
    if (node.in_population_exp) player->AddPopExp(run.Int(node.in_population_exp));
}

void CommondSetHero(Run& run, const ActionTypeSetHero& node) {
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(run.Int(node.in_source));
    if (!hero) return;
    if (node.in_attack_damage) {
        const BigInt damage = run.Long(node.in_attack_damage);
        hero->basic_attack_offset += damage - hero->basic_attack();
    }
    if (node.in_strength) {
        const Fixed strength = run.FP(node.in_strength);
        hero->strength_offset += strength - hero->strength;
    }
    if (node.in_agility) {
        const Fixed agility = run.FP(node.in_agility);
        hero->agility_offset += agility - hero->agility;
    }
    if (node.in_ntelligence) {
        const Fixed intelligence = run.FP(node.in_ntelligence);
        hero->intelligence_offset += intelligence - hero->intelligence;
    }
    if (node.in_attack_count) hero->attack_count = run.Int(node.in_attack_count);
    if (node.in_current_mp_value) hero->SetCurrentMp(run.FP(node.in_current_mp_value));
    if (node.in_cd_reduction) hero->last_skill_index_time = run.Int(node.in_cd_reduction);
    if (node.in_is_supper_hero) hero->is_supper_hero = run.Bool(node.in_is_supper_hero);
}

// Variables that belong to a unit are also written down for others and for the screens.
void Remember(Run& run, int64_t key, Fixed value) {
    const auto owner = static_cast<int32_t>(key >> 32);
    if (owner != 0) run.start.memory->SetMemoryStorage(run.start.trigger_smid, owner, value);
}

void CommondSetInt(Run& run, const ActionTypeSetInt& node) {
    const int64_t key = run.Key(node.in_smid);
    const int32_t value = run.Int(node.in_value, node.def_value);
    Remember(run, key, value);
    run.start.caches->cache_ints[key] = value;
}

void CommondSetFP(Run& run, const ActionTypeSetFP& node) {
    const int64_t key = run.Key(node.in_smid);
    const Fixed value = run.FP(node.in_value, node.def_value);
    Remember(run, key, value);
    run.start.caches->cache_fps[key] = value;
}

void CommondSetGlobalInt(Run& run, const ActionTypeSetInt& node) {
    const int32_t owner = run.Int(node.in_smid);
    const int32_t value = run.Int(node.in_value, node.def_value);
    if (owner != 0) run.start.memory->SetGlobalMemoryStorage(owner, value);
}

void CommondSetEnemyPropertyNode(Run& run, const ActionTypeSetEnemyProperty& node) {
    const int32_t enemy = run.Int(node.in_source);
    if (node.in_dist) {
        SoliderData* soldier = FindSoldier(enemy, run.start.game_mode);
        if (soldier) soldier->dist = run.FP(node.in_dist);
    }
    HpComponentData* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(enemy);
    if (!health) return;
    if (node.in_hp) {
        const BigInt hp = run.Long(node.in_hp);
        health->hp = std::min(hp, health->total_hp.Get());
    }
    if (node.in_shield) health->shield = run.Long(node.in_shield);
    if (node.in_total_shield) health->total_shield = run.Long(node.in_total_shield);
}

void CommondSummonEnemyNode(Run& run, const ActionTypeSummonEnemy& node, const TriggerOutPoint& at) {
    const int32_t enemy = run.Int(node.in_enemy_smid);
    const EnemyConfigComponent* config =
        ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(enemy);
    if (!config) return;
    const std::string config_id = run.Text(node.in_config_id);
    const int32_t door_index = run.Int(node.in_door_index);
    const Fixed dist = run.FP(node.in_dist);
    const bool is_loop_move = run.Bool(node.in_is_loop_move);
    const BigInt total_hp = run.Long(node.in_total_hp);
    const std::string effect = node.in_effect_prefab_path ? run.Text(node.in_effect_prefab_path) : "empty";
    SoldierSystem* soldiers = SoldierSystem::Of(run.start.game_mode);
    run.SetSlot(at, soldiers ? soldiers->SummonEnemyNode(config->owner_smid, config_id, door_index, dist,
                                                         is_loop_move, total_hp, effect)
                             : -1);
}

void CommondMakeHero(Run& run, const ActionTypeMakeHero& node, const TriggerOutPoint& at) {
    const PlayerInGameVO* player = OwnerOf(run);
    const int32_t hero = run.Int(node.in_hero_config_id);
    const int32_t star = run.Int(node.in_hero_star);
    const int32_t pad = run.Int(node.in_ditai_index);
    const int32_t quality = run.Int(node.in_quality_level, player ? player->GetHeroQuality(hero) : 0);
    const int32_t level = run.Int(node.in_level, player ? player->GetHeroLevel(hero) : 0);
    run.SetSlot(at, InGameShopManager::DoMakeHero(run.start.session_id, hero, star, level, quality, pad));
}

// After this tick: the hero may be in the middle of something.
void CommondSwapHero(Run& run, const ActionTypeSwapHero& node) {
    const int32_t unit = run.Int(node.in_smid);
    const int32_t hero = run.Int(node.in_new_hero_config_id);
    const int32_t star = run.Int(node.in_new_hero_star);
    DelayFrameManager::Instance().AddAction(TimeUtils::GetCurrentTimeIndex() + 1,
                                            [=] { InGameShopManager::DoSwapHero(unit, hero, star); });
}

void CommondDeleteHeroNode(Run& run, const ActionTypeDeleteHero& node) {
    const int32_t unit = run.Int(node.in_hero_smid);
    DelayFrameManager::Instance().AddAction(
        TimeUtils::GetCurrentTimeIndex() + 1,
        [unit, session_id = run.start.session_id] { InGameShopManager::DeleteHero(session_id, unit); });
}

void CommondDoHeroReduceStarNode(Run& run, const ActionTypeHeroReduceStar& node) {
    const int32_t unit = run.Int(node.in_hero_smid);
    const int32_t stars = run.Int(node.in_reduce_star);
    InGameShopManager::LevelDownHeroInBattle(run.start.session_id, unit, stars);
}

void CommondChangeCardPool(Run& run, const ActionTypeChangeCardPool& node) {
    const int32_t from = run.Int(node.in_from_hero_config_id);
    const int32_t to = run.Int(node.in_to_hero_config_id);
    InGameShopManager::ChangeCardPool(run.start.session_id, from, to);
}

void CommondPutHeroInHand(Run& run, const ActionTypePutHeroInHand& node) {
    const int32_t hero = run.Int(node.in_hero_config_id);
    if (hero != 0) InGameShopManager::PutHeroCardInHand(run.start.session_id, hero);
}

void CommondPutRandomHeroInHand(Run& run, const ActionTypePutRandomHeroCardInHand& node) {
    InGameShopManager::PutHeroCardInHandByColor(run.start.session_id, run.Int(node.in_color));
}

void CommondAddEquipItem(Run& run, const ActionTypeAddEquipItem& node) {
    const int32_t item = run.Int(node.in_item_config_id);
    PlayerInGameVO* player = OwnerOf(run);
    if (!player || player->EquipmentIsFull()) return;
    const Equipment equipment = InGameShopManager::CreatEqipment(item);
    if (!equipment) return;
    player->equipment_backpack.Add(equipment);
    StatisticsManager::Instance().AddObtainEquip(player->session_id, equipment->equipment_config_id);
    player->RefreshEquipment();
}

void CommondDropEquipItem(Run& run, const ActionTypeDropEquipItem& node) {
    const int32_t item = run.Int(node.in_item_config_id);
    const FixedVec2 point = run.V2(node.in_drop_pos);
    InGameShopManager::DropEquipInGround(run.start.session_id, item, {point.x, 1, point.y});
}

void CommondItemFourInOne(Run& run, const ActionTypeItemFourInOne& node) {
    const int32_t level = run.Int(node.in_color);
    const FixedVec2 point = run.V2(node.in_drop_pos);
    InGameShopManager::DropEquipsByEquipLevel(run.start.session_id, std::vector<int32_t>(4, level),
                                              {point.x, 1, point.y});
}

// The branch ends without a trigger.
bool CommondMakeTrigger(Run& run, const ActionTypeMakeTrigger& node, const TriggerOutPoint& at) {
    const int32_t source = run.Int(node.source_id);
    const int32_t target = run.Int(node.target_id);
    const int32_t trigger = run.Int(node.trigger_id);
    const int32_t key = run.Int(node.dict_key);
    if (trigger == 0) return false;
    if (PlayerInGameVO* player = OwnerOf(run)) {
        run.SetSlot(at, player->trigger_dispatch.AddTriggerRunTime(source, target, trigger, key));
    }
    return true;
}

void CommondDeleteTriggerNode(Run& run, const ActionTypeDeleteTrigger& node) {
    const int32_t trigger_smid = run.Int(node.in_trigger_smid);
    const int32_t trigger = run.Int(node.in_trigger_config_id);
    PlayerInGameVO* player = OwnerOf(run);
    if (trigger_smid != 0 && player) player->trigger_dispatch.RemoveTriggerRunTime(trigger_smid, trigger);
}

void CommondClearPipeline(Run& run, const ActionTypeCleanPPlineActionV2& node) {
    if (node.in_source) TriggerGameManager::Instance().RemoveSourceDB(run.Int(node.in_source));
}

using Table = TriggerConfigV2VO;
constexpr TriggerStepRow board_actions[] = {
    {NodeID::PrintNode, Act<&Table::at_print, CommondActionPrint>},
    {NodeID::SetPlayerPropertyNode, Act<&Table::at_set_player, CommondSetPlayer>},
    {NodeID::SetHeroPropertyNode, Act<&Table::at_set_hero, CommondSetHero>},
    {NodeID::SetIntNode, Act<&Table::at_set_int, CommondSetInt, Changes::Memory>},
    {NodeID::SetGloablIntNode, Act<&Table::at_set_gloabl_int, CommondSetGlobalInt, Changes::Memory>},
    {NodeID::SetFPNode, Act<&Table::at_set_fp, CommondSetFP, Changes::Memory>},
    {NodeID::SetEnemyPropertyNode, Act<&Table::at_set_enemy_property, CommondSetEnemyPropertyNode>},
    {NodeID::SummonEnemyNode, Act<&Table::at_summon_enemy, CommondSummonEnemyNode>},
    {NodeID::MakeHeroNode, Act<&Table::at_make_hero, CommondMakeHero>},
    {NodeID::SwapHeroNode, Act<&Table::at_swap_hero, CommondSwapHero>},
    {NodeID::DeleteHeroNode, Act<&Table::at_delete_hero, CommondDeleteHeroNode>},
    {NodeID::DoHeroReduceStarNode, Act<&Table::at_hero_reduce_star, CommondDoHeroReduceStarNode>},
    {NodeID::ChangeCardPoolNode, Act<&Table::at_change_card_pool, CommondChangeCardPool>},
    {NodeID::PutHeroCardInHandNode, Act<&Table::at_put_hero_in_hand, CommondPutHeroInHand>},
    {NodeID::PutRandomHeroCardInHandNode,
     Act<&Table::at_put_random_hero_card_in_hand, CommondPutRandomHeroInHand>},
    {NodeID::AddEquipItemNode, Act<&Table::at_add_equip_item, CommondAddEquipItem>},
    {NodeID::DropEquipItemNode, Act<&Table::at_drop_equip_item, CommondDropEquipItem>},
    {NodeID::ItemFourInOneNode, Act<&Table::at_item_four_in_one, CommondItemFourInOne>},
    {NodeID::MakeTriggerNode, Act<&Table::at_make_trigger, CommondMakeTrigger>},
    {NodeID::DeleteTriggerNode, Act<&Table::at_delete_trigger, CommondDeleteTriggerNode>},
    {NodeID::CleanEXTriggerNode, Act<&Table::at_clean_ppline_action, CommondClearPipeline>},
};

}  // namespace

std::span<const TriggerStepRow> BoardActions() {
    return board_actions;
}

}  // namespace game
