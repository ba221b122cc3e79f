#include "ui/base/battery_ui.h"

#include "engine/core/text.h"
#include "engine/io/device.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(BatteryUI, In(battery_gob, progress_bar, level_text, charging_gob));

void BatteryUI::OnShow() {
    constexpr float interval = 10;  // seconds
    ShowBattery();
    CallEvery(interval, interval, Bind<&BatteryUI::ShowBattery>(this));
}

void BatteryUI::ShowBattery() {
    const float level = engine::BatteryLevel();
    battery_gob.SetActive(level >= 0);
    level_text->SetValue(engine::Concat(static_cast<int32_t>(level * 100), '%'));
    progress_bar->SetValue(level);
    charging_gob.SetActive(engine::BatteryCharging());
}

}  // namespace game
