/*
 * Runs a phase in which a room loses health to enemies who get through, while a board keeps the
 * health of all rooms. An attack reaches RaidStateP1 as a battle event; it lowers the room's own
 * health and sends what is left. The route table turns that message into an event for
 * RaidSyncStateP1, which lowers the room on the CrystalBoard and shows the board in its next
 * Update. So the two halves are joined by messages and not by shared fields, and the rows offer
 * both to the raid.
 */
#include <optional>

#include "base/cell.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/raid/crystal_board.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"

// The first phase of levels 1, 2 and 3: each room defends its crystal against its own waves. Who lets the
// last final boss come through has won all the same.
namespace game {

namespace {

class RaidLevel1Phase1VO : public RaidBasicVO {
  public:
    void Construct(const RaidRoom& room) {
        RaidBasicVO::Construct(room);
        // The maximum comes from the level of the current battle; current_blue_hp starts full and
        // is the one that falls.
        total_blue_hp = FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::hp);
        current_blue_hp = total_blue_hp;
        PlaceCrystals(Crystals::OwnersAndOwn);
    }
    void AddTo(StateDigest& digest) const override {
        RaidBasicVO::AddTo(digest);
        digest.Add(current_blue_hp);
    }

    BaseGameDataInBattleManager::BaseHp Base() const override { return {current_blue_hp, total_blue_hp}; }

    int32_t total_blue_hp = 0;
    tolvi::Cell<int32_t> current_blue_hp = 0;  // perhaps below 0

  private:
    void OnRegister() override;
};

class RaidStateP1 : public RaidStateOf<RaidLevel1Phase1VO> {
    using RaidStateOf::RaidStateOf;

    void OnEnter() override {
        Hear(EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY,
             engine::Bind<&RaidStateP1::RaidPlayerUnderAttack>(this));
    }
    void Show() const override {
        game::Show(EVENT_DEFINE::UPDATE_CURRENT_HP, raid_in_game_vo.current_blue_hp.Get());
    }
    // Also in the frame in which this room has won or lost; not once the raid is over for all.
    void RaidPlayerUnderAttack(bool is_final, int32_t attacked_hp) {
        if (RaidGameDataInBattleManager::Instance().IsRealGameOver()) return;
        const int32_t hp = raid_in_game_vo.current_blue_hp - attacked_hp;
        raid_in_game_vo.current_blue_hp = hp;
        // The health that is left is sent, not the damage, so a message heard twice changes
        // nothing in CrystalBoard::Lower.
        SendRaidSync(SyncMeaasgeType::Update_Crystal_HP, {hp});
        StatisticsManager::Instance().SetPlayerHP(BattleUserDBManager::Instance().current_session_id, true,
                                                  hp, raid_in_game_vo.total_blue_hp);
        Show();
        // With 3 left, a hit of 5 gives -2 and the room loses. A final boss ends it too, but as a
        // win, even if his hit takes the last health.
        if (is_final || hp < 1) raid_in_game_vo.GameOver(is_final);
    }
};

void RaidLevel1Phase1VO::OnRegister() {
    RaidBasicVO::OnRegister();
    Register<RaidStateP1>(STATE_RAID_P_1);
}

class RaidSyncP1VO : public RaidSyncBasicVO {
  public:
    void Construct(const RaidRoom& room) {
        RaidSyncBasicVO::Construct(room);
        // Comes before SetState, since the state's methods use the board without asking whether it
        // is there.
        crystals.emplace(room);
        constexpr int32_t crystal_defence = 0;
        // The state is entered here just when the first entry of phase_state is 0; otherwise
        // Construct leaves the phase without it.
        if (ItemAt(phaseBattleVO().phase_state, 0) == crystal_defence) SetState(STATE_RAID_P_1);
    }
    void AddTo(StateDigest& digest) const override {
        RaidSyncBasicVO::AddTo(digest);
        crystals->AddTo(digest);
    }

    std::optional<CrystalBoard> crystals;  // never empty

  private:
    void OnRegister() override;
};

class RaidSyncStateP1 : public RaidStateOf<RaidSyncP1VO> {
    using RaidStateOf::RaidStateOf;

    void OnEnter() override {
        Hear(EVENT_DEFINE::RAID_UPDATE_CRYSTAL_HP, engine::Bind<&RaidSyncStateP1::UpdateCrystalHP>(this));
    }
    void Update() override { raid_in_game_vo.crystals->Update(); }
    void Show() const override { raid_in_game_vo.crystals->Show(); }
    void UpdateCrystalHP(int32_t room_index, int32_t hp) { raid_in_game_vo.crystals->Lower(room_index, hp); }
};

void RaidSyncP1VO::OnRegister() {
    RaidSyncBasicVO::OnRegister();
    Register<RaidSyncStateP1>(STATE_RAID_P_1);
}

constexpr RaidRoute RaidL1P1SyncManager[] = {
    {SyncMeaasgeType::Update_Crystal_HP, room_tells<EVENT_DEFINE::RAID_UPDATE_CRYSTAL_HP>}};

// The rows of the three levels differ in nothing but the number; the crystal health comes from the
// tables of the level.
constexpr RaidPhase PhaseOf(int32_t level) {
    return {.level = level,
            .phase = 0,
            .routes = RaidL1P1SyncManager,
            .battle = make_raid_vo<RaidLevel1Phase1VO>,
            .sync = make_raid_sync_vo<RaidSyncP1VO>};
}
constexpr RaidPhase rows[] = {PhaseOf(1), PhaseOf(2), PhaseOf(3)};

}  // namespace

namespace raid_phases {
// A const at namespace scope is private to its file by default; extern lets other files link to
// it.
extern const RaidPhaseRows crystal_defence = rows;
}

}  // namespace game
