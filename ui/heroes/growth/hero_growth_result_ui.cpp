#include "ui/heroes/growth/hero_growth_result_ui.h"

#include <cmath>

#include "app/services/sound_play_manager.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "engine/templates/painted_picture.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/heroes/growth/growth_effects.h"
#include "ui/heroes/hero_attributes.h"
#include "ui/heroes/team_bonus.h"

namespace game {

FIELDS(GrowthResultRow, name_text, before_text, after_text);
FIELDS(HeroGrowthResultUI, hero_preview_parent, title_text, hero_name,
       In(quality_gob, current_quality_item, next_quality_item), row_template,
       In(unlock_gob, level_up_effect_text), btn_close);

using engine::Fixed;

namespace {

constexpr int32_t all_stars = 4;

struct Attribute {
    std::string_view row;
    const char* name;
    Fixed HeroAttributes::*value;
    Fixed GveHeroDataPropertyVO::*factor;  // of a quality
};
constexpr Attribute attributes[] = {
    {"attack", "HERO_ATTACK", &HeroAttributes::attack, &GveHeroDataPropertyVO::base_damage},
    {"strength", "HERO_STRENGTH", &HeroAttributes::strength, &GveHeroDataPropertyVO::strength},
    {"agility", "HERO_AGILITY", &HeroAttributes::agility, &GveHeroDataPropertyVO::agility},
    {"ntelligence", "HERO_INTELLIGENCE", &HeroAttributes::intelligence, &GveHeroDataPropertyVO::intelligence},
};

HeroAttributes At(int32_t skin, int32_t level) {
    return HeroAttributes::Of(skin, Store<HeroCollection>().GetHeroCardQuality(skin), level, all_stars);
}

}  // namespace

void GrowthResultRow::SetData(const Shown& shown) {
    Object().SetName(std::string(shown.row));
    name_text->SetValue(shown.name);
    before_text->SetValue(shown.before);
    after_text->SetValue(shown.after);
}

void HeroGrowthResultUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&HeroGrowthResultUI::Close>(this));
}

void HeroGrowthResultUI::Open(int32_t skin, const char* title,
                              const std::vector<GrowthResultRow::Shown>& rows) {
    Object().SetActive(true);
    title_text->SetValue(TextOf(title));
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(skin);
    hero_name->SetValue(look ? TextOf(look->name) : "");
    using engine::PaintedPicture;
    if (hero_preview_parent)
        PaintedPicture::On(*hero_preview_parent, PaintedPicture::Style::Portrait)
            .SetAddress(engine::Concat("hero/", skin, "/portrait"));
    rows_.Show(row_template, rows, &GrowthResultRow::SetData);
}

void HeroGrowthResultUI::OpenBreak(int32_t skin) {
    const int32_t level = Store<HeroCollection>().GetGveHeroCardLevel(skin);
    const HeroAttributes before = At(skin, level - 1), after = At(skin, level);
    std::vector<GrowthResultRow::Shown> rows = {
        {"level", TextOf("HERO_OWN_LEVEL"), std::to_string(level), std::to_string(level + 1)}};
    for (const Attribute& attribute : attributes) {
        rows.push_back({attribute.row, TextOf(attribute.name),
                        std::to_string((before.*attribute.value).ToLong()),
                        std::to_string((after.*attribute.value).ToLong())});
    }
    Open(skin, "HERO_BROKEN_THROUGH", rows);
    quality_gob.SetActive(false);
    unlock_gob.SetActive(false);
}

void HeroGrowthResultUI::OpenQuality(int32_t skin) {
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_yingxiongshengjie);
    const CardConfigManager& config = CardConfigManager::Instance();
    const int32_t colour = HeroUtils::ColourOf(skin);
    const int32_t quality = Store<HeroCollection>().GetHeroCardQuality(skin);
    const auto& qualities = config.GetHeroQualityProperty(skin);
    const GveHeroDataPropertyVO* before = RowAt(qualities, quality - 1);
    const GveHeroDataPropertyVO* after = RowAt(qualities, quality);
    const auto limit = [&](int32_t at) { return std::to_string(config.GetHeroLvLimit(colour, at) + 1); };
    std::vector<GrowthResultRow::Shown> rows = {
        {"lv_limit", TextOf("HERO_LEVEL_LIMIT"), limit(quality - 1), limit(quality)}};
    for (const Attribute& attribute : attributes) {
        rows.push_back({attribute.row, TextOf(attribute.name),
                        TeamBonus::Percent(FieldOf(before, attribute.factor)),
                        TeamBonus::Percent(FieldOf(after, attribute.factor))});
    }
    const int32_t gained = FieldOf(after, &GveHeroDataPropertyVO::final_damage_num) -
                           FieldOf(before, &GveHeroDataPropertyVO::final_damage_num);
    if (const std::optional<std::string> bonus = TeamBonus::Text(TeamBonus::OfAll())) {
        rows.push_back({"damage", TextOf("HERO_TEAM_BONUS"),
                        TeamBonus::Text(TeamBonus::OfAll() - gained)->substr(1), bonus->substr(1)});
    }
    Open(skin, "HERO_HAS_RISEN", rows);
    quality_gob.SetActive(true);
    current_quality_item->SetQuality(quality - 1, colour);
    next_quality_item->SetQuality(quality, colour);
    const std::string effect = FieldOf(after, &GveHeroDataPropertyVO::level_up_effect_desc);
    unlock_gob.SetActive(!effect.empty() && effect != "empty");
    level_up_effect_text->SetValue(TextOf(effect));
}

// ---- wherever he was raised

void GrowthEffects::ShowLevel(int32_t skin) {
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_yingxiongshengji);
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (!hall || !hall->tipUI) return;
    const int32_t level = Store<HeroCollection>().GetGveHeroCardLevel(skin);
    const HeroAttributes before = At(skin, level - 1), after = At(skin, level);
    constexpr Fixed HeroAttributes::*told[] = {&HeroAttributes::strength, &HeroAttributes::agility,
                                               &HeroAttributes::intelligence, &HeroAttributes::attack};
    for (size_t i = 0; i < std::size(told); ++i) {
        const int64_t gain = (after.*told[i] - before.*told[i]).ToLong();
        const std::string text =
            engine::Concat(TextOf(engine::Concat("BUFF_PROPERTY_TYPE_", i + 1)), '+', gain);
        hall->tipUI->CallLater(0.2f * static_cast<float>(i),
                               Callback<void()>([tips = hall->tipUI, text] { tips->ShowTipLabel(text); }));
    }
}

void GrowthEffects::ShowBreak(int32_t skin) {
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_yingxiongtupo);
    HallScreens::OpenAnywhere<HeroGrowthResultUI>(
        [skin](HeroGrowthResultUI& result) { result.OpenBreak(skin); });
}

void GrowthEffects::ShowQuality(int32_t skin) {
    HallScreens::OpenAnywhere<HeroGrowthResultUI>(
        [skin](HeroGrowthResultUI& result) { result.OpenQuality(skin); });
}

}  // namespace game
