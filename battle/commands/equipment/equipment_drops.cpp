#include "battle/commands/equipment/equipment_drops.h"

#include <algorithm>
#include <array>
#include <set>

#include "base/fake_random.h"
#include "battle/commands/actor.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/equipment_draw.h"
#include "battle/commands/equipment/equipment_drops_commands.h"
#include "battle/commands/equipment/equipment_merge.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/draws.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/records/enemies.h"

// Equipment that falls to the players: single items on the ground, and offers of which they take one.
namespace game {

using engine::FixedVec3;
using tolvi::FakeRandom;

namespace {

constexpr int32_t offered = 4;  // at a time
constexpr int32_t most_offers = 40;
constexpr int32_t nothing = -1;       // fills up an offer
constexpr int32_t landing_time = 90;  // frames

void ShowFalling(const Actor& actor, int32_t highest_level, std::vector<int32_t> smids, FixedVec3 pos) {
    if (!actor.IsLocal()) return;
    ShowLive(EVENT_DEFINE::SHOW_DROP_EQUIP, actor.session_id,
             DropEquipVO{highest_level - 1, std::move(smids)}, pos);
}

void ShowOffers(const Actor& actor) {
    actor.Tell(EVENT_DEFINE::DROP_EQUIP_TIP);
    actor.Refresh();
    actor.Tell(EVENT_DEFINE::REFRESH_DROP_EQUIP);
}

int32_t LevelOf(int32_t equip_config_id) {
    return FieldOf(ShopConfigManager::Instance().TryGetEquipmentVOByID(equip_config_id),
                   &EquipmentConfigVO::lv);
}

// The four levels of an offer come from one number: what is left of it after one walk through the chances
// begins the next.
std::vector<int32_t> LevelsFrom(int32_t drawn, const std::vector<int32_t>& chances) {
    std::vector<int32_t> levels;
    int32_t level = 0;
    for (int32_t i = 0; i < offered; ++i) {
        for (size_t place = 0; place < chances.size(); ++place) {
            if (drawn < chances[place]) {
                level = static_cast<int32_t>(place);
                break;
            }
            drawn -= chances[place];
        }
        levels.push_back(level);
    }
    return levels;
}

}  // namespace

void AfterLanding(engine::PoolCall action) {
    DelayFrameManager::Instance().AddAction(TimeUtils::GetCurrentTimeIndex() + landing_time,
                                            std::move(action));
}

const int32_t* DropArgsOf(const std::string& enemy_config_id) {
    const EnemyVO* enemy = BattleConfigManager::Instance().GetEnemyDataByID(enemy_config_id);
    return enemy ? &enemy->drop_args : nullptr;
}

// Offers.

// All players who get something from a boss that came in this frame get the same levels.
void InGameShopManager::DropEquipsByBoss(int32_t session_id, const EquipDropVO& drop, FixedVec3 pos) {
    const Actor actor(session_id);
    if (!actor) return;
    BattleTutorialManager& tutorial = BattleTutorialManager::Instance();
    if (const auto chosen = tutorial.enemy_equip.Get(); tutorial.isRuning && ItemAt(*chosen, 0) > 0) {
        tutorial.enemy_equip.Set({});
        return DropEquipsByEquipConfigId(session_id, *chosen, pos);
    }
    const std::vector<int32_t>& chances = ShopConfigManager::Instance().GetEquipmentBossPercent(drop.index);
    const auto drop_four = [&] {
        const int32_t drawn = FakeRandom::Range(0, 100);
        auto& shared = PlayerInGameManager::Instance()->drop_equip_random_value;
        shared.TryAdd(drop.init_frame, drawn);
        DropEquipsByEquipLevel(session_id, LevelsFrom(*shared.TryGetRefValue(drop.init_frame), chances), pos);
    };
    const engine::Fixed luck = actor.vo->GetGuildSkillLevelEffect("guild_skill_7");
    if (luck > 0 && FakeRandom::IsInRandom0_100(luck * 100)) drop_four();
    drop_four();
}

int32_t InGameShopManager::DropEquipsByEquipLevel(int32_t session_id,
                                                  const std::vector<int32_t>& equip_level_list,
                                                  FixedVec3 pos) {
    if (!Actor(session_id)) return 0;
    std::vector<int32_t> config_ids;
    std::set<int32_t> kinds;
    for (const int32_t item_level : equip_level_list) {
        const int32_t config_id = CreateBattleEquipmentConfigId(session_id, item_level, kinds);
        config_ids.push_back(config_id);
        const EquipmentConfigVO* config = ShopConfigManager::Instance().TryGetEquipmentVOByID(config_id);
        if (config) kinds.insert(config->index);
    }
    DropEquipsByEquipConfigId(session_id, config_ids, pos);
    return 1;
}

void InGameShopManager::DropEquipsByEquipConfigId(int32_t session_id,
                                                  const std::vector<int32_t>& equip_config_id_list,
                                                  FixedVec3 pos) {
    const Actor actor(session_id);
    if (!actor || actor.vo->equipment_key.Count() >= most_offers) return;
    std::vector<int32_t> smids;
    int32_t highest_level = 0;
    for (const int32_t config_id : equip_config_id_list) {
        const Equipment item = smids.size() < offered ? CreatEqipment(config_id) : nullptr;
        if (!item) continue;
        actor.vo->equipment_dict.TrySet(item->smid, item);
        smids.push_back(item->smid);
        highest_level = std::max(highest_level, item->level);
        StatisticsManager::Instance().AddEquipShow(session_id, config_id);
    }
    if (smids.empty()) return;
    ShowFalling(actor, highest_level, smids, pos);
    smids.resize(offered, nothing);
    AfterLanding([session_id, smids] {
        const Actor player(session_id);
        if (!player) return;
        player.vo->equipment_key.AddRange(smids);
        ShowOffers(player);
    });
}

// The player takes one of four, and the others are gone.
Refusal InGameShopManager::PvpDropEquipment(int32_t session_id, int32_t index) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (actor.vo->EquipmentIsFull()) return Refusal::backpack_full;
    const auto keys = actor.vo->equipment_key.GetReadOnlyArray();
    if (index < 0 || index >= keys.Count()) return Refusal::not_on_offer;
    const Equipment* offer = actor.vo->equipment_dict.TryGetRefValue(keys[index]);
    if (!offer) return Refusal::not_on_offer;
    const Equipment item = *offer;
    actor.vo->equipment_backpack.Add(item);
    const int32_t first = index / offered * offered;
    for (int32_t place = first; place < std::min(first + offered, keys.Count()); ++place) {
        actor.vo->equipment_dict.TryRemove(keys[place]);
        actor.vo->equipment_key.RemoveAt(first);
    }
    StatisticsManager::Instance().AddObtainEquip(session_id, item->equipment_config_id);
    StatisticsManager::Instance().AddEquipSelect(session_id, item->equipment_config_id);
    CelebrateExclusive(session_id, item->level);
    actor.Tell(EVENT_DEFINE::REFRESH_EQUIPS_BACKPACK);
    ShowOffers(actor);
    return Refusal::none;
}

