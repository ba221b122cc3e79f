#pragma once

#include <cstdint>
#include <string>

#include "engine/math/big_int.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/battle/hud/layered_bar.h"

namespace game {

// A boss whom all rooms fight, above the field: his face, his health, and whose turn he is.
class DragonBossHpUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(const engine::BigInt& total_hp);
    void Close() { Object().SetActive(false); }
    bool is_open() const { return Object().Active(); }
    // For a boss whose health is told before the bar is opened.
    void SetTotalHp(const engine::BigInt& total_hp);
    // Draws nothing before the total is known.
    void UpdateBossHp(const engine::BigInt& hp);
    void SetInvincible(bool is_invincible);
    void SetShieldProgress(float progress) { shield_bar->SetValue(progress); }
    // Sets the name of the boss, and the address of his pictures.
    void SetBoss(const std::string& name, const std::string& picture);
    // Tells in a few words where the boss is; with `end`, also for how long. `length` is the whole time for
    // the bar; 0: what is left now.
    void SetState(const std::string& text, int32_t end = 0, int32_t length = 0);

    Widget<Picture> boss_icon;
    Widget<Text> name_text, hp_text, bar_count_text;
    Widget<LayeredBar> hp_list;
    Widget<ProgressBar> shield_bar;
    Widget<SceneObject> tex_gob;  // seen while he can't be hurt
    Widget<Text> state_text;
    Widget<Text> txt_limited_enemy_countdown;
    Widget<ProgressBar> countdown_bar;

  private:
    void Draw(const engine::BigInt& hp) const;

    engine::BigInt total_hp_;
};

// The guard who has to fall before the own room's cannon is ready.
class CannonBossHpUI : public DragonBossHpUI {
  public:
    void Open(int32_t smid, const engine::BigInt& total_hp);
    void OnShow() override;

  private:
    int32_t enemy_smid_ = -1;
};

}  // namespace game
