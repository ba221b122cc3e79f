#include "battle/players/raid_players.h"

#include <algorithm>

#include "base/fake_random.h"
#include "battle/commands/soul_shop.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_events.h"
#include "battle/robots/robot_players.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/units/unit_records.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/heroes/hero_utils.h"

namespace game {

namespace {

constexpr PlayerRules raid_rules{.refreshes_soul_shop = true,
                                 .updates_soul = true,
                                 .updates_special_hero_shop = true,
                                 .has_timed_pay = true,
                                 .tests_condition = true,
                                 .has_pets = true};

// Of the phase (PhaseBattleVO::args).
enum DebuffArg : int32_t { COOLDOWN = 0, PRICE = 1 };
enum TriggerKind : int32_t { CONDITION = 0, ON_ENEMIES = 1, ON_PLAYER = 2 };

// The same player, as rooms of other modes describe him.
S2C_RoomPlayerState AsRoomPlayer(const S2C_RaidReadyFinishPlayer& player) {
    constexpr int32_t usual_skin = 1200001;  // of the map
    S2C_RoomPlayerState state;
    state.session_id = player.session_id;
    state.name = player.name;
    state.image = player.image;
    state.level = player.level;
    state.guild_id = player.guild_id;
    state.is_blue_team = true;
    state.ornament_map = player.ornament_map;
    state.map_skin = {.id = usual_skin};
    state.ban_pool_card_list = player.selected_heroes;
    state.skill_info = {.id = -1};
    state.equips = player.equips;
    state.equip_combine_list = player.equip_combine_list;
    state.endless_talent_skill_map = player.endless_talent_skill_map;
    state.gve_hero_list = player.gve_hero_list;
    state.hero_soul_unblock = player.hero_soul_unblock;
    state.hero_soul_map = player.hero_soul_map;
    state.triggers = player.triggers;
    state.total_quality = player.total_quality;
    state.wealth_warehouse_level = player.wealth_warehouse_level;
    state.robot_level = RaidRobotLevel(player.session_id);
    return state;
}

}  // namespace

void RaidPlayerInGameVO::Construct(int32_t level, GameMode mode, const S2C_RaidReadyFinishPlayer& player) {
    PlayerInGameVO::Construct(FullStartOf(level, mode, AsRoomPlayer(player)));
    TakeFromLevel(*this);
    pollute_heroes_ = player.pollute_heroes;
    battle_heroes_ = player.selected_heroes;
    const BattleUserDB& raid = BattleUserDBManager::Instance().userDB;
    phase_battle_ =
        RaidBattleConfigManager::Instance().GetPhaseBattleVO(raid.level, raid.phase, raid.difficulty);
}

bool RaidPlayerInGameVO::CanAddDebuffToBoss() const {
    return FieldOf(phase_battle_, &PhaseBattleVO::boss_debuff).Count() > 0 &&
           TimeUtils::GetCurrentTimeIndex() >= next_add_debuff_to_boss_;
}

int32_t RaidPlayerInGameVO::DebuffPrice() const {
    return static_cast<int32_t>(ItemAt(FieldOf(phase_battle_, &PhaseBattleVO::args), PRICE));
}

void RaidPlayerInGameVO::AddDebuffToBoss() {
    next_add_debuff_to_boss_ =
        TimeUtils::GetCurrentTimeIndex() +
        static_cast<int32_t>(ItemAt(FieldOf(phase_battle_, &PhaseBattleVO::args), COOLDOWN));
    const tolvi::Rows<BossDebuffVO>& debuffs = FieldOf(phase_battle_, &PhaseBattleVO::boss_debuff);
    const auto last = static_cast<int32_t>(debuffs.Count()) - 1;
    const int32_t drawn = tolvi::FakeRandom::Range(0, std::max(last, 0));
    const BossDebuffVO* any = RowAt(debuffs, drawn);
    const BossDebuffVO* fixed = RowAt(debuffs, last);
    if (!any || !fixed) return;
    EVENT_DEFINE::ADD_DEBUFF.Raise(any->trigger_type, any->buff_value, fixed->trigger_type,
                                   fixed->buff_value);
    Show(EVENT_DEFINE::RAID_BALL_ATTACK_EFFECT, session_id, drawn);
}

bool RaidPlayerInGameVO::IsPolluteHeroes(int32_t skin_id) const {
    return Has(pollute_heroes_, HeroUtils::GetHeroOriginalId(skin_id));
}

bool RaidPlayerInGameVO::IsNeedConfirmBuyShareHero(int32_t skin_id) const {
    return !Has(battle_heroes_, HeroUtils::GetHeroOriginalId(skin_id));
}

bool RaidPlayerInGameVO::CanMakeDamage(int32_t enemy_type, int32_t enemy_color) {
    const bool has_colour = enemy_type == EnemyType::PHASE_3_BOSS || enemy_type == EnemyType::NORMAL_BOSS;
    return !has_colour || static_cast<int32_t>(player_color.Get()) == enemy_color;
}

void RaidPlayerInGameVO::ApplyRuntimeTriggers(const std::vector<int32_t>& types,
                                              const std::vector<int32_t>& ids) {
    for (size_t i = 0; i < std::min(types.size(), ids.size()); ++i) {
        const int32_t id = ids[i];
        if (id == -1) continue;
        switch (types[i]) {
            case ON_PLAYER:
                player_trigger_list.push_back(id);
                trigger_dispatch.AddTriggerRunTime(session_id, session_id, id);
                break;
            case ON_ENEMIES:
                key_enemy_trigger_list.Add(id);
                break;
            case CONDITION:
                if (HasHeroCondition()) break;
                battle_condition_id = id;
                trigger_dispatch.BattleConditionInit(id);
                break;
            default:
                break;
        }
    }
}

void RaidPlayerInGameVO::Clear() {
    PlayerInGameVO::Clear();
    next_add_debuff_to_boss_ = 2147483647;
    pollute_heroes_.clear();
    battle_heroes_.clear();
}

void RaidPlayerInGameVO::AddTo(StateDigest& digest) const {
    PlayerInGameVO::AddTo(digest);
    digest.AddAll(player_color, next_add_debuff_to_boss_);
}

RaidPlayerInGameManager::RaidPlayerInGameManager() : PlayerInGameManager(raid_rules) {}

void RaidPlayerInGameManager::InitData(int32_t battle_level, GameMode game_mode,
                                       const std::vector<S2C_RaidReadyFinishPlayer>& players) {
    is_init_ = true;
    for (const S2C_RaidReadyFinishPlayer& entry : players) {
        const S2C_RoomPlayerState info = AsRoomPlayer(entry);
        const auto player = tolvi::Make<RaidPlayerInGameVO>(battle_level, game_mode, entry);
        AddPlayer(player, RoomInfoOf(info));
        AddPet(info);
        InGameShopManager::RefreshSoulShop(*player);
    }
    StartPlayers();
}

}  // namespace game
