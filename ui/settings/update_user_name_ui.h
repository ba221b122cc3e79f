#pragma once

#include <string>

#include "config/records/shared.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/rewards/currency_item.h"

namespace game {

struct S2C_UserInfo;

// Changes the player's name. He pays with cards if he has enough of them, else with bricks.
class UpdateUserNameUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<engine::InputField> user_name;
    Widget<CurrencyItem> need_diamond, need_item;  // one of them: the price
    Widget<CurrencyItem> has_diamond, has_item;
    Widget<Button> btn_update_name;

  private:
    void ShowPrice();
    void UpdateName();
    void Send();
    void UpdateUserInfo(const S2C_UserInfo& player);

    ResourceCountVO costResVO;
    std::string wanted_, name_before_;  // the name that the server was asked for, and the one he had then
};

}  // namespace game
