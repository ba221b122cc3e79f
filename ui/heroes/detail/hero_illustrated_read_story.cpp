#include "ui/heroes/detail/hero_illustrated_read_story.h"

#include <utility>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "ui/base/page_window.h"

namespace game {

FIELDS(HeroIllustratedReadStory, hero_preview_parent, name_text, In(scrollRect, desc), reward_button,
       close_button);

void HeroIllustratedReadStory::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(close_button, Bind<&HeroIllustratedReadStory::Close>(this));
    Listen(reward_button, Bind<&HeroIllustratedReadStory::Lingqu>(this));
}

void HeroIllustratedReadStory::Open(int32_t skin_id, const Callback<void()>& action) {
    constexpr int32_t has_reward = 1;
    action_ = action;
    Object().SetActive(true);
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(skin_id);
    const int32_t colour = HeroUtils::ColourOf(skin_id);
    reward_button.SetActive(Store<HeroCollection>().GetReadStoryState(skin_id) == has_reward);
    name_text->SetValue(TextOf(FieldOf(look, &SkinDataVO::name)));
    name_text->SetColor(QualityColors::GetHeroColorByIndex(colour));
    const std::string& story = FieldOf(look, &SkinDataVO::story);
    const bool is_told = !story.empty() && story != "empty";
    desc->SetValue(TextOf(is_told ? story : FieldOf(look, &SkinDataVO::desc)));
    if (scrollRect) scrollRect->SetNormalized({0, 1});
    using engine::PaintedPicture;
    if (hero_preview_parent)
        PaintedPicture::On(*hero_preview_parent, PaintedPicture::Style::Portrait)
            .SetAddress(engine::Concat("hero/", skin_id, "/portrait"));
}

void HeroIllustratedReadStory::Close() {
    Object().SetActive(false);
    if (const Callback<void()> then = std::exchange(action_, {})) then();
}

}  // namespace game
