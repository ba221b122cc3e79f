#include "ui/main/mode_card.h"

#include "app/feature.h"
#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(ModeCard, landscape_gob, mode_icon, name_text, note_text, new_gob, mode_button);

void ModeCard::OnShow() {
    BasicUIScreen::OnShow();
    Listen(mode_button, [this] {
        if (mode) Enter(*mode, mode_button);
    });
}

void ModeCard::SetData(const HallMode* shown) {
    using engine::PaintedPicture;
    mode = shown;
    // Tutorials find a card by this name, as its place may change.
    Object().SetName(std::string(HasState(mode->state) ? mode->state : mode->battle));
    if (landscape_gob) {
        PaintedPicture& landscape = PaintedPicture::On(*landscape_gob, PaintedPicture::Style::Card);
        landscape.SetRadius(12);
        landscape.SetAddress(std::string(mode->landscape));
    }
    mode_icon->SetSprite({.name = std::string(mode->icon)});
    mode_icon->SetTint(mode->color);
    name_text->SetValue(mode->Name());
    note_text->SetValue(mode->Progress());
    new_gob.SetActive(mode->IsNew());
    RedDotManager::ShowRedDot(Object(), mode->HasReward(), {-16, -16});
}

void ModeCard::ShowNote() {
    note_text->SetValue(TextOf(mode->note));
}

void ModeCard::Enter(const HallMode& mode, const Widget<Button>& button) {
    if (const char* why = mode.WhyOff()) return UIUtils::ShowTip(why);
    mode.Visit();
    if (HasState(mode.state)) return EVENT_DEFINE::SET_GAME_STATE.Raise(std::string(mode.state));
    LockUntilAnswer(button, {mode.answer});
    FindBattle(mode.battle)->start(0);
}

}  // namespace game
