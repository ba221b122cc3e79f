#pragma once

#include <cstdint>
#include <vector>

#include "app/accounts/login_db.h"
#include "engine/templates/fields.h"
#include "engine/ui/scroll_view.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// An account in the list. A touch chooses it for the next sign-in.
class LoginAccountDropdownItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void InitData(const LoginDBUserData& account);

    Widget<Button> btn_self;
    Widget<Picture> img_account;
    Widget<Text> text_account;
    Widget<Button> btn_delete;

  private:
    void Choose();
    void Delete();

    int32_t id_ = 0;
};

// The accounts that this device knows, the last one used first.
class LoginAccountDropdown : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open();
    void Flip();  // opens or closes it
    void UpdateList();
    void DeleteAccount(int32_t id);

    Widget<engine::ScrollView> sv;
    engine::Template<LoginAccountDropdownItem> item_template;

  private:
    std::vector<Widget<LoginAccountDropdownItem>> items_;  // used again for other accounts
};

}  // namespace game
