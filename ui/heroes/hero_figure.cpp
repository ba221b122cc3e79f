#include "ui/heroes/hero_figure.h"

#include <utility>

#include "app/films/avpk_sources.h"
#include "app/services/setting_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/painted_picture.h"
#include "engine/ui/widget.h"
#include "video/character_anim_controller.h"

namespace game {

using engine::AddWidget;
using engine::AreaLayout;
using engine::PaintedPicture;

HeroFigure& HeroFigure::On(engine::SceneObject& place) {
    return place.GetOrAdd<HeroFigure>();
}

void HeroFigure::OnCreate() {
    Component::OnCreate();
    painting_ =
        AddWidget<PaintedPicture>(Object(), "painting", AreaLayout::Fill(), PaintedPicture::Style::Portrait)
            .Object();
}

void HeroFigure::Show(int32_t skin) {
    if (std::exchange(skin_, skin) == skin) return;
    PaintedPicture::On(*painting_, PaintedPicture::Style::Portrait)
        .SetAddress(engine::Concat("hero/", skin, "/portrait"));
    const SkinVideoVO* clips = HeroConfigManager::Instance().TryGetSkinVideoVO(skin);
    moves_ = HasFilm(skin) && !SettingManager::Instance().Is(Option::is_memory_optimize);
    painting_->SetActive(!moves_);
    if (film_) film_->SetActive(moves_);
    if (!moves_) return;
    if (!film_) {
        controller_ = AddWidget<CharacterAnimController>(Object(), "film", AreaLayout::Fill());
        controller_->useExternalConfig = true;
        controller_->lost.Add(engine::Bind<&HeroFigure::ShowPainting>(this));
        SetupVideoSource(*controller_);
        film_ = controller_->Object();
    }
    controller_->SwitchCharacter(clips->enter_clip, clips->idle_clip, clips->random_clips, clips->shot_clip);
    if (controller_->HasEnterClip()) controller_->Enter();
}

void HeroFigure::ShowPainting() {
    moves_ = false;
    film_->SetActive(false);
    painting_->SetActive(true);
}

bool HeroFigure::IsIdle() const {
    return !moves_ || controller_->IsIdle();
}

bool HeroFigure::HasShot() const {
    return moves_ && controller_->HasShotClip();
}

void HeroFigure::Strike() {
    if (CanStrike()) controller_->TriggerShoot();
}

}  // namespace game
