#include "battle/raid/raid_data.h"

#include <algorithm>

#include "base/fake_random.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/heroes/ditai_manager.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_game_event_manager.h"
#include "battle/loop/battle_start.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/lasting_news.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/players/raid_players.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_message.h"
#include "battle/raid/raid_phases.h"
#include "battle/statistics/statistics_exports.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"

namespace game {

using engine::BigInt;
using engine::Shared;

namespace {

constexpr int32_t cannonball = 60;  // frames on its way
constexpr int32_t usual_black_store_wave = 21;

int32_t OwnSessionId() {
    return BattleUserDBManager::Instance().current_session_id;
}

RaidPlayerInGameVO* PlayerOf(int32_t session_id) {
    return dynamic_cast<RaidPlayerInGameVO*>(PlayerInGameManager::GetPlayer(session_id));
}

}  // namespace

void RaidGameDataInBattleManager::Init(const BattleStart& start, const RaidRoom& room) {
    level_ = room.level;
    phase_ = room.phase;
    difficulty_ = room.difficulty;
    room_index_ = room.room_index;
    real_game_over_ = is_time_up_ = false;
    raid_in_game_vo_.Set(FindRaidPhase(room.level, room.phase).battle(room));
    Start(start.game_mode, start.battle_level, 1, start.season_heroes);
    InitCardPool(CardPools::RedCards::ByTask, {}, CardPools::Bans::AreChoice);

    std::vector<int32_t> session_ids;
    for (const auto& player : PlayerInGameManager::Instance()->player_info_list.GetReadOnlyArray()) {
        session_ids.push_back(player->session_id);
    }
    raid_task_manager_.Init(session_ids);
    raid_hykes_manager_.Init(session_ids);

    const RaidPhases* phase =
        RaidConfigManager::Instance().GetRaidPhaseByPhaseId(room.phase, room.level, room.difficulty);
    const int32_t seats = ItemAt(FieldOf(phase, &RaidPhases::number), room.room_index);
    ditai_count_ = DitaiManager::Instance().GetDitaiLength() / std::max(seats, 1);
}

void RaidGameDataInBattleManager::FrameUpdate() {
    if (!battle_runing()) return;
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (now != 0) {
        Cards().FrameUpdate(current_wave());
        for (const RaidTaskInBattleManager::Finished& task : raid_task_manager_.FrameUpdate()) {
            ApplyTaskOutcome(task.session_id, task.task_id, task.is_done);
        }
        FireCannons(now);
        CheckWaveStart(now);
    }
    if (RaidBasicVO* vo = Vo()) vo->Update();
}

// Waves.

int32_t RaidGameDataInBattleManager::BlackStoreWave() const {
    return FieldOr(SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::CAN_REFRESH_SHOP_WAVE),
                   &SystemVO::intvalue, usual_black_store_wave);
}

void RaidGameDataInBattleManager::OnWaveChanged(int32_t wave, int32_t) {
    PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players || wave != BlackStoreWave() || players->black_store.IsOpen()) return;
    players->black_store.Open(game_mode_);
    players->RefreshPopulationData();
}

void RaidGameDataInBattleManager::BeforePlayersStartWave(int32_t wave) {
    HykesInGameManager::Instance().SetWave(wave);
    BattleGameEventManager::Instance().SetWave(wave);
}

// Enemies that shell pads.

void RaidGameDataInBattleManager::LimitedTimeEnemyUpdate(int32_t smid, int32_t cannon_cd,
                                                         int32_t session_id) {
    if (cannon_cd < 1) return RemoveLimitedTimeEnemy(smid);
    if (limited_wave_ != current_wave()) {
        // The time of enemies from earlier waves is over.
        limited_wave_ = current_wave();
        for (const auto& [enemy, shooter] : std::exchange(limited_time_enemy_dict_, {})) {
            EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(enemy);
            if (shooter.session_id == OwnSessionId())
                Show(EVENT_DEFINE::RAID_SHOW_ATTACK_HERO, shooter.ditai_index, 0, false);
        }
        cannon_time_list_.clear();
    }
    AddLimitedTimeEnemy(smid, cannon_cd, session_id);
    if (session_id == OwnSessionId()) Show(EVENT_DEFINE::RAID_SHOW_CANNON_ENEMY_EFFECT, smid);
}

