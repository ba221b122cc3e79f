// For --screen: all formats of a film side by side, and a hero who strikes when he's touched. Empty without
// --films.
#include <string>
#include <string_view>

#include "app/feature.h"
#include "app/films/avpk_sources.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/control.h"
#include "engine/ui/look.h"
#include "engine/ui/text.h"
#include "engine/ui/widget.h"
#include "video/background_video_player.h"
#include "video/character_anim_controller.h"

namespace game {

namespace look = engine::look;
using engine::View;

namespace {

class TestFilmsUI final : public View {
  public:
    void ListFields(engine::FieldList& list) override;

    void OnCreate() override {
        View::OnCreate();
        constexpr std::string_view films[] = {"new_blocks.avpk", "blocks.avpk",         "distances.avpk",
                                              "runs.avpk",       "runs_and_edges.avpk", "beside_it.mp4",
                                              "opaque.avpk",     "halves_above.mp4",    "halves_beside.mp4"};
        constexpr float size = 200, step = 216;
        int index = 0;
        for (const std::string_view name : films) {
            if (VideoAvpkSource::folder.empty()) break;
            const float x = static_cast<float>(index % 3) * step,
                        y = static_cast<float>(index / 3) * (step + 10);
            ++index;
            auto& film = engine::AddWidget<BackgroundVideoPlayer>(*films_gob, std::string(name),
                                                                  engine::AreaLayout::At(x, y, size, size),
                                                                  FilmPicture::Style::Portrait);
            film.BasePath = VideoAvpkSource::folder;
            film.ChangeVideo(engine::Concat("test/", name));
            engine::AddWidget<engine::Text>(
                *films_gob, "name", engine::AreaLayout::At(x, y + size, size, 20), std::string(name),
                engine::Text::Style{.size = look::note_size, .color = look::note});
        }
        hero_ = hero_gob->GetOrAdd<CharacterAnimController>();
        hero_->useExternalConfig = true;
        hero_->SetCustomSource(VideoAvpkSource::Instance());
    }

    void OnShow() override {
        View::OnShow();
        strike_button->clicked.Add(engine::Bind<&CharacterAnimController::TriggerShoot>(hero_.Get()));
        const SkinVideoVO* clips = HeroConfigManager::Instance().TryGetSkinVideoVO(600700);
        if (!clips || VideoAvpkSource::folder.empty()) return;
        hero_->SwitchCharacter(clips->enter_clip, clips->idle_clip, clips->random_clips, clips->shot_clip);
        hero_->Enter();
    }
    void OnHide() override {
        strike_button->clicked.Remove(engine::Bind<&CharacterAnimController::TriggerShoot>(hero_.Get()));
        View::OnHide();
    }

  private:
    engine::Widget<engine::SceneObject> films_gob, hero_gob;
    engine::Widget<engine::Button> strike_button;
    engine::Ref<CharacterAnimController> hero_;
};
FIELDS(TestFilmsUI, films_gob, hero_gob, strike_button);

constexpr TrialRow trials[] = {
    Trial<TestFilmsUI>("test/films"),
};

}  // namespace

namespace features {
extern const Feature films_trials{.trials = trials};
}

}  // namespace game
