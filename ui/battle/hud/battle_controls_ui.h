#pragma once

#include <string_view>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/message_dialogs.h"

namespace game {

// The buttons of every battle that a player fights alone. What there is to see of it, the mode's canvases
// show. Their layouts may give them other places: groups with the names exit_place, start_place and
// skip_place.
class BattleControlsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void InitData();
    // The button that begins the fight, and what is too late afterwards: the key of a text, or nothing.
    void OfferStart(std::string_view hint);
    void WithdrawStart();
    // Shows the time until the fight begins by itself, in frames.
    void ShowTimeLeft(int32_t frames);

    Widget<Button> btn_exit_battle, btn_skip_battle;
    Widget<MainConfirmUI> obj_exit;  // asks whether he really wants to leave
    Widget<Button> btn_start_battle;
    Widget<Text> start_hint_text;                    // beside it
    Widget<Text> left_time_text, left_time_redtext;  // the second one when it's nearly over
};

}  // namespace game
