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

FIELDS(LineUpFace, color_box, hero_icon, shade, hero_level, hero_item_button);
FIELDS(LineUpUI, more_button, count_text, face_template);

namespace {

constexpr size_t room = 5;  // for faces

}  // namespace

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

void LineUpUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(more_button, Bind<&LineUpUI::ShowNext>(this));
}

void LineUpUI::Refresh(const std::vector<int32_t>& heroes) {
    heroes_ = heroes;
    first_ = 0;
    Draw();
}

void LineUpUI::ShowNext() {
    first_ = first_ + room < heroes_.size() ? first_ + room : 0;
    Draw();
}

void LineUpUI::Draw() {
    more_button.SetActive(heroes_.size() > room);
    count_text->SetValue(
        tolvi::StringData::Instance().GetString("HALL_HEROES", {std::to_string(heroes_.size())}));
    faces_.Show(face_template, std::span(heroes_).subspan(first_, std::min(heroes_.size() - first_, room)),
                [](LineUpFace& face, int32_t hero) { face.Show(hero); });
}

}  // namespace game
