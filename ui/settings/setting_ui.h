#pragma once

#include <string>
#include <vector>

#include "ui/settings/account_section.h"
#include "ui/settings/credits_ui.h"
#include "ui/settings/option_window.h"

namespace game {

// The settings in the hall.
class SettingUI : public OptionWindow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    OptionPlace Place() const override { return OptionPlace::Hall; }
    // `gift_code` opens the window for gift codes with this one.
    void Open(const std::string& gift_code = "");
    void ChoosePrivateObj() { SetChooseObj(static_cast<int32_t>(OptionPage::Privacy)); }
    void PlayCustomerServiceAni() const { privacySection->PlayCustomerServiceAni(); }
    void RefreshButtonState() override;

    Widget<Button> btn_choose_private_obj, btn_choose_producer_obj;
    Widget<CreditsUI> producer_obj;
    Widget<PrivacySection> privacySection;
    Widget<AccountSection> accountSection;
    Widget<Button> btn_quit_account;  // the settings' state listens to it
    Widget<Button> clean_button;
    Widget<Text> ab_version;

  protected:
    std::vector<Widget<Button>> Tabs() const override;
    void ShowPage(OptionPage page) override;

  private:
    void DownloadUpdate();
};

}  // namespace game
