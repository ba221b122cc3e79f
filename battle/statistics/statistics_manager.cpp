#include "battle/statistics/statistics_manager.h"

#include "base/utils.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/unit_records.h"
#include "config/constants/battle_define.h"
#include "config/constants/battle_game_utils.h"
#include "config/constants/hero_colour.h"
#include "engine/core/text.h"

namespace game {

using engine::BigInt;

void StatisticsManager::Init(const tolvi::FixedArray<PlayerStatisVO::RoomInfo>& players) {
    // A battle may begin anew without an end.
    IgnoreBattle();
    for (const PlayerStatisVO::RoomInfo& info : players) {
        if (const Player known = GetPlayerStaisVO(info->session_id)) {
            known->info.Set(info);
        } else {
            InitStatisticsPlayer(info->session_id, info);
        }
    }
    current_wave_ = 0;
    current_wave_start_time_index_ = TimeUtils::GetCurrentTimeIndex();
    ListenToBattle();
    raid_phase_2_mistake_ = false;
    raid_phase_1_full_hp_ = true;
    raid_hero_be_hit_ = false;
    play_start_time_ = tolvi::Utils::GetCurrentMillisecond();
    init_finish_ = true;
}

void StatisticsManager::Clear() {
    init_finish_ = false;
    IgnoreBattle();
    for (const Player& player : Players()) player->Clear();
    session_ids_.Clear();
    players_.Clear();
    play_start_time_ = 0;
    current_wave_ = 0;
    current_wave_start_time_index_ = 0;
    raid_phase_2_mistake_ = false;
    raid_phase_1_full_hp_ = true;
    raid_hero_be_hit_ = false;
}

void StatisticsManager::ListenToBattle() {
    using namespace EVENT_DEFINE;
    STATISTICS_ADD_LOG.Listen(engine::Bind<&StatisticsManager::EventAddLog>(this));
    STATISTICS_ADD_DIZZY_BUFF.Listen(engine::Bind<&StatisticsManager::Dizzy>(this));
    STATISTICS_ADD_BOSS.Listen(engine::Bind<&StatisticsManager::AddBoss>(this));
    STATISTICS_EXTRA_ADD_GOLD.Listen(engine::Bind<&StatisticsManager::ExtraAddGold>(this));
    STATISTICS_RAID_PHASE_2_MISTAKE.Listen(engine::Bind<&StatisticsManager::UpdateRaidPhase_2_Mistake>(this));
}
void StatisticsManager::IgnoreBattle() {
    using namespace EVENT_DEFINE;
    STATISTICS_ADD_LOG.Ignore(engine::Bind<&StatisticsManager::EventAddLog>(this));
    STATISTICS_ADD_DIZZY_BUFF.Ignore(engine::Bind<&StatisticsManager::Dizzy>(this));
    STATISTICS_ADD_BOSS.Ignore(engine::Bind<&StatisticsManager::AddBoss>(this));
    STATISTICS_EXTRA_ADD_GOLD.Ignore(engine::Bind<&StatisticsManager::ExtraAddGold>(this));
    STATISTICS_RAID_PHASE_2_MISTAKE.Ignore(engine::Bind<&StatisticsManager::UpdateRaidPhase_2_Mistake>(this));
}

void StatisticsManager::TrainClear() {
    current_wave_ = 0;
    current_wave_start_time_index_ = 0;
    for (const Player& player : Players()) player->TrainClear();
}

engine::Shared<PlayerStatisVO> StatisticsManager::GetPlayerStaisVO(int32_t session_id) const {
    const Player* player = players_.TryGetRefValue(session_id);
    return player ? *player : Player();
}

PlayerStatisVO* StatisticsManager::Existing(int32_t session_id) const {
    const Player* player = init_finish_ ? players_.TryGetRefValue(session_id) : nullptr;
    return player ? player->Get() : nullptr;
}
PlayerStatisVO* StatisticsManager::CheckStatisticsPlayer(int32_t session_id) {
    if (init_finish_ && !players_.ContainsKey(session_id)) InitStatisticsPlayer(session_id, nullptr);
    return Existing(session_id);
}
void StatisticsManager::InitStatisticsPlayer(int32_t session_id, const PlayerStatisVO::RoomInfo& info) {
    // Whoever finds the id finds the record.
    if (players_.TryAdd(session_id, engine::MakeShared<PlayerStatisVO>(info))) session_ids_.Add(session_id);
}

std::vector<StatisticsManager::Player> StatisticsManager::Players() const {
    std::vector<Player> players;
    for (const int32_t session_id : session_ids_.GetReadOnlyArray()) {
        if (const Player player = GetPlayerStaisVO(session_id)) players.push_back(player);
    }
    return players;
}

std::vector<int32_t> StatisticsManager::GetPlayerStaisSmids() const {
    std::vector<int32_t> ids;
    for (const Player& player : Players()) {
        if (player->session_id != 0) ids.push_back(player->session_id);
    }
    return ids;
}

template <class Number>
std::vector<StatisVO> StatisticsManager::Rank(tolvi::Cell<Number> PlayerStatisVO::*measure) const {
    std::vector<StatisVO> rows;
    for (const Player& player : Players()) rows.push_back({((*player).*measure).Get(), player->session_id});
    SortStatisVO(rows);
    return rows;
}
std::vector<StatisVO> StatisticsManager::GetPlayerTotalDamageSTA() const {
    return Rank(&PlayerStatisVO::damage);
}
std::vector<StatisVO> StatisticsManager::GetPlayerTotalKillCountSTA() const {
    return Rank(&PlayerStatisVO::kill_count);
}

PlayerFinalBossDamageRankVO StatisticsManager::GetPlayerFinalBossDamageRankVO(int32_t session_id) const {
    const Player player = GetPlayerStaisVO(session_id);
    const PlayerStatisVO::RoomInfo info = player ? *player->info.Get() : nullptr;
    if (!info) return {.name = "empty"};
    return {.current_damage = player->final_boss_damage,
            .session_id = info->session_id,
            .ornament_map = info->ornament_map,
            .image = info->image,
            .name = info->name};
}

BigInt StatisticsManager::GetPlayerStatistic(PlayerStatisType type, int32_t session_id) const {
    const Player player = GetPlayerStaisVO(session_id);
    if (!player) return 0;
    switch (type) {
        case PlayerStatisType::FINAL_BOSS_DAMAGE:
            return player->final_boss_damage;
        case PlayerStatisType::GOLD:
            return player->gold.Get();
        case PlayerStatisType::SOUL:
            return player->soul.Get();
        case PlayerStatisType::POPULATION_LEVEL:
            return player->population_level.Get();
        case PlayerStatisType::DAMAGE:
            return player->damage;
        case PlayerStatisType::KILL_COUNT:
            return player->kill_count.Get();
        case PlayerStatisType::GOLD_CHALLENGE_LEVEL:
            return player->gold_challenge_level.Get();
        case PlayerStatisType::EQUIP_CHALLENGE_LEVEL:
            return player->equip_challenge_level.Get();
        case PlayerStatisType::EXTRA_ADD_GOLD:
            return player->extra_add_gold.Get();
        case PlayerStatisType::KILL_OTHER_PLAYER_ENEMY_COUNT:
            return player->kill_other_player_enemy_count.Get();
        case PlayerStatisType::CONTROL:
            return player->control / BATTLE_DEFINE::FRAME_RATE;
        case PlayerStatisType::EQUIPMENT_COUNT:
            return player->equipment_count.Get();
        case PlayerStatisType::DPG:
            return player->dpg;
        case PlayerStatisType::HYKES:
            break;
        case PlayerStatisType::REFRESH_SHOP_COST_GOLD:
            return player->refresh_shop_cost_gold.Get();
        case PlayerStatisType::BUF_HOER_COST_GOLD:
            return player->buy_hero_cost_gold.Get();
    }
    return 0;
}

std::string StatisticsManager::GetPlayerStatisticsValue(PlayerStatisType type, int32_t session_id) const {
    BigInt value = GetPlayerStatistic(type, session_id);
    if (type == PlayerStatisType::POPULATION_LEVEL) value += 1;  // players know the first level as 1
    const std::string text = BattleGameUtils::GetSimpleValue(value, BattleGameUtils::Units::Words);
    if (!GetPlayerStaisVO(session_id)) return text;
    return type == PlayerStatisType::CONTROL ? text + "s"
           : type == PlayerStatisType::DPG   ? text + "/金币"
                                             : text;
}

// Money.

void StatisticsManager::InitPlayerGold(int32_t session_id, int32_t value) {
    if (PlayerStatisVO* player = Existing(session_id)) player->gold = value;
}
void StatisticsManager::AddGlod(int32_t session_id, int32_t value) {
    if (PlayerStatisVO* player = Existing(session_id)) player->gold += value;
}
void StatisticsManager::AddSpendGold(int32_t session_id, int64_t value) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->total_spend_gold += value;
}
void StatisticsManager::AddSoul(int32_t session_id, engine::Fixed value) {
    if (PlayerStatisVO* player = Existing(session_id)) player->soul += value.ToLong();
}
void StatisticsManager::ReduceSoul(int32_t session_id, engine::Fixed value) {
    if (PlayerStatisVO* player = Existing(session_id)) player->use_soul_num += value.ToLong();
}
void StatisticsManager::ExtraAddGold(int32_t session_id, engine::Fixed amount) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->extra_add_gold += amount.ToLong();
}
void StatisticsManager::BuyHeroCostGold(int32_t session_id, int32_t gold) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->buy_hero_cost_gold += gold;
}
void StatisticsManager::AddRefreshShopCostGold(int32_t session_id, int32_t gold) {
    PlayerStatisVO* player = CheckStatisticsPlayer(session_id);
    if (!player) return;
    player->refresh_shop_cost_gold += gold;
    player->gacha_count += 1;
}
void StatisticsManager::SetPopulationLevel(int32_t session_id, int32_t level) {
    if (PlayerStatisVO* player = Existing(session_id)) player->population_level = level;
}
void StatisticsManager::UpdatePopLimit(int32_t session_id, int32_t pop_limit) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->pop_limit = pop_limit;
}

