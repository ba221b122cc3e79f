#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/math/big_int.h"
#include "ui/base/basic_ui_screen.h"

// The hud's part for the bosses of duels, who stand beside the ways, eat the souls of enemies and then join
// the fight.
namespace game {

// How long the phase of the duel lasts, and until when the boss has to fall that the opponent has sent.
class PvpBattleStateBar : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<ProgressBar> state_time_bar;  // seen while there is a phase
    Widget<SceneObject> time_skill_boss_root;
    Widget<Text> time_skill_boss_num;

  private:
    void SetStateTimeMax(int32_t end);
    void SetKillBossTime(int32_t end);

    int32_t phase_begin_ = 0, phase_end_ = 0, boss_end_ = 0;  // frames
};

class PvpBossHpCom : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const engine::BigInt& total_hp);
    void CallUpdateHp(const engine::BigInt& hp, const engine::BigInt& total_hp);

    Widget<ProgressBar> bar;
    Widget<Text> hp_num;
};

// Describes the player's own boss.
class PvpBossTipCom : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // The kinds of bosses count from 0.
    void Open(int32_t type);

    Widget<Picture> enemy_icon;
    Widget<Text> boss_name, hp_num, skill_context;
    Widget<Button> close_button;
};

// Hints about charging the boss, a line for each kind. They disappear after a while.
class PvpChargeUITips : public BasicUIScreen {
  public:
    static constexpr int32_t pvp_show_type_max = 3;  // more often nobody needs to read the first one

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void OnStep() override { ShowTips(); }

    static constexpr size_t types = 2;
    std::vector<Widget<SceneObject>> tips{types};

  private:
    void ShowChargeUITip(int32_t type, int32_t end);
    void ShowTips();

    int32_t pvp_show_type_count_ = 0;
    std::array<int32_t, types> ends_{};  // frames
};

class SoulBossUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<PvpBattleStateBar> battleStateBar;
    Widget<PvpChargeUITips> chargeUITips;
    Widget<PvpBossHpCom> soul_boss_hp_bar;
    Widget<PvpBossTipCom> pvp_boss_tip;

  private:
    void ShowSoulBossHpBar(bool is_shown, const engine::BigInt& total_hp);
    void ShowSoulTipUI(bool is_shown);
};

}  // namespace game
