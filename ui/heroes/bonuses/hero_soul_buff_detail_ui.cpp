#include "ui/heroes/bonuses/hero_soul_buff_detail_ui.h"

#include <variant>

#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/ui/area.h"
#include "ui/heroes/soul_rows.h"

namespace game {

FIELDS(HeroSoulBuffDetailItem, desc_text, value_text);
FIELDS(HeroSoulBuffDetailUI, base_template, item_template, none_text);
FIELDS(PrepareForWarPetEquipBuffInfoUI, soulBuffDetailUI, close_button);

void HeroSoulBuffDetailItem::SetBaseData(const BonusLine& buff) {
    desc_text->SetValue(TextOf(engine::Concat("PET_TRIGGER_", buff.trigger_type)));
    value_text->SetValue(
        engine::Concat('+', SoulTexts::Decimal(buff.buff_value), SoulTexts::Unit(buff.is_number)));
}

void HeroSoulBuffDetailItem::SetData(const BonusLine& buff) {
    constexpr int32_t frames_a_second = 30;
    const std::string value = SoulTexts::IsTime(buff.trigger_type)
                                  ? SoulTexts::Decimal(buff.buff_value / frames_a_second)
                              : buff.is_number ? SoulTexts::Whole(buff.buff_value)
                                               : SoulTexts::Decimal(buff.buff_value);
    desc_text->SetValue(TextOf(engine::Concat("TRIGGER_", buff.trigger_type), {value}));
    value_text->SetValue("");
}

void HeroSoulBuffDetailItem::SetString(const std::string& line) {
    desc_text->SetValue(line);
    value_text->SetValue("");
}

void HeroSoulBuffDetailUI::SetData(int32_t hero, int32_t kind) {
    switch (kind) {
        case accessories:
            return SetData(BonusLines::OfAccessories(hero).All(), {});
        case souls:
            return SetData(BonusLines::OfSouls(hero).All(), BonusLines::OfSoulsDrawn(hero).All());
        case runes:
            return SetData(BonusLines::OfRunes(hero).All(), {});
        default:
            return Clear();
    }
}

void HeroSoulBuffDetailUI::SetData(const std::vector<BonusLine>& base, const std::vector<BonusLine>& drawn,
                                   const std::vector<std::string>& lines) {
    base_item_list_.Show(base_template, base, &HeroSoulBuffDetailItem::SetBaseData);
    std::vector<std::variant<BonusLine, std::string>> items(drawn.begin(), drawn.end());
    items.insert(items.end(), lines.begin(), lines.end());
    item_list_.Show(item_template, items, [](HeroSoulBuffDetailItem& row, const auto& item) {
        if (const auto* line = std::get_if<std::string>(&item)) return row.SetString(*line);
        row.SetData(std::get<BonusLine>(item));
    });
    none_text.SetActive(base.empty() && items.empty());
}

void HeroSoulBuffDetailUI::EndBelowLines() {
    constexpr float around = 58, none = 76;  // the title and the edges; what stands in place of lines
    const int rows = base_item_list_.Count() + item_list_.Count();
    const float lines = engine::Area::Of(base_template->Object())->Size().y * static_cast<float>(rows);
    const float height = around + (rows == 0 ? none : lines);
    engine::Area& area = *engine::Area::Of(Object());
    const engine::AreaLayout place = area.Layout();
    area.SetLayout(place.Shortened(place.size.y - height));
}

void PrepareForWarPetEquipBuffInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&PrepareForWarPetEquipBuffInfoUI::Close>(this));
}

void PrepareForWarPetEquipBuffInfoUI::Open(int32_t equip_suit_index) {
    Object().SetActive(true);
    soulBuffDetailUI->SetData(BonusLines::OfPetAccessories(equip_suit_index).All(), {});
}

}  // namespace game
