#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "battle/statistics/statis_records.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"
#include "ui/base/row_pool.h"
#include "ui/battle/equipment/equipment_face.h"

namespace game {

// Numbers by which heroes are compared after a battle.
enum class HeroSettlementSort { damage, fight, dps, control, gold };

struct HeroMeasure {
    engine::BigInt (*of)(const HeroInBattleStaisVO& hero);
    std::string (*text)(const engine::BigInt& value);

    static const HeroMeasure& Of(HeroSettlementSort sort);
    // Whether heroes bring money that buys something.
    static bool CountsGold();
};

using SettlementEquipmentItem = EquipmentFace;  // touched, it tells what it is

// The statistics of a hero in a battle.
class SettlementHeroItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    // Bars and percentages are parts of `whole`, the sum of all heroes.
    void SetData(const HeroInBattleStaisVO& hero, const HeroInBattleStaisVO& whole);
    // Lets all numbers count up from 0.
    void CountUp(bool begins);  // false: it will

    Widget<QualityFrame> color_box;
    Widget<Picture> hero_icon;
    Widget<Text> hero_name;
    std::array<Widget<Picture>, 5> star;
    Widget<SceneObject> max_star;
    Widget<Text> damage, dps, control, kill, gold;
    Widget<ProgressBar> damage_bar, dps_bar, control_bar, kill_bar;
    Widget<Text> damage_percent, dps_percent, control_percent, kill_percent;
    Widget<SceneObject> equipment_parent;
    engine::Template<SettlementEquipmentItem> equipment_item;

  private:
    struct Column;
    static const Column columns[];

    struct Value {
        engine::BigInt value;
        float share = 0;
    };
    void Show(float progress);

    std::array<Value, 5> values_;  // by HeroSettlementSort
    RowPool<SettlementEquipmentItem> equipment_;
    float time_left_ = 0;  // seconds, until the numbers are there
};

}  // namespace game
