#include "ui/battle/jskp/perk_draw.h"

#include <algorithm>
#include <cmath>

#include "app/text/text_of.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/animation/easing.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "ui/battle/effects/view_random.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/perks/hykes_chosed_ui.h"
#include "ui/battle/perks/perk_icon.h"

namespace game {

FIELDS(JSKPHykesGachaItem, Hidden(obj_chosed), icon);
FIELDS(JSKPHykesGachaUI, jskp_hykes_gacha_items, Hidden(In(drawn_gob, name_text, desc_text)));

void JSKPHykesGachaUI::Open(int32_t hykes_id, const std::vector<int32_t>& others) {
    constexpr int rounds = 10;
    const auto count = static_cast<int32_t>(jskp_hykes_gacha_items.size());
    Object().SetActive(true);
    hykes_id_ = hykes_id;
    const int32_t place = RandomUtils::Instance().NextInt(0, count);
    ends_at_ = place + rounds * count;
    seconds_ = 0;
    for (int32_t i = 0; i < count; ++i) {
        const auto other = static_cast<int32_t>(others.size());
        const bool is_it = i == place || other == 0;
        ShowPerkIcon(
            jskp_hykes_gacha_items[static_cast<size_t>(i)]->icon,
            is_it ? hykes_id : others[static_cast<size_t>(RandomUtils::Instance().NextInt(0, other))]);
    }
    const HykesDataVO* perk = HykesConfigManager::Instance().GetHykesDataVODyId(hykes_id);
    name_text->SetValue(TextOf(FieldOf(perk, &HykesDataVO::name)));
    desc_text->SetValue(TextOf(FieldOf(perk, &HykesDataVO::desc)));
    drawn_gob.SetActive(false);
    Light(0);
}

void JSKPHykesGachaUI::Light(int item) {
    for (int i = 0; i < static_cast<int>(jskp_hykes_gacha_items.size()); ++i)
        jskp_hykes_gacha_items[static_cast<size_t>(i)]->obj_chosed.SetActive(i == item);
}

void JSKPHykesGachaUI::OnStep() {
    BasicUIScreen::OnStep();
    constexpr float lasts = 4, runs = 3.4f;  // the rest of the time it stands still
    if (seconds_ < 0) return;
    seconds_ += static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (seconds_ >= lasts) return Close();
    const float way = engine::easing::InOutCubic(std::min(seconds_ / runs, 1.0f));
    const int step = static_cast<int>(std::lround(way * static_cast<float>(ends_at_)));
    Light(step % static_cast<int>(jskp_hykes_gacha_items.size()));
    drawn_gob.SetActive(step == ends_at_);
}

void JSKPHykesGachaUI::Close() {
    seconds_ = -1;
    Object().SetActive(false);
    if (const BattleHud* hud = BattleHud::Current()) hud->hykesChosedUI->Open(hykes_id_);
}

}  // namespace game
