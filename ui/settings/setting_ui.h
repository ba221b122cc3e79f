#pragma once

#include <string>
#include <vector>

#include "ui/settings/account_section.h"
#include "ui/settings/credits_ui.h"
#include "ui/settings/option_window.h"

namespace game {

// What the player can change in the hall.
class SettingUI : public OptionWindow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    OptionPlace Place() const override { return OptionPlace::Hall; }
    // Perhaps with a gift code that the player wants to exchange.
    void Open(const std::string& gift_code = "");
    void ChoosePrivateObj() { SetChooseObj(static_cast<int32_t>(OptionPage::Privacy)); }
    void PlayCustomerServiceAni() const { privacySection->PlayCustomerServiceAni(); }
    void RefreshButtonState() override;

    Widget<Button> btn_choose_private_obj, btn_choose_producer_obj;
    Widget<CreditsUI> producer_obj;
    Widget<PrivacySection> privacySection;
    Widget<AccountSection> accountSection;
    Widget<Button> btn_quit_account;  // whoever has opened the window knows where that leads
    Widget<Button> clean_button;
    Widget<Text> ab_version;

  protected:
    std::vector<Widget<Button>> Tabs() const override;
    void ShowPage(OptionPage page) override;

  private:
    void DownloadUpdate();
};

}  // namespace game
