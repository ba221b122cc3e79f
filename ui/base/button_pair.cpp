#include "ui/base/button_pair.h"

#include <algorithm>

namespace game {

using engine::Area;
using engine::Button;
using engine::Widget;

namespace {

float LeftOf(const engine::AreaLayout& place) {
    return place.position.x - place.pivot.x * place.size.x;
}

}  // namespace

ButtonPair::ButtonPair(const Widget<Button>& first, const Widget<Button>& second) : buttons_{first, second} {
    for (size_t i = 0; i < buttons_.size(); ++i) {
        if (buttons_[i]) places_[i] = Area::Of(buttons_[i]->Object())->Layout();
    }
}

void ButtonPair::PutFirst(const Widget<Button>& wanted) {
    for (size_t i = 0; i < buttons_.size(); ++i) {
        const Widget<Button>& button = buttons_[i];
        if (!button) continue;
        const bool is_first = button == wanted;
        const engine::AreaLayout &own = places_[i], &other = places_[1 - i];
        engine::AreaLayout place = places_[is_first ? 0 : 1];
        const bool is_at_the_left = LeftOf(own) < LeftOf(other);
        const float right = std::max(LeftOf(own) + own.size.x, LeftOf(other) + other.size.x);
        const float left = is_at_the_left ? LeftOf(own) : right - place.size.x;
        place.position.x = left + place.pivot.x * place.size.x;
        button->SetStyle(is_first ? Button::Style::Main : Button::Style::Plain);
        Area::Of(button->Object())->SetLayout(place);
    }
}

void ButtonPair::PutFirst(const Widget<Button>& wanted, const std::string& icon) {
    PutFirst(wanted);
    for (const Widget<Button>& button : buttons_) button->SetIcon(button == wanted ? icon : "");
}

}  // namespace game
