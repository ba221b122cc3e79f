#pragma once

#include <cstdint>

#include "engine/core/bytes.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Asks for the number in a picture, when the server wants to know whether somebody is there. After too many
// wrong answers the player has to wait.
class CaptchaUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // What the server says of the picture. Any other state closes the dialog.
    enum State : int32_t { Ask = 2, AskAgain = 3, Wait = 4 };
    void Open(int32_t state, engine::ByteView captcha, int64_t next_login_time);
    // When the player may try again: ms of the server's clock.
    void UpdateWaitTime(int64_t next_login_time);
    void Close();

    Widget<SceneObject> captcha_obj;
    Widget<Picture> image;
    Widget<engine::InputField> input_text;
    Widget<Text> txt_refresh, txt_countdown;
    Widget<Button> btn_refresh, btn_submit;
    Widget<SceneObject> wait_obj;
    Widget<Text> txt_next_captcha_time;
    Widget<Button> btn_recaptcha;

  private:
    static constexpr int64_t no_time = -1;

    void Refresh();
    void Recaptcha();
    void Submit();
    void EndCountdown();

    float countdown_ = 0;  // seconds until another picture may be asked for
    int64_t next_login_time_ = no_time;
};

}  // namespace game
