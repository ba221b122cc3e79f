#include "ui/profile/set_individual_user_info_ui.h"

#include <ctime>

#include "app/states/state_events.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_clock.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "net/messages/account.h"
#include "net/messages/profile.h"
#include "ui/base/player_name.h"
#include "ui/base/tab_pages.h"
#include "ui/canvases/hall_screens.h"
#include "ui/settings/update_user_name_ui.h"

namespace game {

FIELDS(SetIndividualUserInfoUI, Text_nikename, Btn_SetName_Open, Tg_man, Tg_woman, Text_age, Btn_Age,
       Btn_Confirm, Btn_Close, Panel_BirthDay);

void SetIndividualUserInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(Btn_Close, Bind<&SetIndividualUserInfoUI::OnClose>(this));
    Listen(Btn_Confirm, Bind<&SetIndividualUserInfoUI::Confirm>(this));
    Listen(Btn_SetName_Open,
           [] { HallScreens::Open<UpdateUserNameUI>([](UpdateUserNameUI& screen) { screen.Open(); }); });
    Listen(Btn_Age, [this] { Panel_BirthDay->Open(); });
    Listen(EVENT_DEFINE::EVENT_BIRTHDAY, Bind<&SetIndividualUserInfoUI::ChooseBirthday>(this));
    Listen(S2C_MESSAGE_TYPE::USER_PANNEL, Bind<&SetIndividualUserInfoUI::Take>(this));
    Listen(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, Bind<&SetIndividualUserInfoUI::UpdateUserInfo>(this));

    // Minors can't change the age that others see.
    constexpr int32_t adult = 18;
    Btn_Age->SetInteractable(Store<UserCurrentDBVO>().trueage >= adult);
    newsex_ = newage_ = unchanged;
    Text_nikename->SetValue("");
    Text_age->SetValue("");
    const auto genders = TabPages::On(engine::Ref<engine::Component>(this));
    genders->chosen = [this](int gender) { newsex_ = gender; };
    genders->SetTabs({{.button = Tg_man}, {.button = Tg_woman}});
    Btn_Confirm->SetInteractable(false);  // until it's known what has changed
    const auto ask = [] {
        Server::Send(C2S_MESSAGE_TYPE::USER_PANNEL, {.session_id = Store<UserCurrentDBVO>().session_id});
    };
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Callback<void()>(ask));  // the answer may have been lost
    ask();
}

void SetIndividualUserInfoUI::Take(const S2C_Pannel& panel) {
    const S2C_SimplePannel& player = panel.simple_pannel;
    if (player.session_id != Store<UserCurrentDBVO>().session_id) return;
    ShowPlayerName(Text_nikename, player.name);
    age_ = player.age;
    sex_ = player.gender;
    // Keeps what the player has chosen meanwhile.
    if (newage_ == unchanged) Text_age->SetValue(PlayerTexts::Age(age_));
    if (newsex_ == unchanged) TabPages::On(engine::Ref<engine::Component>(this))->Select(sex_);
    Btn_Confirm->SetInteractable(true);
}

void SetIndividualUserInfoUI::UpdateUserInfo(const S2C_UserInfo& player) {
    ShowPlayerName(Text_nikename, player.name);
}

void SetIndividualUserInfoUI::ChooseBirthday(int64_t midnight) {
    const std::tm birth = GameClock::GetDateTime(midnight / 1000);
    const std::tm today = GameClock::GetDateTime(std::time(nullptr));
    const bool is_still_to_come =
        std::tie(today.tm_mon, today.tm_mday) < std::tie(birth.tm_mon, birth.tm_mday);
    newage_ = today.tm_year - birth.tm_year - (is_still_to_come ? 1 : 0);
    Text_age->SetValue(std::to_string(newage_) + TextOf("AGE_TIPS_01"));
}

void SetIndividualUserInfoUI::Confirm() {
    const auto changed = [](int32_t chosen, int32_t known) { return chosen == known ? unchanged : chosen; };
    Server::Send(C2S_MESSAGE_TYPE::UPDATE_USER_INFO,
                 {.age = changed(newage_, age_), .gender = changed(newsex_, sex_)});
    OnClose();
}

}  // namespace game
