/*
 * Leads the phase through its steps and ties its messages to events. Construct enters the first
 * step and ChangeNextPhase the following ones, by the list in phase_state, until it is used up and
 * the phase is won. In the race, a room sends the sum of its players' damage, a route turns the
 * message into an event, and RaidSyncStateP31 collects the sums until it can name the weakest live
 * room, which begins the next step. Steps with clones share a base state that sets up the turn and
 * the clone board, and resets them on exit.
 */
#include <algorithm>
#include <utility>

#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/raid_players.h"
#include "battle/raid/level_1/dragon_hunt.h"
#include "battle/raid/level_1/dragon_rooms.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "battle/raid/raid_waves.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"

namespace game {

using engine::BigInt;
using engine::Bind;

namespace {

// ---- The race

// The room's part: what it does to a boss who leaves by himself.
class RaidStateP3DamageBoss : public RaidStateOf<RaidBasicVO> {
    using RaidStateOf::RaidStateOf;

    // Waits until TakeDamageSync agrees, then sends one sum for the room and goes idle, so that it
    // isn't sent again. A room without damage sends 0 all the same, since CheckDamageBoss waits
    // for all live rooms.
    void Update() override {
        if (!RaidMakeEnemyManager::Instance().TakeDamageSync(TimeUtils::GetCurrentTimeIndex())) return;
        BigInt damage = 0;
        const PlayerInGameManager* players = PlayerInGameManager::Instance();
        if (!players) return;
        for (const int32_t session_id : players->player_session_ids.GetReadOnlyArray()) {
            const auto done = StatisticsManager::Instance().GetPlayerStaisVO(session_id);
            if (done) damage += done->final_boss_damage.Get();
        }
        SendRaidSync(SyncMeaasgeType::Update_Damage_Boss, {damage});
        raid_in_game_vo.SetState(RaidBasicVO::STATE_RAID_IDLE);
    }
};

class RaidSyncStateP31 : public RaidStateOf<RaidSyncP3VO> {
    using RaidStateOf::RaidStateOf;

    void OnEnter() override {
        // Values left from an earlier race would pass for answers of rooms that haven't told
        // theirs yet.
        raid_in_game_vo.damage_boss_dict.clear();
        Hear(EVENT_DEFINE::RAID_UPDATE_DAMAGE_BOSS, Bind<&RaidSyncStateP31::UpdateDamegeBoss>(this));
    }
    void Update() override {
        // Several reports between two updates cost one check. If a room is still missing, the next
        // report brings another check.
        if (std::exchange(need_update_damage_boss_, false)) CheckDamageBoss();
    }
    void UpdateDamegeBoss(int32_t room_index, const BigInt& damage) {
        raid_in_game_vo.damage_boss_dict[room_index] = damage;
        need_update_damage_boss_ = true;
        game::Show(EVENT_DEFINE::RAID_UPDATE_DAMAGE_BOSS_SHOW, raid_in_game_vo.damage_boss_dict);
    }
    // Once all have told theirs. Of equals the first room is the weakest.
    void CheckDamageBoss() {
        // With 500, 300 and 300 from rooms 0, 1 and 2, room 0 is taken first, room 1 replaces it,
        // and room 2 doesn't, as it isn't less. A room that isn't live is neither waited for nor
        // chosen.
        const auto& damage = raid_in_game_vo.damage_boss_dict;
        int32_t weakest = -1;
        for (int32_t room = 0; room < raid_in_game_vo.Room().RoomCount(); ++room) {
            if (!raid_in_game_vo.Room().IsLive(room)) continue;
            const auto told = damage.find(room);
            if (told == damage.end()) return;
            if (weakest == -1 || told->second < damage.at(weakest)) weakest = room;
        }
        if (weakest == -1) return;
        // Idle has to come first: ChangeNextPhase may set the state of the next step, which idle
        // would overwrite if it came after.
        raid_in_game_vo.SetState(RaidSyncP3VO::STATE_RAID_P_3_IDLE);
        raid_in_game_vo.ChangeNextPhase(weakest);
    }

    bool need_update_damage_boss_ = false;
};

// ---- The room

class RaidLevel1Phase3VO : public RaidBasicVO {
  public:
    void Construct(const RaidRoom& room) {
        RaidBasicVO::Construct(room);
        PlaceCrystals(Crystals::OwnersAndOwn);
    }

