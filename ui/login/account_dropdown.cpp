#include "ui/login/account_dropdown.h"

#include "engine/templates/fields.h"
#include "ui/login/login_ui.h"

namespace game {

FIELDS(LoginAccountDropdownItem, btn_self, img_account, text_account, btn_delete);
FIELDS(LoginAccountDropdown, In(sv, item_template));

void LoginAccountDropdownItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_self, Bind<&LoginAccountDropdownItem::Choose>(this));
    Listen(btn_delete, Bind<&LoginAccountDropdownItem::Delete>(this));
}

void LoginAccountDropdownItem::InitData(const LoginDBUserData& account) {
    id_ = account.id;
    text_account->SetValue(account.account);
    LoginUI::SetAccountIcon(img_account, account.type);
}

void LoginAccountDropdownItem::Choose() {
    LoginDB::Instance().ChangeAccount(id_);
    Object().GetAbove<LoginAccountDropdown>()->Object().SetActive(false);
}

void LoginAccountDropdownItem::Delete() {
    Object().GetAbove<LoginAccountDropdown>()->DeleteAccount(id_);
}

void LoginAccountDropdown::Open() {
    Object().SetActive(true);
    UpdateList();
}

void LoginAccountDropdown::Flip() {
    if (Object().Active()) {
        Object().SetActive(false);
    } else {
        Open();
    }
}

void LoginAccountDropdown::UpdateList() {
    const std::vector<LoginDBUserData>& accounts = LoginDB::Instance().GetAccountRecords();
    while (items_.size() < accounts.size()) items_.emplace_back(&item_template.Copy());
    for (size_t i = 0; i < items_.size(); ++i) {
        items_[i].SetActive(i < accounts.size());
        if (i < accounts.size()) items_[i]->InitData(accounts[i]);
    }
}

void LoginAccountDropdown::DeleteAccount(int32_t id) {
    LoginDB::Instance().DeleteAccount(id);
    UpdateList();
}

}  // namespace game
