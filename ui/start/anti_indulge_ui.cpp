#include "ui/start/anti_indulge_ui.h"

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/game_clock.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(AntiIndulgeInfoUI, tipText, close_button);
FIELDS(AntiIndulgeTip1UI, tipText, look_button, close_button, infoUI);
FIELDS(AntiIndulgeUI, tip1UI);

void AntiIndulgeInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&AntiIndulgeInfoUI::OnClose>(this));
}

void AntiIndulgeInfoUI::Open() {
    Object().SetActive(true);
    tipText->SetValue(TextOf("ANTI_ADDICTION_3"));
}

void AntiIndulgeTip1UI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(look_button, Bind<&AntiIndulgeTip1UI::OnClickLook>(this));
    Listen(close_button, Bind<&AntiIndulgeTip1UI::OnClose>(this));
}

void AntiIndulgeTip1UI::Open(Rules rules) {
    Object().SetActive(true);
    look_button.SetActive(rules == Rules::CanBeRead);
    tipText->SetValue(TextOf("ANTI_ADDICTION_2"));
}

bool AntiIndulgeUI::MustRest() {
    constexpr int32_t grown_up = 18;
    return Store<UserCurrentDBVO>().trueage < grown_up && !GameClock::IsChildUse();
}

void AntiIndulgeUI::OpenTip1() {
    Object().SetActive(true);
    tip1UI->Open();
}

void AntiIndulgeUI::OpenNoinGame() {
    Object().SetActive(true);
    tip1UI->OpenNoinGame();
}

}  // namespace game