// One number is drawn in any case.
int32_t RaidGameDataInBattleManager::DrawPad(int32_t session_id) const {
    constexpr int32_t aims_at_heroes = 2;  // difficulty
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const auto seat = static_cast<int32_t>(std::ranges::find(sites, session_id) - sites.begin());
    const int32_t pad = tolvi::FakeRandom::Range(0, ditai_count_) + seat * ditai_count_;
    const PlayerInGameVO* player = PlayerOf(session_id);
    if (difficulty_ != aims_at_heroes || !player) return pad;
    std::vector<int32_t> taken;
    for (int32_t i = 0; i < DitaiManager::Instance().GetDitaiLength(); ++i) {
        if (player->heroInBattleDitaiIndex.ContainsKey(i)) taken.push_back(i);
    }
    return taken.empty() ? pad : taken[static_cast<size_t>(pad) % taken.size()];
}

void RaidGameDataInBattleManager::AddLimitedTimeEnemy(int32_t smid, int32_t cannon_cd, int32_t session_id) {
    const RaidLimitedTimeEnemyVO enemy{.session_id = session_id,
                                       .enemy_smid = smid,
                                       .next_cannon_time_index = TimeUtils::GetCurrentTimeIndex() + cannon_cd,
                                       .ditai_index = DrawPad(session_id),
                                       .cannon_cd = cannon_cd};
    limited_time_enemy_dict_[smid] = enemy;
    cannon_time_list_[enemy.next_cannon_time_index].push_back(smid);
    if (session_id == OwnSessionId()) {
        const int32_t shot = enemy.next_cannon_time_index;
        ShowWhile(
            [this, smid, shot] {
                const auto aims = limited_time_enemy_dict_.find(smid);
                return aims != limited_time_enemy_dict_.end() && aims->second.next_cannon_time_index == shot;
            },
            [pad = enemy.ditai_index, shot] { EVENT_DEFINE::RAID_SHOW_ATTACK_HERO.Queue(pad, shot, true); });
    }
}

void RaidGameDataInBattleManager::RemoveLimitedTimeEnemy(int32_t smid) {
    const auto gone = limited_time_enemy_dict_.extract(smid);
    if (!gone) return;
    const RaidLimitedTimeEnemyVO& enemy = gone.mapped();
    const auto shot = cannon_time_list_.find(enemy.next_cannon_time_index);
    if (shot != cannon_time_list_.end()) {
        std::erase(shot->second, smid);
        if (shot->second.empty()) cannon_time_list_.erase(shot);
    }
    if (enemy.session_id == OwnSessionId())
        Show(EVENT_DEFINE::RAID_SHOW_ATTACK_HERO, enemy.ditai_index, 0, false);
    if (limited_time_enemy_dict_.empty()) ShowLive(EVENT_DEFINE::HIDE_FINAL_BOSS_HP);
}

void RaidGameDataInBattleManager::FireCannons(int32_t now) {
    const auto due = cannon_time_list_.extract(now);
    if (!due) return;
    for (const int32_t smid : due.mapped()) {
        const auto found = limited_time_enemy_dict_.find(smid);
        if (found == limited_time_enemy_dict_.end()) continue;
        const RaidLimitedTimeEnemyVO enemy = found->second;
        std::vector<int32_t> pads = DitaiManager::Instance().GetNeighbour(enemy.ditai_index);
        pads.push_back(enemy.ditai_index);
        Show(EVENT_DEFINE::RAID_CANNON_FIRE, enemy.session_id, enemy.ditai_index);
        DelayFrameManager::Instance().AddAction(
            now + cannonball, [this, enemy, pads = std::move(pads)] { Shoot(enemy, pads); });
    }
}

void RaidGameDataInBattleManager::Shoot(const RaidLimitedTimeEnemyVO& enemy,
                                        const std::vector<int32_t>& pads) {
    StatisticsManager::Instance().UpdateRaidHeroBeHit();
    InGameShopManager::LevelDownHeroInBattleByDitais(enemy.session_id, pads);
    const auto found = limited_time_enemy_dict_.find(enemy.enemy_smid);
    if (found != limited_time_enemy_dict_.end())
        AddLimitedTimeEnemy(enemy.enemy_smid, found->second.cannon_cd, enemy.session_id);
}

// The end.

