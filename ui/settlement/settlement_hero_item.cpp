#include "ui/settlement/settlement_hero_item.h"

#include <algorithm>
#include <cmath>

#include "app/text/game_utils.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "config/constants/battle_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/ui/look.h"
#include "ui/canvases/hall_screens.h"
#include "ui/settlement/settlement_events.h"
#include "ui/settlement/settlement_pop_ups.h"

namespace game {

using engine::BigInt;

FIELDS(SettlementHeroItem, color_box, hero_icon, hero_name, star, max_star, damage, damage_bar,
       damage_percent, kill, kill_bar, kill_percent, dps, dps_bar, dps_percent, control, control_bar,
       control_percent, gold, In(equipment_parent, equipment_item));

namespace {

std::string ShortText(const BigInt& value) {
    return GameUtils::GetSimpleValue(value);
}
std::string PlainText(const BigInt& value) {
    return std::to_string(value.ToLong());
}
std::string FramesText(const BigInt& frames) {
    return GameUtils::GetTimeDownSec(frames.ToLong() / BATTLE_DEFINE::FRAME_RATE);
}

constexpr HeroMeasure measures[] = {
    {[](const HeroInBattleStaisVO& hero) { return hero.damage.Get(); }, ShortText},
    {[](const HeroInBattleStaisVO& hero) { return BigInt(hero.kill.Get()); }, PlainText},
    {[](const HeroInBattleStaisVO& hero) { return hero.dps.Get(); }, ShortText},
    {[](const HeroInBattleStaisVO& hero) { return BigInt(hero.control.Get()); }, FramesText},
    {[](const HeroInBattleStaisVO& hero) { return BigInt(hero.gold.Get()); }, PlainText},
};

constexpr float seconds_before = 0.5f, seconds_to_count = 1.5f;

float ShareOf(const BigInt& part, const BigInt& whole) {
    return static_cast<float>(std::clamp(part.ToDouble() / std::max(whole.ToDouble(), 1.0), 0.0, 1.0));
}

void ShowWorn(EquipmentFace& face, const EquipmentStaisVO& worn) {
    const int32_t id = worn.equipment_config_id;
    EquipmentLook look = EquipmentLook::OfConfig(id);
    if (!look.IsKnown()) look = EquipmentLook::OfAlchemy(id);
    face.Show(look);
    face.tapped = [look, worn] {
        EVENT_DEFINE::OPEN_SETTMENT_EQUIPMENT_ITEM.Raise(worn);
        HallScreens::OpenAnywhere<SettlementEquipmentDescUI>(
            [look](SettlementEquipmentDescUI& tip) { tip.SetData(look); });
    };
}

}  // namespace

const HeroMeasure& HeroMeasure::Of(HeroSettlementSort sort) {
    return measures[static_cast<size_t>(sort)];
}

bool HeroMeasure::CountsGold() {
    return !IsMode(BattleUserDBManager::Instance().userDB.current_game_mode,
                   ModeFamily::jskp | ModeFamily::bsyz);
}

struct SettlementHeroItem::Column {
    HeroSettlementSort sort;
    Widget<Text> SettlementHeroItem::*text;
    Widget<ProgressBar> SettlementHeroItem::*bar;
    Widget<Text> SettlementHeroItem::*percent;
};
const SettlementHeroItem::Column SettlementHeroItem::columns[] = {
    {HeroSettlementSort::damage, &SettlementHeroItem::damage, &SettlementHeroItem::damage_bar,
     &SettlementHeroItem::damage_percent},
    {HeroSettlementSort::fight, &SettlementHeroItem::kill, &SettlementHeroItem::kill_bar,
     &SettlementHeroItem::kill_percent},
    {HeroSettlementSort::dps, &SettlementHeroItem::dps, &SettlementHeroItem::dps_bar,
     &SettlementHeroItem::dps_percent},
    {HeroSettlementSort::control, &SettlementHeroItem::control, &SettlementHeroItem::control_bar,
     &SettlementHeroItem::control_percent},
    {HeroSettlementSort::gold, &SettlementHeroItem::gold, nullptr, nullptr},
};

void SettlementHeroItem::SetData(const HeroInBattleStaisVO& hero, const HeroInBattleStaisVO& whole) {
    const HeroConfigManager& config = HeroConfigManager::Instance();
    const HeroDataVO* data = config.GetHeroData(hero.skin_id);
    const SkinDataVO* skin = config.GetSkinData(hero.skin_id);
    const auto quality = static_cast<size_t>(std::clamp(FieldOf(data, &HeroDataVO::colour), 0,
                                                        static_cast<int>(engine::look::quality.size()) - 1));
    const engine::Color& color = engine::look::quality[quality];
    color_box->SetLight(QualityFrame::Light::Above);
    color_box->SetColor(color);
    hero_icon.SetActive(skin != nullptr);
    if (skin) SetAddressableRawImage(hero_icon, skin->icon);
    hero_name->SetValue(skin ? TextOf(skin->name) : "");
    hero_name->SetColor(QualityColors::GetHeroColorByIndex(static_cast<int32_t>(quality)));

    const bool is_beyond = hero.star > BATTLE_DEFINE::HERO_MAX_STAR;
    for (int32_t i = 0; i < static_cast<int32_t>(star.size()); ++i)
        star[static_cast<size_t>(i)].SetActive(i <= hero.star && !is_beyond);
    max_star.SetActive(is_beyond);

    for (const Column& column : columns) {
        const BigInt value = HeroMeasure::Of(column.sort).of(hero);
        values_[static_cast<size_t>(column.sort)] = {value,
                                                     ShareOf(value, HeroMeasure::Of(column.sort).of(whole))};
        if (column.bar) {
            const engine::Color dark = {color.r * 0.55f, color.g * 0.55f, color.b * 0.55f, 1};
            (this->*column.bar)->SetColors(color, dark);
        }
    }
    gold.SetActive(HeroMeasure::CountsGold());
    equipment_.Show(equipment_item, *hero.equipmentStaisVOs->Get(), ShowWorn);
    time_left_ = 0;
    Show(1);
}

void SettlementHeroItem::CountUp(bool begins) {
    time_left_ = begins ? seconds_before + seconds_to_count : 0;
    Show(0);
}

void SettlementHeroItem::OnStep() {
    if (time_left_ <= 0) return;
    time_left_ -= static_cast<float>(engine::Runtime::Current().Clock().delta);
    Show(1 - std::clamp(time_left_ / seconds_to_count, 0.0f, 1.0f));
}

void SettlementHeroItem::Show(float progress) {
    for (const Column& column : columns) {
        const Value& value = values_[static_cast<size_t>(column.sort)];
        (this->*column.text)
            ->SetValue(HeroMeasure::Of(column.sort).text(GameUtils::Lerp(0, value.value, progress)));
        const float share = value.share * progress;
        if (column.bar) (this->*column.bar)->SetValue(share);
        if (column.percent)
            (this->*column.percent)->SetValue(engine::Concat(static_cast<int>(std::floor(share * 100)), '%'));
    }
    if (progress == 0) control->SetValue("0s");
}

}  // namespace game
