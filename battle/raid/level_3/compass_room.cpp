/*
 * Runs the boss fight of one room and sorts what its players do to their bosses into damage that
 * counts and damage that doesn't. OnRegister ties each state to its key; the boss state asks for
 * bosses with the list of taken seats, books each one as it is announced and sends the room's
 * counted total every few frames. Who holds back is kept in the VO's holding_back set and not in
 * the state, so the state has to empty it when it ends.
 */
#include "battle/raid/level_3/compass_room.h"

#include <map>
#include <utility>
#include <vector>

#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/raid_clone_state.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_message.h"
#include "battle/raid/raid_waves.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/lookup.h"

namespace game {

using engine::BigInt;

// The result has four entries whatever the sites hold. With sites {7, 0, 9, 12} and 9 no longer
// among the session ids, it is {1, 0, 0, 1}; without a player manager every flag is 0.
std::vector<int32_t> TakenSeats() {
    constexpr int32_t most = 4;
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    std::vector<int32_t> taken;
    for (int32_t seat = 0; seat < most; ++seat) {
        const int32_t session_id = ItemAt(sites, seat);
        const bool is_there = session_id > 0 && players && players->player_session_ids.Contains(session_id);
        taken.push_back(is_there ? 1 : 0);
    }
    return taken;
}

namespace {

class RaidStateL3P2BossClone : public RaidCloneState {
    using RaidCloneState::RaidCloneState;

    // The clones of an attempt that has failed go with it.
    void OnExit() override {
        KillClones();
        RaidCloneState::OnExit();
    }
};

class RaidStateL3P23Boss : public RaidStateOf<RaidLevel3Phase2VO> {
    using RaidStateOf::RaidStateOf;

    // What a player's boss has lost, by whether it was to turn the pointer.
    struct DamageVO {
        int32_t session_id = 0;
        BigInt total_hp, current_hp;
        // After CountDamage these two add up to total_hp - current_hp.
        BigInt effective_damage, invalid_damage;
    };

    void OnEnter() override {
        // The listeners are set up before the bosses are asked for, so an announcement made during
        // that call is heard.
        Hear(EVENT_DEFINE::ADD_PHASE_3_BOSS, engine::Bind<&RaidStateL3P23Boss::AddBoss>(this));
        Hear(EVENT_DEFINE::CHANGE_DAMAGE_TYPE, engine::Bind<&RaidStateL3P23Boss::ChangeDamageType>(this));
        RaidMakeEnemyManager::Instance().MakePhase_3_Boss(1, TakenSeats());
    }

    void AddBoss(int32_t smid, int32_t owner, const BigInt& total_hp, int32_t) {
        dragons_[smid] = {.session_id = owner, .total_hp = total_hp, .current_hp = total_hp};
        if (next_report_ == -1) next_report_ = TimeUtils::GetCurrentTimeIndex() + report_interval;
        SetEffective(owner, true);
    }
    void ChangeDamageType(int32_t session_id, bool is_effective) {
        for (const auto& [smid, dragon] : dragons_) {
            if (dragon.session_id == session_id) return SetEffective(session_id, is_effective);
        }
    }
    void SetEffective(int32_t session_id, bool is_effective) {
        raid_in_game_vo.holding_back.Change([&](std::set<int32_t>& players) {
            if (is_effective) {
                players.erase(session_id);
            } else {
                players.insert(session_id);
            }
        });
        game::Show(EVENT_DEFINE::RAID_L3_P2_UPDATE_DAMAGE_TYPE(session_id), is_effective);
    }
    void Show() const override {
        for (const auto& [smid, dragon] : dragons_) {
            game::Show(EVENT_DEFINE::RAID_L3_P2_UPDATE_DAMAGE_TYPE(dragon.session_id),
                       !raid_in_game_vo.holding_back.Get()->contains(dragon.session_id));
        }
    }

    void Update() override {
        const int32_t now = TimeUtils::GetCurrentTimeIndex();
        // Without the test for -1 the reports would start before any boss is there, since the
        // frame number would already be past it.
        if (next_report_ == -1 || now < next_report_) return;
        next_report_ = now + report_interval;
        BigInt effective = 0;
        for (auto& [smid, dragon] : dragons_) {
            CountDamage(smid, dragon);
            effective += dragon.effective_damage;
        }
        // This is the running total since the bosses came, not what was added since the last
        // report.
        SendRaidSync(SyncMeaasgeType::L3_P2_Wheel_Damage, {effective});
    }
    // What is new counts for what the player wants now.
    void CountDamage(int32_t smid, DamageVO& dragon) const {
        const HpComponentData* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid);
        if (health) dragon.current_hp = health->hp.Get();
        const BigInt dealt = dragon.total_hp - dragon.current_hp;
        // Each branch freezes the other sum. Of 100 health, 30 lost while it counts gives 30
        // effective; 20 more lost while holding back gives 50 - 30 = 20 invalid; 10 more after
        // switching back gives 60 - 20 = 40 effective.
        if (raid_in_game_vo.holding_back.Get()->contains(dragon.session_id)) {
            dragon.invalid_damage = dealt - dragon.effective_damage;
        } else {
            dragon.effective_damage = dealt - dragon.invalid_damage;
        }
    }

    void OnExit() override {
        // The map is emptied before the first event goes out, so a handler that comes back to this
        // state finds no bosses and can't disturb the walk.
        for (const auto& [smid, dragon] : std::exchange(dragons_, {}))
            EVENT_DEFINE::KILL_ENEMY_BY_SMID.Raise(smid);
        raid_in_game_vo.holding_back.Set({});
        next_report_ = -1;
    }

    void AddTo(StateDigest& digest) const override {
        digest.Add(next_report_);
        for (const auto& [smid, dragon] : dragons_) {
            digest.AddAll(smid, dragon.session_id, dragon.total_hp, dragon.current_hp,
                          dragon.effective_damage, dragon.invalid_damage);
        }
    }

    static constexpr int32_t report_interval = 5;  // frames
    std::map<int32_t, DamageVO> dragons_;          // by unit
    int32_t next_report_ = -1;                     // frame; -1 before there are bosses
};

}  // namespace

void RaidLevel3Phase2VO::OnRegister() {
    RaidBasicVO::OnRegister();
    Register<RaidStateL3P2BossClone>(STATE_RAID_BOSS_CLONE);
    Register<RaidStateL3P23Boss>(STATE_RAID_L_3_P_2_BOSS);
}

}  // namespace game
