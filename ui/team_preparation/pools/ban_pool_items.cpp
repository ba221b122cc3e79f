#include "ui/team_preparation/pools/ban_pool_items.h"

#include <algorithm>
#include <numeric>
#include <span>
#include <string>

#include "app/text/text_of.h"
#include "base/string_data.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/ui/look.h"
#include "ui/base/long_press.h"
#include "ui/heroes/team_fetters.h"
#include "ui/team_preparation/pools/hero_ban_pool_ui.h"

namespace game {

namespace look = engine::look;

FIELDS(HeroScrollShowTwoArrow, colour_image, colour_text, ban_text, limit_text, limit_bar, item_gob,
       more_button, empty_text);

void BanStroke::Paint(const engine::Sheet& sheet) {
    const auto [x, y, width, height] = sheet.area;
    sheet.list.Box(sheet.area, {.top = look::field.WithAlpha(0.62f),
                                .bottom = look::field.WithAlpha(0.62f),
                                .radius = sheet.Size(6),
                                .border = look::bad.WithAlpha(0.6f),
                                .border_width = sheet.Line(2)});
    const float edge = width * 0.2f, middle = y + height * 0.52f, rise = height * 0.24f;
    sheet.list.Line({x + edge, middle - rise}, {x + width - edge, middle + rise}, sheet.Size(5), look::bad);
}

// ---- a hero

void HeroBanPoolItem::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(shows_skin_name, color_box, In(picture_gob, hero_icon), shade, skin_name_item,
                          hero_name, Hidden(ban_gob), hero_item_button, heroBanPoolUI));
}

void HeroBanPoolItem::OnCreate() {
    HeroFace::OnCreate();
    if (picture_gob) engine::Area::Of(*picture_gob)->SetClips(true);
}

void HeroBanPoolItem::OnShow() {
    HeroFace::OnShow();
    LongPress::On(hero_item_button)->held = [this] { BanPoolHeroInfoUI::Tell(Skin()); };
}

void HeroBanPoolItem::SetData(int32_t hero, bool is_ban) {
    hero_id_ = hero;
    Show(hero);
    ban_gob.SetActive(is_ban);
}

void HeroBanPoolItem::OnClickAction() {
    heroBanPoolUI->Toggle(hero_id_);
}

// ---- a colour

void HeroScrollShowTwoArrow::OnShow() {
    BasicUIScreen::OnShow();
    Listen(more_button, [this] {
        constexpr size_t room = 12;
        first_ = first_ + room < row_.heroes.size() ? first_ + room : 0;
        Draw();
    });
}

void HeroScrollShowTwoArrow::SetData(const BanColour& row) {
    if (row.colour != row_.colour) first_ = 0;
    row_ = row;
    const auto colour = static_cast<size_t>(row.colour);
    const engine::Color& light = colour < look::quality.size() ? look::quality[colour] : look::text;
    const auto banned = static_cast<int32_t>(row.banned.size());
    colour_image->SetColor(light);
    colour_text->SetValue(tolvi::StringData::Instance().GetStringOffset("BAN_COLOUR", row.colour));
    colour_text->SetColor(light);
    ban_text->SetValue(TextOf("BAN_COUNT", {std::to_string(banned)}));
    ban_text->SetColor(banned > 0 ? look::bad : look::note);
    constexpr int32_t red = 3;  // the first colour that may be banned without a limit
    const int32_t stay = CardConfigManager::Instance().GetBanCardPoolLimit(row.colour);
    limit_text->SetValue(row.colour < red ? TextOf("BAN_STAY", {std::to_string(stay)}) : "");
    limit_bar.SetActive(row.colour < red && banned + row.left > 0);
    limit_bar->SetColors(look::bad, look::bad);
    limit_bar->SetValue(static_cast<float>(banned) / static_cast<float>(std::max(banned + row.left, 1)));
    empty_text.SetActive(row.heroes.empty());
    Draw();
}

void HeroScrollShowTwoArrow::Draw() {
    constexpr size_t room = 12;
    more_button.SetActive(row_.heroes.size() > room);
    const size_t first = std::min(first_, row_.heroes.size());
    items_.Show(item_gob, std::span(row_.heroes).subspan(first, std::min(row_.heroes.size() - first, room)),
                [this](HeroBanPoolItem& item, int32_t hero) { item.SetData(hero, Has(row_.banned, hero)); });
}

// ---- all of them

void ColourShares::Paint(const engine::Sheet& sheet) {
    const auto all = static_cast<float>(std::accumulate(counts_.begin(), counts_.end(), 0));
    const float gap = sheet.Size(4), bar = sheet.Size(20), under = sheet.Size(24);
    const auto present = static_cast<float>(std::ranges::count_if(counts_, [](int32_t n) { return n > 0; }));
    const float room = sheet.area.width - gap * std::max(present - 1, 0.0f);
    float x = sheet.area.x;
    for (size_t colour = 0; colour < counts_.size(); ++colour) {
        if (counts_[colour] == 0) continue;
        const float width = room * static_cast<float>(counts_[colour]) / all;
        const float top = sheet.area.Max().y;
        sheet.list.Box({x, top - bar, width, bar}, look::quality[colour], sheet.Size(5));
        sheet.list.Text(std::to_string(counts_[colour]), {x, top - bar - under, width, under},
                        {.size = sheet.Size(look::note_size), .color = look::note}, engine::AlignX::Center);
        x += width + gap;
    }
}

}  // namespace game
