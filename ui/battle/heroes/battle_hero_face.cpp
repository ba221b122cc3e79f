#include "ui/battle/heroes/battle_hero_face.h"

#include <string>
#include <utility>

#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/pointer.h"

namespace game {

void BattleHeroFace::ListFields(engine::FieldList& list) {
    HeroFace::ListFields(list);
    list.Add(NAMED_FIELDS(population_text));
}

void BattleHeroFace::OnShow() {
    HeroFace::OnShow();
    if (!hero_item_button) return;
    auto& pointer = hero_item_button->Object().GetOrAdd<engine::PointerListener>();
    const auto hear = [&](engine::PointerStep step, const auto& handler) {
        pointer.On(step).Add(handler);
        WhenItEnds([button = hero_item_button, step, handler] {
            if (button) button->Object().Get<engine::PointerListener>()->On(step).Remove(handler);
        });
    };
    hear(engine::PointerStep::Press, Bind<&BattleHeroFace::Press>(this));
    hear(engine::PointerStep::Hold, Bind<&BattleHeroFace::Hold>(this));
}

void BattleHeroFace::Press(const engine::PointerEvent&) {
    is_held_ = false;
    if (const Callback<void()> then = pressed) then();
}

void BattleHeroFace::Hold(const engine::PointerEvent& event) {
    constexpr double seconds = 0.4;
    const bool has_moved = Distance(event.position, event.pressed_at) > engine::Pointer::drag_threshold;
    if (is_held_ || !held || has_moved || event.held < seconds) return;
    is_held_ = true;
    held();
}

void BattleHeroFace::OnClickAction() {
    if (std::exchange(is_held_, false)) return;
    if (const Callback<void()> then = tapped) then();
}

void BattleHeroFace::ShowCard(int32_t skin) {
    ShowSkin(skin);
    SetGrowth({});
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
    population_text->SetValue(std::to_string(FieldOf(hero, &HeroDataVO::population)));
}

}  // namespace game
