#include "ui/battle/hud/cost_view.h"

#include <iterator>
#include <string>
#include <utility>

#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(CostView, is_on_gold, cost_icon, cost_text);

bool CostView::Set(const Price& price) {
    static constexpr struct {
        const char* icon;
        engine::Color color;
    } rows[] = {{"two-coins", engine::look::gold},
                {"wood-pile", engine::Hex(0xc99a6b)},
                {"spectre", engine::Hex(0xd2a8ff)}};
    const auto type = static_cast<size_t>(price.type);  // of a table, which may know more of them
    const auto& [icon, color] = rows[type < std::size(rows) ? type : 0];
    cost_icon->SetSprite({.name = icon});
    cost_icon->SetTint(is_on_gold ? engine::look::text_on_gold : color);
    cost_text->SetValue(std::to_string(price.amount));
    const bool can_pay = OwnPlayer::CanPay(price);
    cost_text->SetColor(!can_pay     ? engine::Hex(0xff7a70)
                        : is_on_gold ? engine::look::text_on_gold
                                     : engine::look::text);
    return can_pay;
}

void CostView::SetNone(std::string sign) const {
    cost_text->SetValue(std::move(sign));
    cost_text->SetColor(engine::look::text);
}

}  // namespace game
