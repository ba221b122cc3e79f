#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "engine/math/big_int.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/battle/hud/layered_bar.h"

namespace game {

// The health of a kind of bosses, all together, across the top of the screen: of the final ones, or of those
// who have to fall in time. Hidden until they come.
class BossHpUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // Opens the bar. `frames` is for bosses who have to fall in time: how long there is left. While it's
    // open, only that can change.
    void Open(const engine::BigInt& total_hp, int32_t boss_count, int32_t frames = -1);
    void Close();
    // Makes room for another bar once these bosses' time is over, though some may still be there.
    void CloseInTime() { closes_in_time_ = true; }
    static std::string Share(const engine::BigInt& now, const engine::BigInt& total);  // as it's read

    Widget<LayeredBar> hp_bar;
    Widget<Text> hp_text, bar_count_text;
    Widget<SceneObject> shield_obj, obj_countdown;  // hidden without a shield or an end
    Widget<ProgressBar> shield_bar;
    Widget<Text> shield_text, txt_limited_enemy_countdown;

  private:
    struct Boss {
        engine::BigInt hp, total_shield, shield;
    };

    void UpdateBossHp(int32_t smid, engine::BigInt hp, engine::BigInt total_shield, engine::BigInt shield,
                      bool is_blue, engine::BigInt damage);
    void UpdateTotalHP(engine::BigInt total_hp) { total_hp_ = std::move(total_hp); }
    void BossDead(int32_t smid);
    // Whether final bosses are seen on the field.
    static bool AreSomeLeft();
    // The health that is left; a boss who hasn't been hit yet has his full share.
    engine::BigInt Left() const;
    void Show();

    engine::BigInt total_hp_;
    std::map<int32_t, Boss> bosses_;  // by their id, as last heard of
    std::set<int32_t> others_;        // of the other side
    int32_t boss_count_ = 0;
    int32_t end_ = 0;       // frame; 0: none
    int32_t seconds_ = -1;  // as last shown
    bool is_blue_ = true;
    // Told to close. That also comes when the last boss of another kind has gone, and before the field is
    // seen without those who were taken away: the bar waits until none is left.
    bool closes_ = false;
    bool closes_in_time_ = false;
};

}  // namespace game
