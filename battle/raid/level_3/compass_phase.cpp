#include <algorithm>
#include <array>
#include <cstdlib>

#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/challenge_vote.h"
#include "battle/raid/clone_board.h"
#include "battle/raid/crystal_board.h"
#include "battle/raid/level_3/compass.h"
#include "battle/raid/level_3/compass_room.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "config/constants/battle_define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"

// The second phase of level 3: two rooms turn a compass against each other. All of them agree to begin;
// clones in one room and then in the other decide how large the winning arc is, and where; then damage turns
// the pointer. Where it rests in the arc, the raid gains power. What fails begins anew.
namespace game {

using engine::BigInt;

namespace {

enum : int32_t {  // arguments of the phase; frames, unless they say otherwise
    refresh_cannon_ready_short_cd = 2,
    refresh_cannon_ready_choose_time = 3,
    cannon_ready_limit_time_1 = 4,
    cannon_ready_limit_time_1_reduce_cd = 5,
    cannon_ready_limit_time_2 = 6,
    cannon_ready_limit_time_2_reduce_cd = 7,
    cannon_ready_lucky_wheel_length = 8,  // sectors
    cannon_ready_make_boss_time = 9,
    cannon_ready_each_damage_value = 10,  // damage
    cannon_ready_success_time = 11,
    cannon_ready_fail_time = 12
};

class RaidSyncL3P2VO : public RaidSyncBasicVO {
  public:
    void Construct(const RaidRoom& room) {
        RaidSyncBasicVO::Construct(room);
        current_hp = HpOfRoom(room, room.room_index);
        SwitchState();
    }
    void Clear() override {
        RaidSyncBasicVO::Clear();
        clones.Clear();
    }
    void AddTo(StateDigest& digest) const override {
        RaidSyncBasicVO::AddTo(digest);
        vote.AddTo(digest);
        clones.AddTo(digest);
        digest.AddAll(current_hp, lucky_wheel_start, lucky_wheel_length, remained_time_index,
                      current_pointer_forward, challenge_time);
    }

    void ChangeNextPhase() {
        SetPhase3Index(phase_3_index() + 1);
        SwitchState();
    }
    void Restart() {
        SetPhase3Index(0);
        SwitchState();
    }
    // The raid has gained so much power.
    void Success(const BigInt& hits) {
        current_hp = static_cast<int32_t>(std::max<BigInt>(current_hp - hits, 0).ToLong());
        game::Show(EVENT_DEFINE::UPDATE_CURRENT_HP, current_hp);
        if (current_hp > 0) return Restart();
        DelayFrameManager::Instance().AddAction(
            TimeUtils::GetCurrentTimeIndex() + 2 * BATTLE_DEFINE::FRAME_RATE,
            [] { RaidGameDataInBattleManager::Instance().GameOverBySyncMessage(true, true); });
    }
    void ShowStep() const {
        game::Show(EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX, phase_3_index());
        game::Show(EVENT_DEFINE::UPDATE_CURRENT_HP, current_hp);
        game::Show(EVENT_DEFINE::RAID_PHASE_THREE_STEP_CHANGE);
    }

    CompassArc Arc() const { return {lucky_wheel_start, lucky_wheel_length}; }
    void SetArc(const CompassArc& arc) {
        lucky_wheel_start = arc.start;
        lucky_wheel_length = arc.length;
    }
    // Clones of a round, 1 or 2, in the room whose it is. Each attempt has a pair of sets; the last one
    // stays.
    void MakeClones(int32_t round) const {
        constexpr int32_t in_a_pair = 2 * 4;
        const PlayerInGameManager* present = PlayerInGameManager::Instance();
        if (room_index() != round - 1 || !present) return;
        const int32_t pairs = static_cast<int32_t>(phaseBattleVO().boss_clone_enemy.size()) / in_a_pair;
        const int32_t pair = std::clamp(challenge_time, 0, std::max(pairs - 1, 0));
        RaidGameDataInBattleManager::Instance().MakeBossClone(round + 2 * pair,
                                                              present->GetInGamePlayerCount());
    }

    std::vector<int32_t> GetCurrentCannonReadySuccessList() const override { return vote.Agreed(); }
    std::vector<int32_t> GetCurrentCannonReadyFailList() const override { return vote.Refused(); }
    int32_t GetCurrentMakeCannonReadyFailTimeIndex() const override { return vote.fail_time_index(); }
    int32_t GetNextCannonReadyIndex() const override { return vote.next_index(); }
    int32_t GetRemainedTimeIndex() const override { return remained_time_index; }
    int32_t GetCurrentPointerForward() const override { return current_pointer_forward; }
    int32_t GetLuckyWheelStart() const override { return lucky_wheel_start; }
    int32_t GetLuckyWheelLength() const override { return lucky_wheel_length; }
    std::vector<P3EnemyVO> GetCurrentPhase3EnemyCloneHp() const override { return clones.All(); }