// Heroes.

void StatisticsManager::AddNeedHeroNum(int32_t session_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->wish_list_times += 1;
}
void StatisticsManager::AddHeroStarupCount(int32_t session_id, int32_t star) {
    PlayerStatisVO* player = CheckStatisticsPlayer(session_id);
    if (!player) return;
    player->hero_starup_count += 1;
    if (star == BATTLE_DEFINE::HERO_MAX_STAR) player->full_star_hero_num += 1;
}
void StatisticsManager::AddUseHeroCount(int32_t session_id, int32_t colour) {
    PlayerStatisVO* player = CheckStatisticsPlayer(session_id);
    if (!player) return;
    if (colour == HeroColour::blue) player->use_blue_hero_count += 1;
    if (colour == HeroColour::purple) player->use_purple_hero_count += 1;
    if (colour == HeroColour::orange) player->use_orange_hero_count += 1;
}
void StatisticsManager::AddUseHeroSkillCount(int32_t session_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->use_hero_skill_count += 1;
}
void StatisticsManager::AddHeroGold(int32_t session_id, int32_t hero_smid, int64_t gold) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->AddHeroGold(hero_smid, gold);
}
void StatisticsManager::AddFetter(int32_t session_id, int32_t bond_index) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->used_fetters_list.Add(bond_index);
}
void StatisticsManager::Dizzy(int32_t caster_smid, int32_t frames) {
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(caster_smid);
    if (!hero) return;
    if (PlayerStatisVO* player = CheckStatisticsPlayer(hero->player_session_id)) {
        player->AddCtrlTime(hero->hero_original_id, frames);
    }
}

