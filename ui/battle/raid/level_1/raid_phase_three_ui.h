#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <vector>

#include "ui/battle/hud/cost_view.h"
#include "ui/battle/raid/dragon_boss_detail_ui.h"
#include "ui/battle/raid/dragon_boss_hp_ui.h"
#include "ui/battle/raid/raid_hp_items.h"
#include "ui/battle/raid/raid_phase_ui.h"

namespace game {

// Tells whether this room now has the two dragons or their clones, and what the dragons withstand. Closes by
// itself.
class RaidPhaseThreeChangeUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // `weakened` as DragonBuffList shows it.
    void Open(bool is_boss, const std::map<int32_t, int32_t>& weakened);
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> enemy_gob, boss_gob;
    Widget<DragonBuffList> dragonBuffItems;
    Widget<Text> cd_text;
    Widget<Button> close_button;

  private:
    int32_t close_time_index_ = -1;  // frame
};

// Dragons who go from room to room. First a race decides who has to begin; then one of two lives comes behind
// his clones; at last there are two, whom players weaken for gold.
class RaidPhaseThreeUI : public RaidPhaseUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;
    void InitData() override;
    int32_t EndFrame() const override;
    bool ShowsWaves() const override { return current_step_ == Step::Race || step_2_end_; }
    float BesideNames() const override { return bars_beside_names; }

    Widget<DragonBossHpUI> bossHpUI, boss2HpUI;
    std::array<Widget<RaidEnemyHpItem>, 4> elite_enemy_hp_items;  // clones, by the seat of their owner
    Widget<SceneObject> wait_tip_gob;                             // what this room does until the clones fall
    Widget<Text> wait_tip_text;
    Widget<Button> active_dragon_button;  // weakens the dragons
    Widget<CostView> debuff_cost;
    Widget<SceneObject> debuff_cd_gob;
    Widget<ProgressBar> debuff_cd_img;
    Widget<Text> debuff_cd_text;
    Widget<Button> resistance_button, tips_button;
    Widget<DragonBuffList> dragonBuffItems;
    std::array<Widget<RaidDebuffTipItem>, 2> debuff_tips;  // one over each dragon
    Widget<DragonBossDetailUI> bossDetailUI;
    Widget<RaidPhaseThreeChangeUI> threeChangeUI;

  private:
    enum class Step : int32_t { Race = 0, TwoLives = 1, Twins = 2 };

    // The other room, where there are two.
    int32_t OtherThan(int32_t room) const;
    static bool IsOwn(int32_t room);
    void Say(std::string_view key, int32_t room = -1);
    void LookAtCrystal() const;

    void UpdatePhase3Index(int32_t step) { current_step_ = static_cast<Step>(step); }
    void ChangeStep();

    // The step with one dragon, who has two lives.
    void UpdateDamageBoss(const std::map<int32_t, engine::BigInt>& damage) { damage_boss_dict_ = damage; }
    void DamageResult(int32_t room);
    void Step2Change(int32_t room);
    void CreateBossHp(const engine::BigInt& total_hp);
    void UpdateBossHp(const engine::BigInt& hp, const engine::BigInt& total_hp);
    void MakeBoss(int32_t room);
    void BossLeave();
    void GameOver();
    void OpenDetails();

    // The step with two dragons.
    void CreateBoss2Hp(const engine::BigInt& total_hp);
    void UpdateBoss2Hp(const engine::BigInt& hp, const engine::BigInt& total_hp);
    void Step3Change(int32_t room);
    void Step3ChangeTips(int32_t room);
    void SetNextChange(int32_t frame);
    void DragonEntry(int32_t state);
    void UpdateDebuff(const std::map<int32_t, int32_t>& added);
    void BallAttack(int32_t session_id, int32_t debuff);
    void ResistanceOnClick();
    void SetFallen(size_t dragon, bool has_fallen);
    void ShowWhere();

    // The clones of the dragons.
    void UpdateEliteHp(int32_t smid, const engine::BigInt& hp, const engine::BigInt& total_hp, int32_t seat);
    void ForgetClones();

    void TipsClick();

    Step current_step_ = Step::Race;
    int32_t make_min_enemy_room_index_ = -1;              // where the clones are
    int32_t room_changes_ = -1;                           // of the first dragon
    int32_t next_change_boss_room_index_time_index_ = 0;  // frame
    bool step_2_end_ = false;                             // the first dragon has left
    std::array<bool, 2> have_fallen_ = {};                // of the two
    bool show_change_step_tips_ = false;                  // by themselves: only in somebody's first raid
    std::map<int32_t, engine::BigInt> damage_boss_dict_;  // by room
    std::map<int32_t, int32_t> phase_3_boss_buff_list_;   // values by type
    std::map<int32_t, int32_t> elite_enemy_smid_dict_;    // seats by clone
    bool hides_names_ = false;                            // of the players beside the bars
    int32_t cost_count_ = 0, debuff_cd_time_ = 0;
};

}  // namespace game