    ChallengeBallot vote{*this,
                         {.length_arg = refresh_cannon_ready_choose_time,
                          .pause_arg = refresh_cannon_ready_short_cd,
                          .can_begin_again = true}};
    CloneBoard clones;
    int32_t current_hp = 0;  // power that is still missing
    int32_t challenge_time = -1;
    tolvi::Cell<int32_t> remained_time_index = -1;  // frame in which the round is lost
    tolvi::Cell<int32_t> current_pointer_forward = -1;
    tolvi::Cell<int32_t> lucky_wheel_start = 0, lucky_wheel_length = 6;

  private:
    void OnRegister() override;
    void SwitchState() {
        constexpr std::pair<int32_t, std::string_view> steps[] = {
            {9, STATE_RAID_L_3_P_2_1}, {10, STATE_RAID_L_3_P_2_2}, {11, STATE_RAID_L_3_P_2_3}};
        const std::vector<int32_t>& kinds = phaseBattleVO().phase_state;
        if (kinds.empty()) return;
        const int32_t kind = kinds[static_cast<size_t>(phase_3_index()) % kinds.size()];
        for (const auto& [step, state] : steps) {
            if (step == kind) SetState(state);
        }
    }
};

// Votes on a challenge.
class RaidSyncStateL3P21 : public RaidStateOf<RaidSyncL3P2VO> {
    using RaidStateOf::RaidStateOf;

    void OnEnter() override {
        ChallengeBallot& vote = raid_in_game_vo.vote;
        ++raid_in_game_vo.challenge_time;
        Hear(EVENT_DEFINE::START_MAKE_CANNON_READY_ENEMY, engine::Bind<&ChallengeBallot::Start>(&vote));
        Hear(EVENT_DEFINE::AGREE_MAKE_CANNON_READY_ENEMY, engine::Bind<&ChallengeBallot::Agree>(&vote));
        vote.Open(TimeUtils::GetCurrentTimeIndex());
        RaidGameDataInBattleManager::Instance().ResetToIdle();
    }
    void OnExit() override { raid_in_game_vo.vote.Close(); }
    void Update() override {
        if (raid_in_game_vo.vote.Update()) raid_in_game_vo.ChangeNextPhase();
    }
    void Show() const override { raid_in_game_vo.ShowStep(); }
};

// Clones, in one room and then in the other: the sooner they fall, the larger the arc, and the less it turns.
class RaidSyncStateL3P22 : public RaidStateOf<RaidSyncL3P2VO> {
    using RaidStateOf::RaidStateOf;

    void OnEnter() override {
        Hear(EVENT_DEFINE::L1_L3_ADD_PHASE_3_BOSS_CLONE_HP, engine::Bind<&RaidSyncStateL3P22::Add>(this));
        Hear(EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_CLONE_HP,
             engine::Bind<&CloneBoard::Lower>(&raid_in_game_vo.clones));
        Hear(EVENT_DEFINE::CLONE_BOSS_DEAD, engine::Bind<&RaidSyncStateL3P22::CloneBossDead>(this));
        raid_in_game_vo.SetArc({.length = raid_in_game_vo.IntArg(cannon_ready_lucky_wheel_length)});
        BeginRound(1, TimeUtils::GetCurrentTimeIndex());
    }
    void BeginRound(int32_t round, int32_t frame) {
        phase_index_ = round;
        began_at_ = frame;
        raid_in_game_vo.remained_time_index =
            frame +
            raid_in_game_vo.IntArg(round == 1 ? cannon_ready_limit_time_1 : cannon_ready_limit_time_2);
        raid_in_game_vo.clones.Clear();
        raid_in_game_vo.MakeClones(round);
    }