void RaidGameDataInBattleManager::Gameover(bool is_blue_win) {
    if (!End()) return;
    engine::LogInfo("Gameover");
    SendRaidSync(SyncMeaasgeType::Room_Result, {is_blue_win ? 1 : 0});
    if (is_blue_win) Show(EVENT_DEFINE::RAID_WAIT_WIN, true);
}

void RaidGameDataInBattleManager::RealGameOver(bool is_blue_win) {
    if (real_game_over_.exchange(true)) return;
    engine::LogInfo("RealGameOver");
    End();
    StatisticsManager& statistics = StatisticsManager::Instance();
    statistics.SetDataWhenBattleResult();
    statistics.SetMVP(OwnSessionId());
    C2S_RaidBattleResult result{.is_win = is_blue_win,
                                .wave_index = is_blue_win ? current_wave() : current_wave() - 1,
                                .mistake = statistics.raid_phase_2_mistake(),
                                .full_hp = statistics.raid_phase_1_full_hp(),
                                .be_hit = statistics.raid_l_2_phase_1_hero_be_hit()};
    for (const int32_t session_id : statistics.GetPlayerStaisSmids()) {
        const Shared<PlayerStatisVO> player = statistics.GetPlayerStaisVO(session_id);
        if (player) result.used_heroes[session_id] = StatisticsExports::ExportBattleHeroStatistics(*player);
    }
    EVENT_DEFINE::RAID_BATTLE_RESULT.Raise(result);
    Show(EVENT_DEFINE::RAID_WAIT_WIN, false);
}

void RaidGameDataInBattleManager::GameOverBySyncMessage(bool is_win, bool is_me) {
    if (real_game_over_) return;
    engine::LogInfo("GameOverBySyncMessage ================ ", is_win ? "True" : "False");
    BattleUserDBManager::Instance().userDB.is_other_room_lose = !is_me;
    RealGameOver(is_win);
}

void RaidGameDataInBattleManager::ForceGameOver() {
    if (!init_finish() || real_game_over_.exchange(true)) return;
    End();
    EVENT_DEFINE::FORCE_BATTLE_RESULT.Raise();
}

// Whoever leaves has lost this battle for himself; the others go on.
void RaidGameDataInBattleManager::QuitGame() {
    ForceGameOver();
}

void RaidGameDataInBattleManager::QuitGame(int32_t session_id) {
    SendRaidSync(SyncMeaasgeType::Player_Quit, {session_id});
    if (RaidBasicVO* vo = Vo()) vo->QuitGame(session_id);
}

void RaidGameDataInBattleManager::Clear() {
    BaseGameDataInBattleManager::Clear();
    real_game_over_ = false;
    limited_wave_ = -1;
    limited_time_enemy_dict_.clear();
    cannon_time_list_.clear();
    raid_task_manager_.Clear();
    raid_hykes_manager_.Clear();
    task_history_.Set({});
    phase_ = room_index_ = -1;
    // States that end may ask for players who are gone.
    if (RaidBasicVO* vo = Vo()) engine::Guard("raid", [&] { vo->Clear(); });
    raid_in_game_vo_.Set({});
}

void RaidGameDataInBattleManager::AddTo(StateDigest& digest) const {
    BaseGameDataInBattleManager::AddTo(digest);
    digest.AddAll(real_game_over_.load(), limited_wave_);
    for (const auto& [smid, enemy] : limited_time_enemy_dict_) {
        digest.AddAll(smid, enemy.ditai_index, enemy.next_cannon_time_index);
    }
    raid_task_manager_.AddTo(digest);
    raid_hykes_manager_.AddTo(digest);
    if (const RaidBasicVO* vo = Vo()) vo->AddTo(digest);
}

// For screens.

