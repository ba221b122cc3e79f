#include "ui/pvp/pvp_number_of_people_choose_ui.h"

#include <string>

#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/main/hall_events.h"
#include "ui/main/hall_mode.h"
#include "ui/main/hero_preview_manager.h"

namespace game {

FIELDS(PvpNumberOfPeopleChooseUI, pvp_1v1_button, pvp_2v2_button, pvp_rank_button,
       In(money_card_icon, money_card_text), close_button);

void PvpNumberOfPeopleChooseUI::OnShow() {
    BasicUIScreen::OnShow();
    const auto lead_to = [this](const Widget<Button>& button, const char* state) {
        constexpr float closed = 0.5f;
        engine::Area::Of(button->Object())->SetOpacity(HallMode::IsClosed(state) ? closed : 1);
        Listen(button, [this, state] {
            if (HallMode::IsClosed(state)) return UIUtils::ShowTip(HallMode::To(state)->WhenItOpens());
            Close();
            EVENT_DEFINE::SET_GAME_STATE.Raise(std::string(state));
        });
    };
    lead_to(pvp_1v1_button, "GAME_STATE_PVP_PREPAER");
    lead_to(pvp_2v2_button, "GAME_STATE_PVP_2V2_PREPAER");
    lead_to(pvp_rank_button, "GAME_STATE_RANK_PVP_PREPAER");
    Listen(close_button, [this] {
        Close();
        EVENT_DEFINE::OPEN_SINGLE_CAMERA.Raise(PetCameraType::MainScene);  // the hall is seen again
    });
    Listen(EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, Bind<&PvpNumberOfPeopleChooseUI::UpdateMoneyCard>(this));
    EVENT_DEFINE::OPEN_SINGLE_CAMERA.Raise(PetCameraType::None);
    UpdateMoneyCard();
}

void PvpNumberOfPeopleChooseUI::UpdateMoneyCard() {
    const int32_t left = Store<Backpack>().GetMoneyCardResidueNum();
    money_card_icon.SetActive(left > 0);
    money_card_text->SetValue(TextOf("SYSTEM_TIPS_506", {std::to_string(left)}));
}

}  // namespace game