    // A slow client may still announce one that has fallen, and its death counts only once.
    void Add(const P3EnemyVO& clone) {
        CloneBoard& clones = raid_in_game_vo.clones;
        const bool is_known = clones.Find(clone.room_index, clone.smid);
        if (clone.room_index == phase_index_ - 1 && !is_known) clones.Add(clone);
    }
    void CloneBossDead(int32_t room_index, int32_t smid) {
        CloneBoard& clones = raid_in_game_vo.clones;
        if (!clones.Find(room_index, smid)) return;
        clones.Lower(room_index, smid, 0);
        if (!clones.AnyLives()) SwitchPhase(TimeUtils::GetCurrentTimeIndex() + 1);
    }
    void SwitchPhase(int32_t frame) {
        CompassArc arc = raid_in_game_vo.Arc();
        const int32_t taken = frame - began_at_;
        if (phase_index_ == 1) {
            arc.Shrink(taken, raid_in_game_vo.IntArg(cannon_ready_limit_time_1_reduce_cd));
            raid_in_game_vo.SetArc(arc);
            BeginRound(2, frame);
        } else {
            arc.Turn(taken, raid_in_game_vo.IntArg(cannon_ready_limit_time_2_reduce_cd));
            raid_in_game_vo.SetArc(arc);
            raid_in_game_vo.clones.Clear();  // others may fall in the same frame
            raid_in_game_vo.ChangeNextPhase();
        }
        ShowRound();
    }

    void Update() override {
        if (TimeUtils::GetCurrentTimeIndex() >= raid_in_game_vo.remained_time_index) {
            raid_in_game_vo.clones.Clear();  // the last one may still fall before the next step begins
            return raid_in_game_vo.Restart();
        }
        if (raid_in_game_vo.clones.TakeChange()) ShowClones();
    }
    void Show() const override {
        raid_in_game_vo.ShowStep();
        ShowRound();
        ShowClones();
    }
    void ShowRound() const { game::Show(EVENT_DEFINE::RAID_L3_P2_UPDATE_WHEEL_STATE, phase_index_); }
    void ShowClones() const {
        BigInt current_hp = 0, total_hp = 0;
        for (const P3EnemyVO& clone : raid_in_game_vo.clones.All()) {
            current_hp += clone.current_hp;
            total_hp += clone.total_hp;
        }
        if (total_hp > 0)
            game::Show(EVENT_DEFINE::L3_UPDATE_ELITE_ENEMY_HP, phase_index_ - 1, current_hp, total_hp);
    }

    void OnExit() override {
        raid_in_game_vo.clones.Clear();
        raid_in_game_vo.remained_time_index = -1;
    }

    void AddTo(StateDigest& digest) const override { digest.AddAll(phase_index_, began_at_); }

    int32_t phase_index_ = 1;  // round, and one more than the room whose it is
    int32_t began_at_ = 0;     // frame
};

// The pointer has to rest in the arc for a while.
class RaidSyncStateL3P23 : public RaidStateOf<RaidSyncL3P2VO> {
    using RaidStateOf::RaidStateOf;

    void OnEnter() override {
        Hear(EVENT_DEFINE::RAID_L3_P2_SYNC_WHEEL_DAMAGE,
             engine::Bind<&RaidSyncStateL3P23::UpdateDamage>(this));
        const int32_t now = TimeUtils::GetCurrentTimeIndex();
        room_damages_ = {};
        DelayFrameManager::Instance().AddAction(
            now + raid_in_game_vo.IntArg(cannon_ready_make_boss_time), [] {
                if (RaidSyncMeaasgeManager::Instance().Now()->GetCurrentPointerForward() != -1)
                    RaidGameDataInBattleManager::Instance().MakeL3P23Boss();
            });
        raid_in_game_vo.remained_time_index = now + raid_in_game_vo.IntArg(cannon_ready_fail_time);
        // The middle of a sector that the frame decides.
        raid_in_game_vo.current_pointer_forward = origina_pointer_forward_ =
            now % CompassArc::sectors * CompassArc::sector + CompassArc::sector / 2;
    }
    void UpdateDamage(int32_t room_index, const BigInt& damage) {
        if (static_cast<size_t>(room_index) >= room_damages_.size()) return;
        room_damages_[static_cast<size_t>(room_index)] = damage;
        need_update_pointer_forward_ = true;
    }
    void Show() const override { raid_in_game_vo.ShowStep(); }

    void Update() override {
        const int32_t now = TimeUtils::GetCurrentTimeIndex();
        if (std::exchange(need_update_pointer_forward_, false)) MovePointer(now);
        if (success_time_index_ != -1 && now >= success_time_index_) Win(now);
        if (IsOpen() && now >= raid_in_game_vo.remained_time_index) raid_in_game_vo.Restart();
    }
    // Until the pointer has won; it still turns then.
    bool IsOpen() const { return raid_in_game_vo.remained_time_index != -1; }
    void MovePointer(int32_t now) {
        const int32_t pointer = TurnedPointer(origina_pointer_forward_, room_damages_[0], room_damages_[1],
                                              raid_in_game_vo.Arg(cannon_ready_each_damage_value));
        raid_in_game_vo.current_pointer_forward = pointer;
        if (!raid_in_game_vo.Arc().Holds(pointer)) {
            success_time_index_ = -1;
        } else if (IsOpen() && success_time_index_ == -1) {
            success_time_index_ = now + raid_in_game_vo.IntArg(cannon_ready_success_time);
        }
    }
    // The sector's multiple, for each second that is left.
    void Win(int32_t now) {
        const std::vector<int32_t>& multiples = RaidBattleConfigManager::Instance().GetCompassMultiple();
        const BigInt multiple =
            ItemAt(multiples, raid_in_game_vo.current_pointer_forward / CompassArc::sector);
        const int32_t left =
            std::max(raid_in_game_vo.remained_time_index - now, 0) / BATTLE_DEFINE::FRAME_RATE;
        success_time_index_ = raid_in_game_vo.remained_time_index = -1;
        raid_in_game_vo.Success(multiple * (left + 1));
    }

