#include "ui/heroes/skins/hero_show_ui.h"

#include "app/text/skin_names.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"

namespace game {

FIELDS(HeroShowUI, small_gob, big_gob, hero_name, show_big_hero_button, show_small_hero_button,
       hide_hero_button);

void HeroShowUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(hide_hero_button, Bind<&HeroShowUI::Close>(this));
    Listen(show_big_hero_button, Bind<&HeroShowUI::ShowBig>(this));
    Listen(show_small_hero_button, Bind<&HeroShowUI::ShowSmall>(this));
}

void HeroShowUI::Open(int32_t skin) {
    using engine::PaintedPicture;
    Object().SetActive(true);
    for (const Widget<SceneObject>& place : {small_gob, big_gob}) {
        if (place)
            PaintedPicture::On(*place, PaintedPicture::Style::Portrait)
                .SetAddress(engine::Concat("hero/", skin, "/portrait"));
    }
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(skin);
    hero_name->SetValue(look ? HeroAndSkin(*look) : "");
    ShowSmall();
}

void HeroShowUI::SetBig(bool is_big) {
    small_gob.SetActive(!is_big);
    big_gob.SetActive(is_big);
    show_big_hero_button.SetActive(!is_big);
    show_small_hero_button.SetActive(is_big);
}

}  // namespace game