void InGameShopManager::DropEquipByHykes(int32_t session_id) {
    const Actor actor(session_id);
    if (!actor || actor.vo->equipment_key.Count() >= most_offers) return;
    std::vector<int32_t> smids;
    std::set<int32_t> kinds;
    for (int32_t i = 0; i < offered; ++i) {
        const Equipment item = CreateBattleEquipmentVO(session_id, EquipmentDraw::exclusive_level, kinds);
        if (!item) continue;
        kinds.insert(item->equip_index);
        actor.vo->equipment_dict.TrySet(item->smid, item);
        smids.push_back(item->smid);
    }
    if (smids.empty()) return;
    smids.resize(offered, nothing);
    actor.vo->equipment_key.AddRange(smids);
    actor.Refresh();
    actor.Tell(EVENT_DEFINE::REFRESH_DROP_EQUIP);
}

// On the ground. The item is the player's when it has landed.

int32_t InGameShopManager::DropEquipInGround(int32_t session_id, int32_t equip_config_id, FixedVec3 pos) {
    const Actor actor(session_id);
    const Equipment item = actor && !actor.vo->EquipmentIsFull() ? CreatEqipment(equip_config_id) : nullptr;
    if (!item) return 0;
    ShowFalling(actor, item->level, {item->smid}, pos);
    AfterLanding([session_id, item] {
        const Actor player(session_id);
        if (!player) return;
        player.vo->equipment_backpack.Add(item);
        StatisticsManager::Instance().AddObtainEquip(session_id, item->equipment_config_id);
        Show(EVENT_DEFINE::BATTLE_TIP_EQUIT_BOSS, item->equipment_config_id, player.vo->name,
             player.vo->is_blue_team);
        player.vo->RefreshEquipment();
    });
    return 1;
}

void InGameShopManager::SmeltBossDropEquip(int32_t session_id, const std::string& enemy_config_id,
                                           FixedVec3 pos) {
    const int32_t* row = DropArgsOf(enemy_config_id);
    if (!row) return;
    const int32_t item_level = DrawPlace(ShopConfigManager::Instance().GetSmeltEquipmentBossPercent(*row));
    DropEquipInGround(session_id, CreateBattleSmeltEquipmentConfigId(item_level), pos);
}

void InGameShopManager::EquipBossDropEquip(int32_t session_id, const std::string& enemy_config_id,
                                           FixedVec3 pos, int32_t count) {
    const int32_t* row = DropArgsOf(enemy_config_id);
    if (!row) return;
    const int32_t item_level = DrawPlace(ShopConfigManager::Instance().GetEquipmentBossPercent(*row));
    EquipBossDropEquipByItemLevel(session_id, item_level, pos, count);
}

// All of them are the same.
void InGameShopManager::EquipBossDropEquipByItemLevel(int32_t session_id, int32_t item_level, FixedVec3 pos,
                                                      int32_t count) {
    const int32_t config_id = CreateBattleEquipmentConfigId(session_id, item_level);
    for (int32_t i = 0; i < count; ++i) {
        DropEquipInGround(session_id, config_id, pos);
        CelebrateExclusive(session_id, LevelOf(config_id));
    }
}

namespace command_rows {

constexpr CommandRow equipment_drops_rows[] = {
    {command::pvp_choose_drop_equipment, coop | versus, cmd<&InGameShopManager::PvpDropEquipment>},
};
extern const CommandRows equipment_drops = equipment_drops_rows;

}  // namespace command_rows

}  // namespace game
