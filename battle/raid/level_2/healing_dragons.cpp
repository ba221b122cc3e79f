#include <algorithm>
#include <utility>

#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/level_2/dragons.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_waves.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/battle_notice.h"

namespace game {

using engine::BigInt;

namespace {

constexpr int32_t report_interval = 5;  // frames

}  // namespace

// ---- in all rooms

void RaidSyncStateL2P33::OnEnter() {
    constexpr size_t dragons = 2;
    RaidSyncL2P3VO& all = raid_in_game_vo;
    current_phase_3_boss_hp_.assign(dragons, BigInt(all.Arg(DragonArguments::healing_hp)));
    game_over_time_index_ = TimeUtils::GetCurrentTimeIndex() + all.IntArg(DragonArguments::healing_length);
    change_dragon_time_index_ =
        TimeUtils::GetCurrentTimeIndex() + all.IntArg(DragonArguments::healing_change_interval);
    EnterRoom();
    using namespace EVENT_DEFINE;
    Hear(RAID_UPDATE_PHASE_3_BOSS_HP, engine::Bind<&RaidSyncStateL2P33::UpdateBossHP>(this));
    Hear(RAID_PHASE_3_2_BOSS_DEAD, engine::Bind<&RaidSyncStateL2P33::RaidPhase_3_3_BossDead>(this));
}

void RaidSyncStateL2P33::OnExit() {
    DragonFight::OnExit();
    sync_max_hp_interval_time_ = no_frame;
}

void RaidSyncStateL2P33::AddTo(StateDigest& digest) const {
    DragonFight::AddTo(digest);
    digest.Add(sync_max_hp_interval_time_);
}

void RaidSyncStateL2P33::Update() {
    constexpr int32_t flight = 150;  // frames
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (IsTooLate(now)) {
        const auto own = static_cast<size_t>(raid_in_game_vo.room_index());
        const bool has_dragon = own < current_phase_3_boss_hp_.size() && current_phase_3_boss_hp_[own] > 0;
        RaidGameDataInBattleManager::Instance().SetTimeUp();
        RaidGameDataInBattleManager::Instance().Gameover(false);
        if (has_dragon) game::Show(EVENT_DEFINE::RAID_PHASE_THREE_LOSE_EFFECT);
    }
    if (change_dragon_time_index_ != no_frame && now >= change_dragon_time_index_) {
        change_dragon_time_index_ =
            now + flight + raid_in_game_vo.IntArg(DragonArguments::healing_change_interval);
        sync_max_hp_interval_time_ = now + flight + raid_in_game_vo.IntArg(DragonArguments::share_delay);
        ChangeDragonIn(flight);
    }
    if (sync_max_hp_interval_time_ != no_frame && sync_max_hp_interval_time_ < now) {
        sync_max_hp_interval_time_ = no_frame;
        DelayFrameManager::Instance().AddAction(now + flight,
                                                engine::Bind<&RaidSyncStateL2P33::SyncMaxHp>(this));
    }
}

// The weaker one gets what it lacks.
void RaidSyncStateL2P33::SyncMaxHp() const {
    if (current_phase_3_boss_hp_.size() < 2) return;
    const BigInt more = current_phase_3_boss_hp_[0] - current_phase_3_boss_hp_[1];
    const int32_t weaker = more > 0 ? 1 : 0;
    const BigInt missing = more > 0 ? more : -more;
    EVENT_DEFINE::RAID_SYNC_MAX_HP.Raise(weaker, missing);
    const bool is_fallen = current_phase_3_boss_hp_[static_cast<size_t>(weaker)] <= 0;  // and stays so
    if (!is_fallen) game::Show(EVENT_DEFINE::RAID_L2_P3_3_BOSS_ADD_HP_EFFECT, missing);
}

// Also upwards; one that has fallen stays so.
void RaidSyncStateL2P33::UpdateBossHP(int32_t room, const BigInt& hp) {
    const auto place = static_cast<size_t>(room);
    if (place >= current_phase_3_boss_hp_.size() || current_phase_3_boss_hp_[place] <= 0) return;
    current_phase_3_boss_hp_[place] = hp;
    game::Show(EVENT_DEFINE::RAID_L2_P3_3_UPDATE_BOSS_HP, room, hp,
               BigInt(raid_in_game_vo.Arg(DragonArguments::healing_hp)));
}

void RaidSyncStateL2P33::RaidPhase_3_3_BossDead(int32_t room) {
    UpdateBossHP(room, 0);
    if (!AllDead()) return;
    const int32_t changes = changes_;
    raid_in_game_vo.SetState(RaidSyncBasicVO::STATE_RAID_P_3_IDLE);
    raid_in_game_vo.ChangeNextPhase(changes);
}

void RaidSyncStateL2P33::MakeBoss(int32_t color, const BigInt& hp) const {
    RaidGameDataInBattleManager::Instance().MakeL2Phase33Boss(color, hp);
}

void RaidSyncStateL2P33::Show() const {
    game::Show(EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX, raid_in_game_vo.phase_3_index());
    game::Show(EVENT_DEFINE::RAID_PHASE_THREE_STEP_CHANGE);
    game::Show(EVENT_DEFINE::RAID_UPDATE_TIME_OVER_TIME_INDEX, game_over_time_index_);
    for (int32_t room = 0; room < static_cast<int32_t>(current_phase_3_boss_hp_.size()); ++room) {
        game::Show(EVENT_DEFINE::RAID_L2_P3_3_CREATE_BOSS_HP, room,
                   BigInt(raid_in_game_vo.Arg(DragonArguments::healing_hp)));
    }
    ShowDragons();
}

void RaidSyncStateL2P33::ShowDragons() const {
    game::Show(EVENT_DEFINE::RAID_L2_P3_SET_DRAGON_ICON_STATE, raid_in_game_vo.OwnDragon(changes_));
    int32_t room = 0;
    for (const BigInt& hp : current_phase_3_boss_hp_) {
        game::Show(EVENT_DEFINE::RAID_L2_P3_3_UPDATE_BOSS_HP, room++, hp,
                   BigInt(raid_in_game_vo.Arg(DragonArguments::healing_hp)));
    }
    game::Show(EVENT_DEFINE::RAID_UPDATE_NEXT_CHANGE_BOSS_ROOM_INDEX_TIME_INDEX, change_dragon_time_index_);
}

// ---- in a room

BigInt RaidStateL2P33Boss::L2P3DragonVO::Now() const {
    return std::max<BigInt>(total_hp - corrected_damage - under_attack_damage, 0);
}
BigInt RaidStateL2P33Boss::L2P3DragonVO::Heal(const BigInt& most) {
    const BigInt healed = std::min<BigInt>(most, corrected_damage + under_attack_damage);
    corrected_damage -= healed;
    return healed;
}

void RaidStateL2P33Boss::InitWith(const tolvi::StateData& data) {
    color_ = data.Get<int32_t>(0);
    const BigInt total_hp = raid_in_game_vo.Arg(DragonArguments::healing_hp);
    dragon_ = {
        .total_hp = total_hp, .under_attack_damage = 0, .corrected_damage = total_hp - data.Get<BigInt>(1)};
}

void RaidStateL2P33Boss::OnEnter() {
    exit_state_time_index_ =
        TimeUtils::GetCurrentTimeIndex() + raid_in_game_vo.IntArg(DragonArguments::healing_change_interval);
    using namespace EVENT_DEFINE;
    Hear(RAID_SYNC_MAX_HP, engine::Bind<&RaidStateL2P33Boss::SyncMaxHp>(this));
    Hear(ADD_PHASE_3_BOSS, engine::Bind<&RaidStateL2P33Boss::AddSync_3_Boss>(this));
    Hear(ADD_PHASE_3_BOSS_CLONE, engine::Bind<&RaidStateL2P33Boss::AddSync_3_BossCloneHP>(this));
    Hear(RAID_CLONE_BOSS_DEAD, engine::Bind<&RaidStateL2P33Boss::BossCloneDead>(this));
    Hear(PLAYER_UNDER_ATTACK_BY_ENEMY, engine::Bind<&RaidStateL2P33Boss::EnemyAddHP>(this));
    RaidMakeEnemyManager::Instance().MakePhase_3_Boss(color_, {1});
}

void RaidStateL2P33Boss::OnExit() {
    for (const auto& [smid, unit] : phase_3_boss_hp_) EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(smid);
    phase_3_boss_hp_.clear();
    for (const int32_t smid : std::exchange(phase_3_boss_clone_hp_, {})) {
        EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(smid);
        game::Show(EVENT_DEFINE::RAID_L2_P3_3_REMOVE_ENEMY_EFFECT, smid);
        game::Show(EVENT_DEFINE::RAID_L2_P3_3_CHANGE_MAKE_BOSS, smid);
    }
    game::Show(EVENT_DEFINE::RAID_L2_P3_DRAGON_CHAGNE_STATE, color_,
               static_cast<int32_t>(DragonState::LEAVE));
    next_report_ = exit_state_time_index_ = next_add_hp_time_index_ = no_frame;
}

void RaidStateL2P33Boss::Show() const {
    for (const int32_t smid : phase_3_boss_clone_hp_)
        game::Show(EVENT_DEFINE::RAID_L2_P3_3_ADD_ENEMY_EFFECT, smid);
}

void RaidStateL2P33Boss::AddTo(StateDigest& digest) const {
    digest.AddAll(dragon_.total_hp, dragon_.under_attack_damage, dragon_.corrected_damage, next_report_,
                  exit_state_time_index_, next_add_hp_time_index_);
    for (const auto& [smid, unit] : phase_3_boss_hp_) digest.AddAll(smid, unit.current_hp, unit.total_hp);
    digest.AddList(phase_3_boss_clone_hp_);
}

void RaidStateL2P33Boss::Update() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (now >= exit_state_time_index_) {
        next_report_ = now;
        raid_in_game_vo.SetState(RaidBasicVO::STATE_RAID_IDLE);
    }
    if (next_report_ != no_frame && now >= next_report_) ReportHealth(now);
    if (next_add_hp_time_index_ != no_frame && next_add_hp_time_index_ < now) HealByClones(now);
}