// Sharing.

void StatisticsManager::AddShareHeroBought(int32_t session_id, int32_t hero_config_id) {
    PlayerStatisVO* player = CheckStatisticsPlayer(session_id);
    if (!player) return;
    player->share_hero_shop += 1;
    player->share_hero_success[hero_config_id] += 1;
}
void StatisticsManager::AddShareHeroBackpack(int32_t session_id, int32_t hero_config_id) {
    PlayerStatisVO* player = CheckStatisticsPlayer(session_id);
    if (!player) return;
    player->share_hero_backpack += 1;
    player->share_hero_success[hero_config_id] += 1;
}
void StatisticsManager::AddTeammateBuyYourOrangeHeroNum(int32_t session_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id))
        player->teammate_buy_your_orange_hero_num += 1;
}
void StatisticsManager::AddBuyShareHero(int32_t session_id, int32_t hero_config_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id))
        player->buy_share_hero[hero_config_id] += 1;
}
void StatisticsManager::AddBuyTeammateHeroTimes(int32_t session_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->buy_teammate_hero_times += 1;
}
void StatisticsManager::ShareEquipSuccess(int32_t session_id, int32_t equipment_config_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id))
        player->share_equip_success[equipment_config_id] += 1;
}

// Equipment, buffs and items.

void StatisticsManager::AddObtainEquip(int32_t session_id, int32_t equipment_config_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id))
        player->obtain_equip.push_back(equipment_config_id);
}
void StatisticsManager::AddBuyEquipCount(int32_t session_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->buy_equip_count += 1;
}
void StatisticsManager::AddSynthesisEquipCount(int32_t session_id, int32_t count) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->synthesis_equip_num += count;
}
void StatisticsManager::AddSmeltFormula(int32_t session_id, int32_t formula_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id))
        player->used_equip_combine_list.push_back(formula_id);
}
void StatisticsManager::AddAlchemyObtainEquip(int32_t session_id, int32_t equipment_config_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id))
        player->alchemy_obtain_map[equipment_config_id] += 1;
}
void StatisticsManager::AddEquipShow(int32_t session_id, int32_t equipment_config_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id))
        player->equips_show[equipment_config_id] += 1;
}
void StatisticsManager::AddEquipSelect(int32_t session_id, int32_t equipment_config_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id))
        player->equips_select[equipment_config_id] += 1;
}
void StatisticsManager::AddEquipSell(int32_t session_id, int32_t equipment_config_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id))
        player->equips_sell[equipment_config_id] += 1;
}
void StatisticsManager::AddUseItem(int32_t session_id, int32_t item_config_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id))
        player->use_item_dict[item_config_id] += 1;
}
void StatisticsManager::AddBuySoulBuffNum(int32_t session_id, int32_t buff_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->buy_soul_buff_num[buff_id] += 1;
}
void StatisticsManager::AddUseFormation(int32_t session_id, int32_t formation_config_id, int32_t trigger_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id))
        player->use_formation.Add(formation_config_id, trigger_id);
}
void StatisticsManager::AddActivatedFormation(int32_t session_id, int32_t formation_id, int32_t anima_index) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id))
        player->activated_formation[formation_id].Add(anima_index);
}
void StatisticsManager::AddActivatedAnima(int32_t session_id, int32_t anima_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->activated_anima.Add(anima_id);
}

