#include "ui/main/line_up_ui.h"

#include <algorithm>
#include <span>
#include <utility>

#include "app/states/state_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "ui/heroes/handbook/look_at_hero.h"

namespace game {

FIELDS(LineUpFace, color_box, hero_icon, shade, hero_level, hero_item_button);
FIELDS(LineUpUI, prepare_button, more_button, count_text, face_template);

namespace {

constexpr size_t room = 5;  // for faces

}  // namespace

std::vector<int32_t> BestHeroes() {
    return Store<HeroCollection>().BestHeroes();
}

void LineUpFace::OnClickAction() {
    LookAtHero(Skin());
}

void LineUpUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(prepare_button, [] { EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_BAN_POOL"); });
    Listen(more_button, Bind<&LineUpUI::ShowNext>(this));
    first_ = 0;
    Draw();
}

void LineUpUI::Refresh(const std::vector<int32_t>& heroes) {
    if (std::exchange(heroes_, heroes) != heroes) first_ = 0;
    Draw();
}

void LineUpUI::ShowNext() {
    first_ = first_ + room < heroes_.size() ? first_ + room : 0;
    Draw();
}

void LineUpUI::Draw() {
    more_button.SetActive(heroes_.size() > room);
    count_text->SetValue(TextOf("HALL_HEROES", {std::to_string(heroes_.size())}));
    faces_.Show(face_template, std::span(heroes_).subspan(first_, std::min(heroes_.size() - first_, room)),
                [](LineUpFace& face, int32_t hero) { face.Show(hero); });
}

}  // namespace game
