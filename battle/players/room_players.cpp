#include "battle/players/room_players.h"

#include <algorithm>

#include "battle/commands/equipment/equipment.h"
#include "battle/commands/soul_shop.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"

namespace game {

using engine::Fixed;

namespace {

constexpr PlayerRules prologue_rules{.refreshes_soul_shop = true,
                                     .updates_soul = true,
                                     .has_timed_pay = true,
                                     .tests_condition = true,
                                     .has_pets = true};
constexpr PlayerRules mgve_rules{.refreshes_soul_shop = true,
                                 .updates_soul = true,
                                 .updates_special_hero_shop = true,
                                 .has_pets = true,
                                 .pets_are_dressed = false};
constexpr PlayerRules bsyz_rules{.tests_condition = true, .has_pets = true, .pets_are_dressed = false};
constexpr PlayerRules hand_rules{.card = PlayerRules::Card::Skin, .tests_pad_side = true};
constexpr PlayerRules pve_rules{
    .card = PlayerRules::Card::Skin, .tests_pad_side = true, .has_pets = true, .has_black_store = true};

// What all modes take from the server's record.
PlayerStart StartOf(int32_t battle_level, GameMode game_mode, const S2C_RoomPlayerState& player) {
    return {.battle_level = battle_level,
            .game_mode = game_mode,
            .session_id = player.session_id,
            .name = player.name,
            .player_level = player.level,
            .image = player.image,
            .ornament_map = player.ornament_map,
            .gve_hero_map = player.gve_hero_list,
            .total_quality = player.total_quality,
            .vip_privilege = SystemConfigManager::Instance().IsShowVipShopItem(),
            .ornament_triggers = player.triggers};
}

// The skins that the player owns, by base hero in rising order.
tolvi::OrderedMap<int32_t, int32_t> OwnedSkins(const S2C_RoomPlayerState& player) {
    std::map<int32_t, int32_t> skins;
    for (const auto& [key, hero] : player.gve_hero_list) skins[HeroUtils::GetHeroOriginalId(key)] = hero.id;
    tolvi::OrderedMap<int32_t, int32_t> owned;
    for (const auto& [original_id, skin_id] : skins) owned.Add(original_id, skin_id);
    return owned;
}

const BattleConfigVO& LevelOf() {
    static const BattleConfigVO none;
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    return level ? *level : none;
}

int32_t Setting(SYSTEMCONFIG_ID id, int32_t otherwise) {
    return FieldOr(SystemConfigManager::Instance().GetSystemVOByIndex(id), &SystemVO::intvalue, otherwise);
}

const std::vector<int32_t>& LeftOut(SYSTEMCONFIG_ID heroes) {
    return FieldOf(SystemConfigManager::Instance().GetSystemVOByIndex(heroes), &SystemVO::param);
}

// Also what the player's bonds bring, each once.
template <class LevelOf>
DrawPools WithOwn(DrawPools pools, const std::vector<int32_t>& own, const LevelOf& level_of) {
    for (const int32_t id : own) {
        const auto level = static_cast<size_t>(level_of(id));  // from 1; 0 for what is unknown
        if (level < 1 || level > pools.size() || Has(pools[level - 1], id)) continue;
        pools[level - 1].push_back(id);
    }
    for (std::vector<int32_t>& pool : pools) std::sort(pool.begin(), pool.end());
    return pools;
}

}  // namespace

// Side by side with others.

PlayerStart FullStartOf(int32_t battle_level, GameMode game_mode, const S2C_RoomPlayerState& player) {
    PlayerStart start = StartOf(battle_level, game_mode, player);
    start.skill_info = player.skill_info;
    start.is_blue_team = player.is_blue_team;
    start.lineup_hero_info_map = player.lineup_hero_info_map;
    start.robot_level = player.robot_level;
    start.equip_combine_list = player.equip_combine_list;
    start.endless_skill_map = player.endless_talent_skill_map;
    start.hero_soul_unlock = player.hero_soul_unblock;
    start.hero_soul_map = player.hero_soul_map;
    start.wealth_warehouse_level = player.wealth_warehouse_level;
    return start;
}

void TakeFromLevel(PlayerInGameVO& player) {
    const BattleConfigVO& level = LevelOf();
    player.same_hero_can_battle_count = level.same_hero_can_battle_count;
    player.SetGold(level.gold);
    player.SetSoul(level.soul.ToInt());
    StatisticsManager::Instance().InitPlayerGold(player.session_id, player.gold().ToInt());
    player.pop_add_exp = level.pop_add_exp;
    player.pop_wave_add_exp = level.pop_wave_add_exp;
    player.add_exp_cost_gold = level.add_exp_cost_gold;
    player.add_exp_cost_soul = level.add_exp_cost_soul;
    player.next_do_pay_time_index =
        FieldOf(BattleConfigManager::Instance().GetDoPay(0), &DoPay::do_pay_time_index);
}

PlayerRoomInfoVO RoomInfoOf(const S2C_RoomPlayerState& player) {
    return {.session_id = player.session_id,
            .ban_pool_card_list = player.ban_pool_card_list,
            .map_skin = player.map_skin,
            .is_blue_team = player.is_blue_team,
            .ornament_map = player.ornament_map,
            .image = player.image,
            .hero_map = OwnedSkins(player),
            .guild_id = player.guild_id,
            .name = player.name};
}

void CoopPlayerInGameVO::Construct(int32_t level, GameMode mode, const S2C_RoomPlayerState& player,
                                   const S2C_FormationEquipCombineBattleInfo& formations) {
    PlayerStart start = FullStartOf(level, mode, player);
    start.formation_info = formations;
    PlayerInGameVO::Construct(start);
    TakeFromLevel(*this);
}

void CoopPlayerInGameVO::TutorialSetPopulationLevel(int32_t level) {
    population_level_ = level;
    StatisticsManager::Instance().SetPopulationLevel(session_id, level);
    SetPopulationData();
}

void CoopPlayerInGameVO::InitPools(const DrawPools& equips, const DrawPools& perks,
                                   const S2C_RoomPlayerState& player) {
    player_random_equips = WithOwn(equips, player.fetters_equip_list, [](int32_t id) {
        return FieldOf(ShopConfigManager::Instance().TryGetEquipmentVOByID(id), &EquipmentConfigVO::lv);
    });
    player_random_hykes = WithOwn(perks, player.fetters_hks_list, [](int32_t id) {
        return FieldOf(HykesConfigManager::Instance().GetHykesDataVODyId(id), &HykesDataVO::level);
    });
}

const std::vector<int32_t>& CoopPlayerInGameVO::GetEquipPool(int32_t item_level) const {
    return player_random_equips.empty() ? PlayerInGameVO::GetEquipPool(item_level)
                                        : ItemAt(player_random_equips, item_level);
}

std::vector<int32_t>* CoopPlayerInGameVO::GetHykesPool(int32_t level) {
    const bool has_level = level >= 0 && static_cast<size_t>(level) < player_random_hykes.size();
    return has_level ? &player_random_hykes[static_cast<size_t>(level)] : nullptr;
}

bool CoopPlayerInGameVO::IsLimitDispatchHero(int32_t skin_id) const {
    return Has(limit_dispatch_heroes, HeroUtils::GetHeroOriginalId(skin_id));
}

// The prologue.

void SingleProloguePlayerInGameVO::SetGold(Fixed value) {
    const Fixed more = value - gold();
    if (more > 0) {
        additional_interest_gold += more;
        StatisticsManager::Instance().AddGlod(session_id, more.ToInt());
    }
    gold_ = std::min(value, max_gold.Get());
    RefreshMoney();
}

void SingleProloguePlayerInGameVO::SetSoul(Fixed value) {
    const Fixed more = value - soul();
    if (more > 0) StatisticsManager::Instance().AddSoul(session_id, more);
    if (more < 0) StatisticsManager::Instance().ReduceSoul(session_id, -more);
    soul_ = value;
    RefreshMoney();
}

void SingleProloguePlayerInGameVO::AddTo(StateDigest& digest) const {
    CoopPlayerInGameVO::AddTo(digest);
    digest.AddList(guide_add_heros.GetReadOnlyArray());
}

// Among many.

void MGvePlayerInGameVO::Construct(int32_t level, GameMode mode, const S2C_RoomPlayerState& player) {
    S2C_RoomPlayerState without_talents = player;  // those are for the endless mode
    without_talents.endless_talent_skill_map = {};
    PlayerInGameVO::Construct(FullStartOf(level, mode, without_talents));
    max_gold = Setting(SYSTEMCONFIG_ID::MGVE_MAX_GOLD, max_gold.Get().ToInt());
    TakeFromLevel(*this);
    limit_dispatch_heroes = player.limit_dispatch_hero_ids;
}

// Under siege.

void BSYZPlayerInGameVO::Construct(int32_t level, GameMode mode, const S2C_RoomPlayerState& player) {
    constexpr int32_t same_heroes_in_training = 4;
    PlayerStart start = StartOf(level, mode, player);
    start.skill_info = {.id = -1};
    start.total_quality = 0;
    start.vip_privilege = false;
    start.ornament_triggers = {};
    PlayerInGameVO::Construct(start);
    same_hero_can_battle_count = IsTraining(mode) ? same_heroes_in_training : 1;
    SetSoul(LevelOf().soul.ToInt());
    pop_wave_add_exp = LevelOf().pop_wave_add_exp;
    StatisticsManager::Instance().InitPlayerGold(session_id, gold().ToInt());
}

// Heroes in the hand.

void HandPlayerInGameVO::AddAllHerosToBackpack(const S2C_RoomPlayerState& player,
                                               const std::vector<int32_t>& left_out) {
    hero_backpack.Clear();
    std::vector<int32_t> keys = player.gve_hero_list.Keys();
    std::sort(keys.begin(), keys.end());
    for (const int32_t key : keys) {
        if (Has(left_out, HeroUtils::GetHeroOriginalId(key))) continue;
        hero_backpack.Add(
            HeroConfigManager::Instance().GetSpecialHeroBattleId(player.gve_hero_list.At(key).id));
    }
}

void StoryPlayerInGameVO::Construct(int32_t level, GameMode mode, const S2C_RoomPlayerState& player) {
    PlayerStart start = StartOf(level, mode, player);
    start.hero_soul_unlock = player.hero_soul_unblock;
    start.hero_soul_map = player.hero_soul_map;
    PlayerInGameVO::Construct(start);
    StatisticsManager::Instance().InitPlayerGold(session_id, gold().ToInt());
    AddAllHerosToBackpack(player, LeftOut(SYSTEMCONFIG_ID::STORY_EXCLUDE_HEROES));
    AddAllBattleEquips();
}

void StoryPlayerInGameVO::AddAllBattleEquips() {
    for (const int32_t config_id : LevelOf().battle_equips) {
        const Equipment item = InGameShopManager::CreatEqipment(config_id);
        if (item) equipment_backpack.Add(item);
    }
}

int32_t StoryPlayerInGameVO::FullPopulationLevelLimit() {
    return LevelOf().population_limit;
}

void PvePlayerInGameVO::Construct(int32_t level, GameMode mode, const S2C_RoomPlayerState& player) {
    PlayerStart start = StartOf(level, mode, player);
    start.is_blue_team = player.is_blue_team;
    start.lineup_hero_info_map = player.lineup_hero_info_map;
    start.robot_level = player.robot_level;
    start.equip_combine_list = player.equip_combine_list;
    PlayerInGameVO::Construct(start);
    SetGold(LevelOf().gold);
    StatisticsManager::Instance().InitPlayerGold(session_id, gold().ToInt());
    AddAllHerosToBackpack(player, LeftOut(SYSTEMCONFIG_ID::PVE_EXCLUDE_HEROES));
}

int32_t PvePlayerInGameVO::FullPopulationLevelLimit() {
    constexpr int32_t usual_population = 21;
    return Setting(SYSTEMCONFIG_ID::PVE_POPULATION_LIMIT, usual_population);
}

// The managers.

SingleProloguePlayerInGameManager::SingleProloguePlayerInGameManager()
    : RoomPlayerInGameManager(prologue_rules, MakeOne<SingleProloguePlayerInGameVO>) {}
MGvePlayerInGameManager::MGvePlayerInGameManager()
    : RoomPlayerInGameManager(mgve_rules, MakeOne<MGvePlayerInGameVO>) {}
BSYZPlayerInGameManager::BSYZPlayerInGameManager()
    : RoomPlayerInGameManager(bsyz_rules, MakeOne<BSYZPlayerInGameVO>) {}
StoryPlayerInGameManager::StoryPlayerInGameManager()
    : RoomPlayerInGameManager(hand_rules, MakeOne<StoryPlayerInGameVO>) {}
PvePlayerInGameManager::PvePlayerInGameManager()
    : RoomPlayerInGameManager(pve_rules, MakeOne<PvePlayerInGameVO>) {}

void RoomPlayerInGameManager::InitData(int32_t battle_level, GameMode game_mode,
                                       const std::vector<S2C_ReadyFinishPlayerState>& players) {
    is_init_ = true;
    for (const S2C_ReadyFinishPlayerState& entry : players) {
        const S2C_RoomPlayerState& info = entry.player;
        const engine::Shared<PlayerInGameVO> player = make_player_(battle_level, game_mode, info);
        AddPlayer(player, RoomInfoOf(info));
        if (rules().has_pets) AddPet(info);
        if (rules().fills_soul_shop) InGameShopManager::RefreshSoulShop(*player);
    }
    StartPlayers();
    if (rules().has_black_store) black_store.Refresh(game_mode);
}

}  // namespace game