// Perks.

void StatisticsManager::AddHykesShow(int32_t session_id, const std::vector<int32_t>& hykes_ids) {
    PlayerStatisVO* player = CheckStatisticsPlayer(session_id);
    if (!player) return;
    for (const int32_t hykes_id : hykes_ids) player->hykes_show[hykes_id] += 1;
}
void StatisticsManager::AddHykesSelect(int32_t session_id, int32_t hykes_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->hykes_select[hykes_id] += 1;
}
void StatisticsManager::SetHykes(int32_t session_id, const tolvi::FixedArray<int32_t>& hykes_ids) {
    PlayerStatisVO* player = CheckStatisticsPlayer(session_id);
    if (!player) return;
    const auto known = player->hykes_dict.Get();
    tolvi::OrderedMap<int32_t, int32_t> buffs;
    for (const int32_t hykes_id : hykes_ids) {
        const int32_t* buff = known->Find(hykes_id);
        buffs.Add(hykes_id, buff ? *buff : -1);
    }
    player->hykes_dict.Set(std::move(buffs));
}
void StatisticsManager::SetHykes(int32_t session_id, int32_t hykes_id, int32_t buff_id) {
    PlayerStatisVO* player = CheckStatisticsPlayer(session_id);
    if (player) player->hykes_dict.Change([&](auto& buffs) { buffs[hykes_id] = buff_id; });
}

// Enemies.

