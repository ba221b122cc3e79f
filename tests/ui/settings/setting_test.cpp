#include "engine/templates/view_template.h"
#include "tests/ui/screen_test.h"
#include "ui/settings/setting_ui.h"

namespace game {
namespace {

using SettingTest = ScreenTest;

TEST_F(SettingTest, ShowsWhatHoldsAndChangesNothingByItself) {
    SettingManager& settings = SettingManager::Instance();
    settings.Change(Volume::volume_sound, 0.6f);
    settings.Change(Option::is_has_bg_sound, 0);
    auto& screen = engine::MakeView<SettingUI>(engine::SceneObject::Make("setting", root));
    screen.Open();
    const OptionRow &sound = *screen.options[0], &music = *screen.options[1];
    EXPECT_FLOAT_EQ(sound.volume_slider->Value(), 0.6f);
    EXPECT_FLOAT_EQ(settings.Get(Volume::volume_sound), 0.6f);
    EXPECT_FALSE(music.volume_slider->Interactable());
    EXPECT_FALSE(screen.options[2]->volume_slider.Active());

    sound.volume_slider->SetValue(1);
    EXPECT_FLOAT_EQ(settings.Get(Volume::volume_sound), 1);
    Touch(music.option_toggle);
    EXPECT_TRUE(settings.Is(Option::is_has_bg_sound) && music.volume_slider->Interactable());
}

}  // namespace
}  // namespace game
