#include "ui/battle/raid/raid_hp_items.h"

#include <algorithm>

#include "app/text/number_texts.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {

using engine::BigInt;

FIELDS(RaidEnemyHpItem, enemy_icon, name_text, hp_bar, hp_text,
       Hidden(In(shield_obj, shield_bar, shield_text)));
FIELDS(RaidHpBarItem, Hidden(own_gob), name_text, hp_text, hp_bar);

namespace {

constexpr float slide_seconds = 1;

BigInt Positive(const BigInt& value) {
    return std::max<BigInt>(value, 0);
}

}  // namespace

void ShowHealth(const Widget<Text>& text, const BigInt& now, const BigInt& total) {
    text->SetValue(engine::Concat(NumberTexts::GetSimpleValue(now), '/', NumberTexts::GetSimpleValue(total)));
}

// ---- the slide

void HealthSlide::Show(const Widget<Text>& text, const BigInt& now, const BigInt& total) {
    text_ = text;
    from_ = to_ = Positive(now);
    total_ = total;
    seconds_left_ = 0;
    Draw();
}

void HealthSlide::SlideTo(const Widget<Text>& text, const BigInt& now, const BigInt& total) {
    text_ = text;
    from_ = NumberTexts::Lerp(to_, from_, seconds_left_ / slide_seconds);  // where it is
    to_ = Positive(now);
    total_ = total;
    seconds_left_ = slide_seconds;
    Draw();
}

void HealthSlide::OnStep() {
    if (seconds_left_ == 0) return;
    const auto delta = static_cast<float>(engine::Runtime::Current().Clock().delta);
    seconds_left_ = std::max(seconds_left_ - delta, 0.0f);
    Draw();
}

void HealthSlide::Draw() {
    const BigInt now = NumberTexts::Lerp(to_, from_, seconds_left_ / slide_seconds);
    const double share = total_ > 0 ? now.ToDouble() / total_.ToDouble() : 0;
    if (auto* bar = Object().Get<ProgressBar>()) bar->SetValue(static_cast<float>(share));
    if (shows_total) return ShowHealth(text_, now, total_);
    text_->SetValue(NumberTexts::GetSimpleValue(now));
}

// ---- an enemy

void RaidEnemyHpItem::Init(const BigInt& total_hp, const BigInt& shield_hp) {
    Open();
    SetCurrentHp(total_hp, total_hp, shield_hp);
}

void RaidEnemyHpItem::SetHp(const BigInt& hp, const BigInt& total_hp, const BigInt& shield_hp) {
    const Widget<HealthSlide> health = HealthSlide::On(hp_bar), shield = HealthSlide::On(shield_bar);
    if (hp <= 0) {
        health->Show(hp_text, 0, total_hp);
        return ShowShield(0);
    }
    if (health && hp < health->Target()) health->SlideTo(hp_text, hp, total_hp);
    if (shield && shield_hp < shield->Target()) shield->SlideTo(shield_text, shield_hp, total_hp);
    ShowShield(shield_hp);
}

void RaidEnemyHpItem::SetCurrentHp(const BigInt& hp, const BigInt& total_hp, const BigInt& shield_hp) {
    HealthSlide::On(hp_bar)->Show(hp_text, hp, total_hp);
    const Widget<HealthSlide> shield = HealthSlide::On(shield_bar);
    shield->shows_total = false;  // that is the total of the health
    shield->Show(shield_text, shield_hp, total_hp);
    ShowShield(shield_hp);
}

void RaidEnemyHpItem::SetAddHp(const BigInt& hp, const BigInt& total_hp) {
    HealthSlide::On(hp_bar)->SlideTo(hp_text, hp, total_hp);
}

void RaidEnemyHpItem::ShowShield(const BigInt& shield_hp) {
    shield_obj.SetActive(shield_hp > 0);
    hp_text.SetActive(shield_hp <= 0);
}

// ---- a crystal

void RaidHpBarItem::InitData(int32_t room_index, int32_t hp, int32_t total_hp) {
    Object().SetActive(true);
    total_hp_ = total_hp;
    RaidRooms::ShowName(name_text, room_index);
    own_gob.SetActive(room_index == RaidRooms::Own());
    HealthSlide::On(hp_bar)->Show(hp_text, hp, total_hp);
    SetColor(hp);
}

void RaidHpBarItem::SetHp(int32_t hp) {
    HealthSlide::On(hp_bar)->SlideTo(hp_text, hp, total_hp_);
    SetColor(hp);
}

void RaidHpBarItem::SetColor(int32_t hp) const {
    const engine::Color color = hp * 3 <= total_hp_       ? engine::look::bad
                                : hp * 3 <= total_hp_ * 2 ? engine::look::dark_gold
                                                          : engine::look::good;
    hp_bar->SetColors(color, color);
}

}  // namespace game