  private:
    void OnRegister() override {
        RaidBasicVO::OnRegister();
        Register<RaidStateP3DamageBoss>(STATE_RAID_P_3_DAMAGE_BOSS);
        Register<RaidStateP3BossClone>(STATE_RAID_BOSS_CLONE);
        Register<RaidStateP32Boss>(STATE_RAID_P_3_2_BOSS);
        Register<RaidStateP33Boss>(STATE_RAID_P_3_3_BOSS);
    }
};

}  // namespace

// ---- All rooms

void RaidSyncP3VO::Construct(const RaidRoom& room) {
    RaidSyncBasicVO::Construct(room);
    // Enters the step at the present index without raising it. Room 0 matters if that step has
    // clones; a race takes no room.
    SwitchState(0);
}

void RaidSyncP3VO::OnRegister() {
    RaidSyncBasicVO::OnRegister();
    Register<RaidSyncStateP31>(STATE_RAID_P_3_1);
    Register<RaidSyncStateP32>(STATE_RAID_P_3_2);
    Register<RaidSyncStateP33>(STATE_RAID_P_3_3);
}

// SwitchState reads the index, so it is raised first. With a phase_state of {2, 3, 4}, going from
// 0 to 1 brings the two lives, and going from 2 to 3 is behind the end and wins.
void RaidSyncP3VO::ChangeNextPhase(int32_t room) {
    SetPhase3Index(phase_3_index() + 1);
    SwitchState(room);
}

void RaidSyncP3VO::SwitchState(int32_t room) {
    enum Step : int32_t { RACE = 2, TWO_LIVES = 3, TWINS = 4 };
    const std::vector<int32_t>& steps = phaseBattleVO().phase_state;
    if (phase_3_index() >= static_cast<int32_t>(steps.size()))
        return RaidGameDataInBattleManager::Instance().Gameover(true);
    switch (steps[static_cast<size_t>(phase_3_index())]) {
        case RACE:
            return SetState(STATE_RAID_P_3_1);
        case TWO_LIVES:
            // The room travels as item 0 of the state's data, which InitWith keeps as first_room_.
            return SetState(STATE_RAID_P_3_2, {room});
        case TWINS:
            return SetState(STATE_RAID_P_3_3, {room});
        default:
            break;
    }
}

void RaidSyncP3VO::MakeBossClone(int32_t phase_3_index) {
    if (const PlayerInGameManager* players = PlayerInGameManager::Instance())
        RaidGameDataInBattleManager::Instance().MakeBossClone(phase_3_index, players->GetInGamePlayerCount());
}

// The limit itself is still in time: with 3600, frame 3600 goes on and 3601 loses. Setting it to
// never makes the next call return false, so the game isn't ended twice from here.
bool RaidSyncP3VO::LoseByTime() {
    if (game_over_time_index >= TimeUtils::GetCurrentTimeIndex()) return false;
    game_over_time_index = never;
    RaidGameDataInBattleManager::Instance().SetTimeUp();
    RaidGameDataInBattleManager::Instance().Gameover(false);
    return true;
}

void RaidSyncP3VO::AddTo(StateDigest& digest) const {
    RaidSyncBasicVO::AddTo(digest);
    digest.AddAll(make_enemy_room_index, game_over_time_index, dragons[0], dragons[1]);
    clones.AddTo(digest);
    // The map is sorted by room, so the order in which the reports came doesn't change the digest.
    for (const auto& [room, damage] : damage_boss_dict) digest.AddAll(room, damage);
}

// ---- Steps with clones

void RaidSyncCloneState::OnEnter() {
    raid_in_game_vo.make_enemy_room_index = first_room_;
    raid_in_game_vo.clones.Clear();
    Hear(EVENT_DEFINE::L1_L3_ADD_PHASE_3_BOSS_CLONE_HP, Bind<&RaidSyncCloneState::AddCloneBoss>(this));
    Hear(EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_CLONE_HP, Bind<&RaidSyncCloneState::UpdateCloneBossHP>(this));
}

// With never as the limit LoseByTime stays false, so a race that follows has no time limit left
// over from this step, and no room keeps the turn.
void RaidSyncCloneState::OnExit() {
    raid_in_game_vo.make_enemy_room_index = -1;
    raid_in_game_vo.game_over_time_index = RaidSyncP3VO::never;
    raid_in_game_vo.clones.Clear();
}

void RaidSyncCloneState::Update() {
    // The handlers just write to the board. After a change all clones are shown, not only the one
    // that was hit.
    if (raid_in_game_vo.clones.TakeChange()) ShowClones();
}

void RaidSyncCloneState::Show() const {
    game::Show(EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX, raid_in_game_vo.phase_3_index());
    game::Show(EVENT_DEFINE::RAID_UPDATE_TIME_OVER_TIME_INDEX, raid_in_game_vo.game_over_time_index.Get());
    game::Show(EVENT_DEFINE::RAID_PHASE_THREE_STEP_CHANGE);
}

void RaidSyncCloneState::ShowClones() const {
    for (const P3EnemyVO& clone : raid_in_game_vo.clones.All()) {
        game::Show(EVENT_DEFINE::L1_P3_UPDATE_ELITE_ENEMY_HP, clone.smid, clone.current_hp, clone.total_hp,
                   clone.pos_index);
    }
}

// ---- The phase

namespace {

// The health of each dragon in turn. It's a large number: the message has its length, then its parts.
void TellHealth(RaidMsg& message) {
    // All numbers are read before the first event is raised, so a message that breaks half way
    // changes no dragon.
    std::vector<BigInt> dragons;
    // Here at marks where each number begins: for {2, a, b, 1, c} it goes 0, 3, 5 and stops, which
    // gives two dragons.
    for (size_t at = 0; at < message.Values().size(); at += static_cast<size_t>(message.Values()[at]) + 1) {
        dragons.push_back(message.Big());
        if (message.IsBroken()) return;
    }
    // The place in the message is the dragon's number, so a dead one has to be sent as 0 and not
    // left out.
    for (size_t i = 0; i < dragons.size(); ++i)
        EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_HP.Raise(static_cast<int32_t>(i), dragons[i]);
}

// With room_tells the sender's room comes before the values, as UpdateDamegeBoss and
// UpdateCloneBossHP take it; tells passes the values alone. A route has to match the arguments of
// its handlers.
constexpr RaidRoute RaidL1P3SyncManager[] = {
    {SyncMeaasgeType::Update_Damage_Boss, room_tells<EVENT_DEFINE::RAID_UPDATE_DAMAGE_BOSS>},
    {SyncMeaasgeType::Clone_Boss_Dead, tells<EVENT_DEFINE::L1_P3_CLONE_BOSS_DEAD>},
    {SyncMeaasgeType::Add_Phase_3_Boss_Clone_HP, tells<EVENT_DEFINE::L1_L3_ADD_PHASE_3_BOSS_CLONE_HP>},
    {SyncMeaasgeType::Phase_3_Boss_Dead, tells<EVENT_DEFINE::RAID_PHASE_3_2_BOSS_DEAD>},
    {SyncMeaasgeType::Change_Phase_3_3_Boss_Room_Index,
     tells<EVENT_DEFINE::RAID_CHANGE_PHASE_3_3_BOSS_ROOM_INDEX>},
    {SyncMeaasgeType::Update_Phase_3_Boss_Buff, tells<EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_BUFF>},
    {SyncMeaasgeType::Update_Phase_3_Boss_Clone_HP,
     room_tells<EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_CLONE_HP>},
    {SyncMeaasgeType::Update_Phase_3_Boss_HP, TellHealth}};

// Robots weaken the twins with what they can spare.
void BuyDebuffs(RaidRobots& robots) {
    // The pointer hunt is into what raid holds, so raid has to live as long as it is used.
    const auto raid = RaidSyncMeaasgeManager::Instance().Now();
    const auto* hunt = dynamic_cast<const RaidSyncP3VO*>(raid.get());
    if (!hunt || !hunt->are_twins_here) return;
    constexpr int32_t keeps = 3;  // times its price
    for (const int32_t robot : robots.session_ids) {
        if (Has(robots.lost_players, robot)) continue;  // nobody waits for his gold
        const auto* player = dynamic_cast<const RaidPlayerInGameVO*>(PlayerInGameManager::GetPlayer(robot));
        // At a price of 100 a robot buys with 300 gold, but not with 299.
        if (player && player->CanAddDebuffToBoss() && player->gold() >= keeps * player->DebuffPrice())
            robots.Do(robot, command::add_debuff_to_boss());
    }
}

constexpr RaidPhase dragon_hunt_rows[] = {{.level = 1,
                                           .phase = 2,
                                           .routes = RaidL1P3SyncManager,
                                           .battle = make_raid_vo<RaidLevel1Phase3VO>,
                                           .sync = make_raid_sync_vo<RaidSyncP3VO>,
                                           .answer = BuyDebuffs}};

}  // namespace

namespace raid_phases {
// A const at namespace scope has internal linkage unless it is declared extern, and other files
// couldn't link to it.
extern const RaidPhaseRows dragon_hunt = dragon_hunt_rows;
}

}  // namespace game
