#pragma once

#include <cstdint>

#include "net/messages/profile_records.h"
#include "ui/players/choose_day_ui.h"

namespace game {

struct S2C_UserInfo;

// The player changes his name, gender and age.
class SetIndividualUserInfoUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void OnClose() { Object().SetActive(false); }

    Widget<Text> Text_nikename, Text_age;
    Widget<Button> Btn_SetName_Open, Btn_Age;
    Widget<Button> Tg_man, Tg_woman;
    Widget<Button> Btn_Close, Btn_Confirm;
    Widget<ChooseDayUI> Panel_BirthDay;

  private:
    static constexpr int32_t unchanged = -1;

    void Take(const S2C_Pannel& panel);
    void UpdateUserInfo(const S2C_UserInfo& player);
    void ChooseBirthday(int64_t midnight);
    void Confirm();

    int32_t sex_ = unchanged, age_ = unchanged;        // as the server has them
    int32_t newsex_ = unchanged, newage_ = unchanged;  // as the player has chosen them
};

}  // namespace game
