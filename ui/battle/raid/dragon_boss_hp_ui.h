#pragma once

#include <cstdint>
#include <string>

#include "engine/math/big_int.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/battle/hud/layered_bar.h"

namespace game {

// A boss of all rooms, above the field: his face, what is left of him, and whose turn he is.
class DragonBossHpUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(const engine::BigInt& total_hp);
    void Close() { Object().SetActive(false); }
    bool is_open() const { return Object().Active(); }
    // Of one whose health comes before it was opened.
    void SetTotalHp(const engine::BigInt& total_hp);
    // Nothing is drawn before the total is known.
    void UpdateBossHp(const engine::BigInt& hp);
    void SetInvincible(bool is_invincible);
    void SetShieldProgress(float progress) { shield_bar->SetValue(progress); }
    // Who it is, by the address of his pictures.
    void SetBoss(const std::string& name, const std::string& picture);
    // In a few words: where he is, and, with an end, for how long.
    void SetState(const std::string& text, int32_t end = 0);

    Widget<Picture> boss_icon;
    Widget<Text> name_text, hp_text, bar_count_text;
    Widget<LayeredBar> hp_list;
    Widget<ProgressBar> shield_bar;
    Widget<SceneObject> tex_gob;  // he can't be hurt
    Widget<Text> state_text;
    Widget<Text> txt_limited_enemy_countdown;

  private:
    void Draw(const engine::BigInt& hp) const;

    engine::BigInt total_hp_;
};

// The enemy who has to fall before the own room's cannon is ready.
class CannonBossHpUI : public DragonBossHpUI {
  public:
    void Open(int32_t smid, const engine::BigInt& total_hp);
    void OnShow() override;

  private:
    int32_t enemy_smid_ = -1;
};

}  // namespace game
