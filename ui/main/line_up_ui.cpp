#include "ui/main/line_up_ui.h"

#include <algorithm>
#include <span>
#include <tuple>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "base/string_data.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

// There's no room for more.
FIELDS(LineUpFace, color_box, hero_icon, shade, hero_level, hero_item_button);
FIELDS(LineUpUI, count_text, face_template);

std::vector<int32_t> BestHeroes() {
    const HeroCollection& heroes = Store<HeroCollection>();
    const auto worth = [&](int32_t id) {
        const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(id);
        return std::tuple(FieldOf(hero, &HeroDataVO::colour), heroes.GetHeroCardQuality(id),
                          heroes.GetGveHeroCardLevel(id), -id);
    };
    std::vector<int32_t> ids;
    for (const auto& [id, hero] : heroes.gve_card_package) {
        if (hero.IsOwned()) ids.push_back(id);
    }
    std::sort(ids.begin(), ids.end(), [&](int32_t a, int32_t b) { return worth(a) > worth(b); });
    return ids;
}

void LineUpFace::OnClickAction() {
    OpenItemTip(ItemAnyInfo::OfItem(Skin(), 1));
}

void LineUpUI::Refresh(const std::vector<int32_t>& heroes) {
    constexpr size_t most = 5;
    count_text->SetValue(
        tolvi::StringData::Instance().GetString("HALL_HEROES", {std::to_string(heroes.size())}));
    faces_.Show(face_template, std::span(heroes).first(std::min(heroes.size(), most)),
                [](LineUpFace& face, int32_t hero) { face.Show(hero); });
}

}  // namespace game