// Units of the boss.

void RaidStateL2P33Boss::AddSync_3_Boss(int32_t smid, int32_t owner, const BigInt& hp, int32_t group) {
    phase_3_boss_hp_[smid] = {
        .smid = smid, .session_id = owner, .current_hp = hp, .total_hp = hp, .pos_index = group};
    if (next_report_ == no_frame) next_report_ = TimeUtils::GetCurrentTimeIndex() + report_interval;
}

void RaidStateL2P33Boss::CountDamage() {
    dragon_.under_attack_damage = 0;
    for (const auto& [smid, unit] : phase_3_boss_hp_)
        dragon_.under_attack_damage += std::max<BigInt>(unit.total_hp - unit.current_hp, 0);
}

void RaidStateL2P33Boss::ReportHealth(int32_t now) {
    next_report_ = now + report_interval;
    for (auto& [smid, unit] : phase_3_boss_hp_) {
        const HpComponentData* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid);
        if (health) unit.current_hp = health->hp.Get();
    }
    CountDamage();
    const BigInt left = dragon_.Now();
    if (left > 0) {
        SendRaidSync(SyncMeaasgeType::Update_Phase_3_Boss_HP, {left});
        return;
    }
    for (const auto& [smid, unit] : phase_3_boss_hp_) EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(smid);
    SendRaidSync(SyncMeaasgeType::Phase_3_Boss_Dead);
    raid_in_game_vo.SetState(RaidBasicVO::STATE_RAID_IDLE);
}