    void OnExit() override {
        raid_in_game_vo.current_pointer_forward = raid_in_game_vo.remained_time_index = -1;
        success_time_index_ = -1;
    }

    void AddTo(StateDigest& digest) const override {
        digest.AddList(room_damages_);
        digest.AddAll(need_update_pointer_forward_, origina_pointer_forward_, success_time_index_);
    }

    std::array<BigInt, 2> room_damages_;
    bool need_update_pointer_forward_ = false;
    int32_t origina_pointer_forward_ = -1;  // degrees
    int32_t success_time_index_ = -1;       // frame; -1 while the pointer stands elsewhere
};

void RaidSyncL3P2VO::OnRegister() {
    RaidSyncBasicVO::OnRegister();
    Register<RaidSyncStateL3P21>(STATE_RAID_L_3_P_2_1);
    Register<RaidSyncStateL3P22>(STATE_RAID_L_3_P_2_2);
    Register<RaidSyncStateL3P23>(STATE_RAID_L_3_P_2_3);
}

// Robots push the pointer into the arc, those of the room that turns it the shorter way, and then hold back.
void TurnPointer(RaidRobots& robots, const RaidSyncQueries& raid) {
    const int32_t pointer = raid.GetCurrentPointerForward();
    const auto room = RaidGameDataInBattleManager::Instance().GetVo<RaidLevel3Phase2VO>();
    if (pointer == -1 || !room) return;
    const CompassArc arc{raid.GetLuckyWheelStart(), raid.GetLuckyWheelLength()};
    const int32_t way = arc.From(pointer);
    // Not only just inside: what flies still hits.
    const bool is_there = std::abs(way) <= arc.length * CompassArc::sector / 4;
    const bool pushes = !is_there && (way < 0) == (robots.room_index == 0);
    for (const int32_t robot : robots.session_ids) {
        if (room->holding_back.Get()->contains(robot) == pushes)
            robots.Do(robot, command::raid_set_effective_damage_type(pushes));
    }
}
void AnswerCompass(RaidRobots& robots) {
    AnswerChallenge(robots, refresh_cannon_ready_choose_time);
    TurnPointer(robots, *RaidSyncMeaasgeManager::Instance().Now());
}

constexpr RaidRoute RaidL3P2SyncManager[] = {
    {SyncMeaasgeType::Clone_Boss_Dead, room_tells<EVENT_DEFINE::CLONE_BOSS_DEAD>},
    {SyncMeaasgeType::Add_Phase_3_Boss_Clone_HP, tells<EVENT_DEFINE::L1_L3_ADD_PHASE_3_BOSS_CLONE_HP>},
    {SyncMeaasgeType::Update_Phase_3_Boss_Clone_HP,
     room_tells<EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_CLONE_HP>},
    {SyncMeaasgeType::Level_2_Phase_2_Raid_Make_Cannon_Ready_Enemy_Initiate_Voting,
     player_tells<EVENT_DEFINE::START_MAKE_CANNON_READY_ENEMY>},
    {SyncMeaasgeType::Level_2_Phase_2_Agree_Raid_Make_Cannon_Ready_Enemy,
     player_tells<EVENT_DEFINE::AGREE_MAKE_CANNON_READY_ENEMY>},
    {SyncMeaasgeType::L3_P2_Wheel_Damage, room_tells<EVENT_DEFINE::RAID_L3_P2_SYNC_WHEEL_DAMAGE>}};

constexpr RaidPhase compass_rows[] = {{.level = 3,
                                       .phase = 1,
                                       .routes = RaidL3P2SyncManager,
                                       .battle = make_raid_vo<RaidLevel3Phase2VO>,
                                       .sync = make_raid_sync_vo<RaidSyncL3P2VO>,
                                       .answer = AnswerCompass}};

}  // namespace

namespace raid_phases {
extern const RaidPhaseRows compass = compass_rows;
}

}  // namespace game
