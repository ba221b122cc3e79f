#pragma once

#include <cstdint>

#include "engine/math/big_int.h"
#include "ui/base/add_on.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// What is left of how much: "5万/9万".
void ShowHealth(const Widget<Text>& text, const engine::BigInt& now, const engine::BigInt& total);

// Lets a number and its bar run to what is left: "5万/9万".
//
//     HealthSlide::On(hp_bar)->Show(hp_text, 90, 90);
//     HealthSlide::On(hp_bar)->SlideTo(hp_text, 58, 90);
class HealthSlide final : public AddOn<HealthSlide> {
  public:
    HealthSlide() = default;
    HealthSlide(const HealthSlide& other) : AddOn(other) {}

    void Show(const Widget<Text>& text, const engine::BigInt& now, const engine::BigInt& total);
    void SlideTo(const Widget<Text>& text, const engine::BigInt& now, const engine::BigInt& total);
    const engine::BigInt& Target() const { return to_; }

    bool shows_total = true;  // in the text

    void OnStep() override;

  private:
    void Draw();

    Widget<Text> text_;
    engine::BigInt from_, to_, total_ = 1;
    float seconds_left_ = 0;
};

// The health of an enemy in a raid, and of the shield before it.
class RaidEnemyHpItem : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void Init(const engine::BigInt& total_hp, const engine::BigInt& shield_hp = 0);
    // Glides to the new health when that is less than before.
    void SetHp(const engine::BigInt& hp, const engine::BigInt& total_hp, const engine::BigInt& shield_hp = 0);
    // Shows the health at once.
    void SetCurrentHp(const engine::BigInt& hp, const engine::BigInt& total_hp,
                      const engine::BigInt& shield_hp = 0);
    // Glides to the new health, also upwards.
    void SetAddHp(const engine::BigInt& hp, const engine::BigInt& total_hp);
    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    Widget<Picture> enemy_icon;
    Widget<ProgressBar> hp_bar;
    Widget<Text> hp_text, name_text;
    Widget<SceneObject> shield_obj;  // in place of the health's number while there is one
    Widget<ProgressBar> shield_bar;
    Widget<Text> shield_text;

  private:
    void ShowShield(const engine::BigInt& shield_hp);
};

// The health of a room's crystal.
class RaidHpBarItem : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void InitData(int32_t room_index, int32_t hp, int32_t total_hp);
    void SetHp(int32_t hp);

    Widget<SceneObject> own_gob;
    Widget<Text> name_text, hp_text;
    Widget<ProgressBar> hp_bar;

  private:
    void SetColor(int32_t hp) const;

    int32_t total_hp_ = 1;
};

}  // namespace game
