#include "ui/battle/hud/battle_controls_ui.h"

#include "app/text/text_of.h"
#include "app/text/time_texts.h"
#include "config/constants/battle_define.h"
#include "engine/templates/fields.h"
#include "engine/ui/canvas.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

FIELDS(BattleControlsUI, btn_exit_battle, btn_skip_battle, btn_start_battle, start_hint_text, left_time_text,
       left_time_redtext, obj_exit);

void BattleControlsUI::InitData() {
    Object().SetActive(true);
    obj_exit->Close();
    const BattleHud* hud = BattleHud::Current();
    if (!hud) return btn_exit_battle.SetActive(true);
    // The settings also have the way out: with them, no button of its own is needed.
    btn_exit_battle.SetActive(!hud->setting_button.Active());
    const auto put = [](const auto& widget, std::string_view place) {
        if (!widget) return;
        for (const engine::Canvas* canvas : engine::Canvas::All()) {
            if (const SceneObject* other = canvas->Object().FindBelow(place))
                engine::Area::Of(widget->Object())->SetLayout(engine::Area::Of(*other)->Layout());
        }
    };
    put(btn_exit_battle, "exit_place");
    put(btn_start_battle, "start_place");
    put(btn_skip_battle, "skip_place");
}

void BattleControlsUI::OfferStart(std::string_view hint) {
    btn_start_battle.SetActive(true);
    start_hint_text->SetValue(hint.empty() ? std::string() : TextOf(hint));
}

void BattleControlsUI::WithdrawStart() {
    btn_start_battle.SetActive(false);
    start_hint_text->SetValue("");
}

void BattleControlsUI::ShowTimeLeft(int32_t frames) {
    constexpr int32_t second = BATTLE_DEFINE::FRAME_RATE;
    const bool is_soon = frames < 6 * second;
    left_time_text.SetActive(!is_soon);
    left_time_redtext.SetActive(is_soon && frames >= second);
    for (const Widget<Text>& text : {left_time_text, left_time_redtext})
        text->SetValue(TimeTexts::TimeToString(frames / second));
}

}  // namespace game
