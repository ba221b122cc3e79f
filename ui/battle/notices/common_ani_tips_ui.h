#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "ui/base/basic_ui_screen.h"

namespace game {

// The banner that announces a turn in the battle: the first enemies, a boss, a challenge. One at a time; it
// closes by itself.
class CommonAniTipsUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // Shows the notice of this type, as the events COMMON_ANI_TIPS number them.
    void ShowAnimation(int32_t type);
    // Shows any other text, by its key.
    void ShowText(std::string_view key, std::string_view icon, engine::Color color, float seconds);

    Widget<SceneObject> tips_animation;  // all of it
    Widget<Picture> icon_mark;
    Widget<Text> txt_desc;

  private:
    void Show(const std::string& text, std::string_view icon, engine::Color color, float seconds);
    void ShowTipsOnceOfWave(int32_t type, int32_t wave);
    void ShowCountdownTipsAni();
    void CountDown();
    void Play(float seconds);
    void Hide() { tips_animation.SetActive(false); }

    std::map<int32_t, int32_t> animation_type_wave_;  // in which wave each was shown last
    int32_t countdown_ = 0;                           // ticks that are still to be heard
    int64_t playing_ = 0;
};

}  // namespace game
