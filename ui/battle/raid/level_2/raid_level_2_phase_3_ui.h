#pragma once

#include <array>
#include <cstdint>

#include "ui/battle/raid/dragon_boss_hp_ui.h"
#include "ui/battle/raid/level_2/token_swap_ui.h"
#include "ui/battle/raid/raid_phase_ui.h"
#include "ui/battle/raid/room_enemies.h"

namespace game {

// A black dragon and a white one change rooms. Each is hurt only by players who have its scale.
class RaidLevel2Phase3UI : public RaidPhaseUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;
    void InitData() override;
    int32_t EndFrame() const override { return game_over_time_index_; }
    bool TellsHours() const override { return true; }
    bool ShowsWaves() const override { return current_step_ == 0; }  // the others have dragons
    float BesideNames() const override { return bars_beside_names; }

    std::array<Widget<DragonBossHpUI>, 2> bossHpUI;  // the black one and the white one
    Widget<RoomEnemies> roomEnemies;                 // clones
    Widget<SceneObject> state_gob;
    Widget<Text> change_state_text, countdown_text;
    Widget<ProgressBar> countdown_bar;
    Widget<Button> swap_button;  // has the name of the own scale
    Widget<RaidAuthenticatingObjectSwapUI> authenticatingObjectSwapUI;

  private:
    void ChangeStep();
    void UpdateEnemyHp(int32_t room, int32_t smid, const engine::BigInt& hp, const engine::BigInt& total_hp) {
        roomEnemies->UpdateEnemyHp(room, smid, hp, total_hp);
    }
    void UpdateKillEnemy(int32_t room, int32_t smid) { roomEnemies->UpdateKillEnemy(room, smid); }
    void GetedAuthenticatingObject(int32_t session_id, int32_t color);
    void AuthenticatingObjectSwapSuccess();
    void SwapEffect(int32_t, int32_t);
    void ShowOwnToken();

    void ChangeBossHp(int32_t color);
    void CreateBossHp(int32_t room, const engine::BigInt& total_hp);
    void MakeStep2Boss(int32_t changes);
    void UpdateBossHp(int32_t room, const engine::BigInt& hp, const engine::BigInt& total_hp);
    void UpdateStep3BossHp(int32_t room, const engine::BigInt& hp, const engine::BigInt& total_hp);
    void Step2BossLeave();
    void SetStep(int32_t step) { current_step_ = step; }
    void SetEnd(int32_t frame) { game_over_time_index_ = frame; }
    void SetNextChange(int32_t frame);
    void ShowRooms();
    void ShowState(std::string_view key);
    // The place of the dragon that is in this room.
    size_t DragonIn(int32_t room) const;

    int32_t current_step_ = 0;
    int32_t own_dragon_ = 0;  // place of the one in the own room
    bool step_2_end_ = false;
    int32_t game_over_time_index_ = 0, next_change_ = 0;  // frames
    std::array<bool, 2> is_dead_ = {};
    double opens_swap_at_ = 0;  // seconds of the runtime; 0: it doesn't
};

}  // namespace game
