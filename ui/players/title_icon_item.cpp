#include "ui/players/title_icon_item.h"

#include "app/text/text_of.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/animation/animation_controller.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/ui_utils.h"
#include "ui/main/hall_events.h"
#include "ui/players/ornament_art.h"

namespace game {

FIELDS(TitleIconItem, icon, name_text, preview_gob);

void TitleIconItem::SetData(const Ornaments& ornaments, bool show_effect) {
    const int32_t worn = Worn(ornaments, OrnamentKind::title);
    const PlayWithOrnament* title =
        worn != 0 ? PlaywithConfigManager::Instance().GetPlayWithOrnament(worn) : nullptr;
    Object().SetActive(title);
    if (!title) return;
    const bool moves = show_effect && title->effect_type != 0;
    icon.SetActive(!moves);
    name_text.SetActive(!moves);
    preview_gob.SetActive(moves);
    SetAddressableRawImage(
        icon, title->icon,
        {OrnamentArt::Of(*title).icon, ColorFrom(title->color_number, engine::look::gold)});
    name_text->SetValue(TextOf(title->card_name));
    if (moves) ShowEffect(title->effect);
}

float TitleIconItem::Width() const {
    const engine::Area& area = *engine::Area::Of(Object());
    if (!name_text.Active()) return area.Size().x;
    const engine::Area& name = *engine::Area::Of(name_text->Object());
    return area.Size().x - name.Size().x + name_text->PreferredWidth();
}

// Plays the moving title. At the end of its animation all titles hear that they have been seen.
void TitleIconItem::ShowEffect(std::string_view effect) {
    if (!preview_gob) return;
    const auto play = [](SceneObject& figure) {
        auto* animator = figure.Get<engine::AnimationController>();
        if (!animator) return;
        animator->entered.Add([](const std::string& state) {
            if (state == "end") EVENT_DEFINE::HIDE_TITLE_ANIMATION.Raise();
        });
        animator->SetInteger("state", 1);
    };
    UIUtils::SetSpineUrl(*preview_gob, engine::Concat("ui_prefabs/", effect, ".prefab"),
                         Callback<void(SceneObject&)>(play));
}

}  // namespace game