// What heals it.

void RaidStateL2P33Boss::HealByClones(int32_t now) {
    if (phase_3_boss_clone_hp_.empty()) {
        next_add_hp_time_index_ = no_frame;  // until the next ones come
        return;
    }
    CountDamage();
    const auto clones = static_cast<int64_t>(phase_3_boss_clone_hp_.size());
    const BigInt healed = dragon_.Heal(BigInt(raid_in_game_vo.Arg(DragonArguments::heal_by_clone)) * clones);
    next_report_ = now + 1;
    next_add_hp_time_index_ = now + raid_in_game_vo.IntArg(DragonArguments::heal_interval);
    game::Show(EVENT_DEFINE::RAID_L2_P3_3_ADD_HP_EFFECT, healed);
}

void RaidStateL2P33Boss::EnemyAddHP(bool, int32_t attack) {
    const BigInt healed = dragon_.Heal(BigInt(raid_in_game_vo.Arg(DragonArguments::heal_by_attack)) *
                                       static_cast<int64_t>(attack));
    if (next_report_ == no_frame) next_report_ = TimeUtils::GetCurrentTimeIndex() + report_interval;
    game::Show(EVENT_DEFINE::RAID_L2_P3_3_ADD_HP_EFFECT, healed);
}

// Whichever it is that gains health, clones come in both rooms.
void RaidStateL2P33Boss::SyncMaxHp(int32_t room, const BigInt& missing) {
    constexpr int32_t calling = 60;  // frames
    if (room == raid_in_game_vo.room_index()) {
        CountDamage();
        dragon_.Heal(missing);
        next_report_ = TimeUtils::GetCurrentTimeIndex() + 1;
    }
    next_add_hp_time_index_ =
        TimeUtils::GetCurrentTimeIndex() + calling + raid_in_game_vo.IntArg(DragonArguments::heal_interval);
    DelayFrameManager::Instance().AddAction(TimeUtils::GetCurrentTimeIndex() + calling,
                                            engine::Bind<&RaidStateL2P33Boss::MakeClones>(this));
}

void RaidStateL2P33Boss::MakeClones() {
    constexpr int32_t clone_set = 2;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    RaidMakeEnemyManager::Instance().MakeBossClone(clone_set, players ? players->GetInGamePlayerCount() : 0);
    game::Show(EVENT_DEFINE::RAID_L2_P3_3_MAKE_BOSS_CLONE);
    game::ShowLive(EVENT_DEFINE::COMMON_ANI_TIPS(BattleUserDBManager::Instance().current_session_id.Get()),
                   BattleNotice::dragons_guards);
    if (exit_state_time_index_ == no_frame) return;  // it has left meanwhile
    game::Show(EVENT_DEFINE::RAID_L2_P3_DRAGON_CHAGNE_STATE, color_, static_cast<int32_t>(DragonState::ROAR));
}

void RaidStateL2P33Boss::AddSync_3_BossCloneHP(int32_t smid, const BigInt&, int32_t, int32_t) {
    phase_3_boss_clone_hp_.push_back(smid);
    game::Show(EVENT_DEFINE::RAID_L2_P3_3_ADD_ENEMY_EFFECT, smid);
}

void RaidStateL2P33Boss::BossCloneDead(int32_t smid) {
    if (std::erase(phase_3_boss_clone_hp_, smid) == 0) return;
    game::Show(EVENT_DEFINE::RAID_L2_P3_3_REMOVE_ENEMY_EFFECT, smid);
    game::Show(EVENT_DEFINE::RAID_L2_P3_3_CHANGE_MAKE_BOSS, smid);
}

}  // namespace game
