#include "ui/heroes/growth/quality_effect_row.h"

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/traits/hero_info_skill_fetter_detail_ui.h"

namespace game {

FIELDS(QualityEffectRow, reached_icon, name_text, before_text, after_text, btn_click);

void QualityEffectRow::OnShow() {
    BasicUIScreen::OnShow();
    Listen(
        btn_click, Callback<void()>([this] {
            HallScreens::Open<HeroInfoLevelSkillDetail>([shown = shown_](HeroInfoLevelSkillDetail& detail) {
                detail.Open(shown.hero, shown.quality, shown.reached);
            });
        }));
}

void QualityEffectRow::SetData(const Shown& shown) {
    shown_ = shown;
    btn_click.SetActive(shown.hero != 0);
    const bool opens = shown.hero != 0, is_reached = shown.reached >= shown.quality;
    reached_icon->SetSprite({.name = !opens ? "upgrade" : is_reached ? "check-mark" : "padlock"});
    reached_icon->SetTint(!opens || is_reached ? engine::look::good : engine::look::note);
    name_text->SetValue(shown.name);
    name_text->SetColor(shown.is_chosen        ? engine::look::gold
                        : opens && !is_reached ? engine::look::note
                                               : engine::look::text);
    before_text->SetValue(shown.before);
    after_text->SetValue(opens ? TextOf("HERO_AT_QUALITY", {std::to_string(shown.quality)}) : shown.after);
    after_text->SetColor(opens ? engine::look::note : engine::look::good);
    // Effects are whole sentences.
    constexpr float usual = 34, with_second_line = 58;
    const bool is_long =
        name_text && name_text->PreferredWidth() > engine::Area::Of(name_text->Object())->Size().x;
    engine::Area& row = *engine::Area::Of(Object());
    row.SetSize({row.Size().x, is_long ? with_second_line : usual});
}

std::vector<QualityEffectRow::Shown> QualityEffectRow::EffectsOf(int32_t skin) {
    return EffectsOf(skin, Store<HeroCollection>().GetHeroCardQuality(skin));
}

std::vector<QualityEffectRow::Shown> QualityEffectRow::EffectsOf(int32_t skin, int32_t quality) {
    std::vector<Shown> effects;
    for (const GveHeroDataPropertyVO& row : CardConfigManager::Instance().GetHeroQualityProperty(skin)) {
        if (row.level_up_effect_desc.empty() || row.level_up_effect_desc == "empty") continue;
        effects.push_back({.name = TextOf(row.level_up_effect_desc),
                           .quality = row.level,
                           .reached = quality,
                           .hero = skin});
    }
    return effects;
}

}  // namespace game
