#pragma once

#include <string>

#include "engine/animation/plain_motion.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Plays an emoji by the name of its animation, which begins with that of its family: "putong_smile". One of
// an unknown family isn't seen.
class UserEmojiAnimationUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void ShowAni(const std::string& ani_name, bool is_show_tips);
    void CloseAniUI() { emoji_image.SetActive(false); }

    Widget<SceneObject> tips_gob;
    Widget<SceneObject> emoji_gob;
    Widget<Picture> emoji_image;  // moves in there

  private:
    engine::PlainMotion motion_;
    double began_ = 0;  // seconds
};

}  // namespace game