void StatisticsManager::EventAddLog(int64_t attacker, BigInt damage, bool is_critical, bool is_killed,
                                    int32_t owner_session_id, int32_t enemy_type) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(static_cast<int32_t>(attacker >> 32))) {
        player->AddLog(static_cast<int32_t>(attacker), damage, is_critical, is_killed, owner_session_id,
                       enemy_type);
    }
}
void StatisticsManager::AddEnemy(int32_t session_id, std::string_view enemy_prefab) {
    PlayerStatisVO* player = CheckStatisticsPlayer(session_id);
    if (player && !player->enemy_prefabs.contains(enemy_prefab)) player->enemy_prefabs.emplace(enemy_prefab);
}
void StatisticsManager::AddPlaceMonsterNum(int32_t session_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->place_monster_num += 1;
}
// On the main thread, and only while the battle is shown.
void StatisticsManager::AddBoss(int32_t session_id, int32_t boss_smid) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) {
        player->boss_list.Add({.boss_id = boss_smid, .make_time = TimeUtils::GetCurrentTimeIndex()});
    }
}
void StatisticsManager::AddKillCount(int32_t session_id, int32_t enemy_smid, int32_t enemy_type) {
    PlayerStatisVO* player = CheckStatisticsPlayer(session_id);
    if (!player) return;
    if (enemy_type == EnemyType::NORMAL || enemy_type == EnemyType::GOLD_ENEMY) {
        player->kill_monster_num += 1;
        return;
    }
    player->kill_boss_num += 1;
    if (enemy_type == EnemyType::EQUIT_CHARGING_BOSS) player->kill_equip_boss_num += 1;
    const tolvi::FixedArray<BossVO> bosses = player->boss_list.GetReadOnlyArray();
    const int place = bosses.FindIndex([&](const BossVO& boss) { return boss.boss_id == enemy_smid; });
    if (place < 0) return;
    BossVO boss = bosses[place];
    boss.is_dead = true;
    player->boss_list.Set(place, boss);
}
void StatisticsManager::AddGoldBossDamage(int32_t session_id, const BigInt& damage) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->gold_boss_damage += damage;
}
void StatisticsManager::ClearGoldBossDamage(int32_t session_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->gold_boss_damage = 0;
}

// The battle.

void StatisticsManager::SetNeverReachedMonsterNumLimit(int32_t session_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id))
        player->never_reached_monster_num_limit = false;
}
void StatisticsManager::SetPlayerIsBlue(int32_t session_id, bool is_blue) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->is_blue = is_blue;
}
void StatisticsManager::SetPlayerHP(int32_t session_id, bool is_blue, int32_t current_hp, int32_t total_hp) {
    PlayerStatisVO* player = CheckStatisticsPlayer(session_id);
    if (!player) return;
    raid_phase_1_full_hp_ = false;
    if (player->is_blue != is_blue) return;
    player->player_hp = current_hp;
    player->total_hp = total_hp;
}
void StatisticsManager::UpdateWaveData(int32_t wave, int32_t time_index) {
    if (!init_finish_ || wave == current_wave_ || time_index == current_wave_start_time_index_) return;
    for (const Player& player : Players()) player->UpdateWaveData(wave, time_index);
    current_wave_ = wave;
    current_wave_start_time_index_ = time_index;
}
void StatisticsManager::FailByFinalBoss(int32_t session_id) {
    if (PlayerStatisVO* player = CheckStatisticsPlayer(session_id)) player->fail_by_final_boss = true;
}
void StatisticsManager::SetDataWhenBattleResult(bool goes_on) {
    if (!init_finish_) return;
    for (const Player& player : Players()) {
        if (PlayerInGameManager::GetPlayer(player->session_id)) player->SetDataWhenBattleResult(goes_on);
    }
    if (goes_on) return;
    // What still falls, or is still earned, is no part of the result.
    IgnoreBattle();
    init_finish_ = false;
}
void StatisticsManager::SetMVP(int32_t session_id) {
    const Player player = GetPlayerStaisVO(session_id);
    if (!player) return;
    const std::vector<Player> players = Players();
    const auto is_better = [&](const Player& other) {
        return other->damage > player->damage || other->power > player->power ||
               other->kill_count > player->kill_count || other->dpg > player->dpg;
    };
    if (players.size() < 2 || std::any_of(players.begin(), players.end(), is_better)) player->is_mvp = false;
}

}  // namespace game

INSTANCE(game::StatisticsManager)
