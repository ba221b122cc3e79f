#pragma once

#include <string>

#include "base/event.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct S2C_Lobby_Error;

namespace EVENT_DEFINE {
EVENT(YVK_ADVANCE_LOGIN_SIGN)  // the player wants to see the activity that a code has begun
}

// Exchanges a gift code from a letter or a poster.
class SetCdkPopUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `cdk_str` fills in a code that is known already.
    void Open(const std::string& cdk_str);
    void CloseClick() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<engine::InputField> input_cdk;
    Widget<Button> btn_ok;

  private:
    void OkClick();
    void OpenErrorUI(const S2C_Lobby_Error& error);
};

// Tells that a code has begun an activity, in which the player signs in every day.
class SetCdkToAdvancePopUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void CloseClick() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<Button> btn_ok;  // leads there, if anybody knows the way

  private:
    void OkClick();
};

}  // namespace game