int32_t RaidGameDataInBattleManager::GetEnemyLimit() const {
    const auto vo = GetVo();
    return vo ? vo->GetEnemyLimit() : 0;
}
int32_t RaidGameDataInBattleManager::GetGameOverTime() const {
    const auto vo = GetVo();
    return vo ? vo->game_over_time() : -1;
}
BaseGameDataInBattleManager::BaseHp RaidGameDataInBattleManager::BaseOf(bool is_blue) const {
    const auto vo = GetVo();
    return vo && is_blue ? vo->Base() : BaseHp();
}
CrystalPos RaidGameDataInBattleManager::GetOwnerCrystalPos(int32_t session_id) const {
    const auto vo = GetVo();
    return vo ? vo->GetOwnerCrystalPos(session_id) : CrystalPos();
}
CrystalPos RaidGameDataInBattleManager::GetSelfCrystalPos(int32_t session_id) const {
    const auto vo = GetVo();
    return vo ? vo->GetSelfCrystalPos(session_id) : CrystalPos();
}
std::vector<std::set<int32_t>> RaidGameDataInBattleManager::GetCurrentChooses() const {
    const auto vo = GetVo();
    return vo ? vo->GetCurrentChooses() : std::vector<std::set<int32_t>>();
}

// What the rooms decide.

void RaidGameDataInBattleManager::ResetToIdle() {
    if (RaidBasicVO* vo = Vo()) vo->SetState(RaidBasicVO::STATE_RAID_IDLE);
}

template <class... Arguments>
void RaidGameDataInBattleManager::Make(std::string_view state, const Arguments&... arguments) {
    if (RaidBasicVO* vo = Vo()) vo->SetState(state, tolvi::StateData(arguments...));
}

void RaidGameDataInBattleManager::MakeBossClone(int32_t phase_3_index, int32_t args) {
    Make(RaidBasicVO::STATE_RAID_BOSS_CLONE, phase_3_index, args);
}
void RaidGameDataInBattleManager::MakeBossCloneWithShield(int32_t task_count, int64_t shield_value,
                                                          int32_t shield_stack_interval) {
    Make(RaidBasicVO::STATE_RAID_BOSS_CLONE, task_count, shield_value, shield_stack_interval);
}
void RaidGameDataInBattleManager::MakePhase_3_2_Boss(int32_t phase_3_index) {
    Make(RaidBasicVO::STATE_RAID_P_3_2_BOSS, phase_3_index);
}
void RaidGameDataInBattleManager::MakePhase_3_3_Boss(const P3SwitchStateVO& state) {
    Make(RaidBasicVO::STATE_RAID_P_3_3_BOSS, state);
}
void RaidGameDataInBattleManager::MakeL2P32Boss(int32_t phase_3_index, const BigInt& boss_hp) {
    Make(RaidBasicVO::STATE_RAID_L_2_P_3_2_BOSS, phase_3_index, boss_hp);
}
void RaidGameDataInBattleManager::MakeL2Phase33Boss(int32_t phase_3_index, const BigInt& boss_hp) {
    Make(RaidBasicVO::STATE_RAID_L_2_P_3_3_BOSS, phase_3_index, boss_hp);
}
void RaidGameDataInBattleManager::MakeL3P23Boss() {
    if (RaidBasicVO* vo = Vo()) vo->SetState(RaidBasicVO::STATE_RAID_L_3_P_2_BOSS);
}
void RaidGameDataInBattleManager::MakeL3P32Boss(const BigInt& boss_hp, bool has_shield) {
    Make(RaidBasicVO::STATE_RAID_L_3_P_3_2_BOSS, boss_hp, has_shield);
}
void RaidGameDataInBattleManager::MakeL3P33Boss(int32_t phase_3_index, const BigInt& boss_hp) {
    Make(RaidBasicVO::STATE_RAID_L_3_P_3_3_BOSS, phase_3_index, boss_hp);
}
void RaidGameDataInBattleManager::MakeL4P1Boss(int32_t phase_3_index, const BigInt& boss_hp) {
    Make(RaidBasicVO::STATE_RAID_L_4_P_1_BOSS, phase_3_index, boss_hp);
}
void RaidGameDataInBattleManager::MakeL4P3Boss(int32_t phase_3_index, const BigInt& boss_hp) {
    Make(RaidBasicVO::STATE_RAID_L_4_P_3_BOSS, phase_3_index, boss_hp);
}
void RaidGameDataInBattleManager::MakeL4P3VoteEnemy(int32_t vote_time, const Options& enemy_hykes_ids) {
    Make(RaidBasicVO::STATE_RAID_VOTE_ENEMY, vote_time, enemy_hykes_ids);
}
void RaidGameDataInBattleManager::MakeL4P3VoteBuff(int32_t vote_time, const Options& buff_hykes_ids) {
    Make(RaidBasicVO::STATE_RAID_VOTE_BUFF, vote_time, buff_hykes_ids);
}

