#include "ui/star_map/star_map_endless_item.h"

#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/star_map/star_map_events.h"
#include "ui/star_map/talent_summary.h"

namespace game {

FIELDS(StarMapEndlessItem, Hidden(can_activate_tag), Hidden(choose_tag), light, skill_icon, infoButton);

void StarMapEndlessItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(infoButton, Bind<&StarMapEndlessItem::ClickInfo>(this));
    Listen(EVENT_DEFINE::ENDLESS_BOOK_SKILL_SELECT, Bind<&StarMapEndlessItem::SetChoose>(this));
}

void StarMapEndlessItem::OnHide() {
    BasicUIScreen::OnHide();
    choose_tag.SetActive(false);
    skill_id = -1;
}

void StarMapEndlessItem::SetData(const SecretDictionTalentUp& talent, const StarPages::Levels& levels,
                                 int32_t chosen) {
    const int32_t* level = levels.Find(talent.skill_id);
    const bool is_large = talent.skill_level_effect.empty() || talent.skill_level_effect.front().size() > 1;
    skill_id = talent.skill_id;
    light->Show(!level        ? StarLight::State::Closed
                : *level == 0 ? StarLight::State::Open
                              : StarLight::State::Lit,
                TextOf(talent.name), is_large);
    can_activate_tag.SetActive(level && *level == 0);
    ShowTalentIcon(skill_icon, talent.icon);
    SetChoose(chosen);
}

void StarMapEndlessItem::SetChoose(int32_t chosen) {
    if (skill_id == -1) return;
    choose_tag.SetActive(chosen == skill_id);
    light->SetChosen(chosen == skill_id);
    ShowIcon();
}

void StarMapEndlessItem::ShowIcon() {
    constexpr engine::Color tints[] = {engine::Hex(0x5b6b8c), engine::Hex(0xbcd6ff), engine::Hex(0xffffff)};
    const bool is_chosen = choose_tag.Active();
    skill_icon->SetTint(is_chosen ? engine::look::text_on_gold
                                  : tints[static_cast<size_t>(light->CurrentState())]);
    const float scale = is_chosen ? 1.45f : 1;
    skill_icon->Object().SetLocalScale({scale, scale, 1});
}

void StarMapEndlessItem::ClickInfo() {
    EVENT_DEFINE::ENDLESS_BOOK_SKILL_INFO.Raise(skill_id);
}

void StarMapEndlessItem::SetNear(bool is_near) {
    light->SetNamed(is_near);
}

}  // namespace game