void RaidGameDataInBattleManager::SetPlayerColor(int32_t session_id, RaidPlayerColor color) {
    if (RaidPlayerInGameVO* player = PlayerOf(session_id)) player->player_color = color;
}
void RaidGameDataInBattleManager::SetAllPlayerColorNone() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) return;
    for (const int32_t session_id : players->player_session_ids.GetReadOnlyArray()) {
        SetPlayerColor(session_id, RaidPlayerColor::NONE);
    }
}
void RaidGameDataInBattleManager::AddHykesToAllPlayers(const std::vector<int32_t>& hykes_ids) {
    raid_hykes_manager_.AddHykesToAllPlayers(hykes_ids);
}

// Tasks.

void RaidGameDataInBattleManager::ApplyTaskOutcome(int32_t session_id, int32_t task_id, bool is_reward) {
    const RaidTaskConfigVO* task = RaidBattleConfigManager::Instance().GetRaidInGameTaskConfigVO(task_id);
    RaidPlayerInGameVO* player = PlayerOf(session_id);
    if (!task || !player) return;
    const int32_t gold = is_reward ? task->reward_gold : task->penalty_gold;
    const int32_t soul = is_reward ? task->reward_soul : task->penalty_soul;
    if (gold != 0) player->SetGold(player->gold() + gold);
    if (soul != 0) player->SetSoul(player->soul() + soul);
    task_history_.Change([&](auto& histories) { histories[session_id].emplace_back(task_id, is_reward); });

    const std::vector<int32_t>& types = is_reward ? task->reward_buff_type : task->penalty_buff_type;
    const auto& values = is_reward ? task->reward_buff_value : task->penalty_buff_value;
    for (size_t i = 0; i < std::min(types.size(), values.size()); ++i) {
        BuffManagerV2::Instance().AddBuff({.source = session_id,
                                           .target = session_id,
                                           .ppline_id = -1,
                                           .type = static_cast<TriggerBuffType>(types[i]),
                                           .BuffValue = values[i]});
    }
    player->ApplyRuntimeTriggers(is_reward ? task->reward_trigger_type : task->penalty_trigger_type,
                                 is_reward ? task->reward_trigger_id : task->penalty_trigger_id);
    if (session_id == OwnSessionId())
        Show(EVENT_DEFINE::RAID_L4_P3_TASK_PLAYER_COMPLETED_TIPS, task_id, is_reward);
}

RaidGameDataInBattleManager::TaskHistory RaidGameDataInBattleManager::GetTaskHistory(
    int32_t session_id) const {
    const auto histories = task_history_.Get();
    const auto found = histories->find(session_id);
    return found == histories->end() ? TaskHistory() : found->second;
}

Refusal RaidGameDataInBattleManager::AcceptAvailableTask(int32_t session_id) {
    if (!PlayerOf(session_id)) return Refusal::no_such_player;
    const RaidTaskConfigVO* offered = raid_task_manager_.GetAvailableTask(session_id);
    if (!offered) {
        engine::LogWarning("AcceptAvailableTask: 玩家", session_id, " 无待接任务");
        return Refusal::no_such_thing;
    }
    if (!raid_task_manager_.AcceptTask(session_id, *offered)) return Refusal::already_there;
    raid_task_manager_.InitAvailableTask(session_id);
    if (session_id == OwnSessionId()) Show(EVENT_DEFINE::RAID_L4_P3_TASK_ACCEPT);
    return Refusal::none;
}

Refusal RaidGameDataInBattleManager::RefreshAvailableTask(int32_t session_id) {
    constexpr int32_t lets_choose = 1;  // difficulty
    if (!PlayerOf(session_id)) return Refusal::no_such_player;
    if (difficulty_ != lets_choose) return Refusal::not_allowed_in_level;
    return raid_task_manager_.RefreshAvailableTask(session_id) ? Refusal::none : Refusal::no_soul;
}

Refusal RaidGameDataInBattleManager::OnL4P3PlayerVote(int32_t session_id, int32_t choice) {
    if (!PlayerOf(session_id)) return Refusal::no_such_player;
    EVENT_DEFINE::RAID_L4_P3_VOTE_CHOOSE.Raise(session_id, choice);
    return Refusal::none;
}

}  // namespace game

INSTANCE(game::RaidGameDataInBattleManager)
