#include "ui/settings/setting_ui.h"

#include "app/assets/asset_bundle_download_data_manager.h"
#include "app/assets/download_events.h"
#include "app/text/text_of.h"
#include "config/constants/define.h"
#include "engine/templates/fields.h"
#include "ui/canvases/hall_screens.h"
#include "ui/downloads/clean_up_ui.h"

namespace game {

void SettingUI::ListFields(engine::FieldList& list) {
    OptionWindow::ListFields(list);
    list.Add(NAMED_FIELDS(btn_choose_private_obj, btn_choose_producer_obj, producer_obj, privacySection,
                          accountSection, btn_quit_account, clean_button, ab_version));
}

void SettingUI::OnShow() {
    OptionWindow::OnShow();
    Listen(clean_button, [] { HallScreens::Open<CleanUpUI>([](CleanUpUI& screen) { screen.Open(); }); });
    Listen(EVENT_DEFINE::DOWNLOAD_FILE_ALL_FINISH, Bind<&SettingUI::DownloadUpdate>(this));
    DownloadUpdate();
}

void SettingUI::Open(const std::string& gift_code) {
    OptionWindow::Open();
    if (!gift_code.empty()) accountSection->OpenGiftCode(gift_code);
}

std::vector<Widget<Button>> SettingUI::Tabs() const {
    std::vector<Widget<Button>> tabs = OptionWindow::Tabs();
    tabs.insert(tabs.end(), {btn_choose_producer_obj, btn_choose_private_obj});
    return tabs;
}

void SettingUI::ShowPage(OptionPage page) {
    OptionWindow::ShowPage(page);
    producer_obj.SetActive(page == OptionPage::Credits);
    privacySection.SetActive(page == OptionPage::Privacy);
}

void SettingUI::RefreshButtonState() {
    OptionWindow::RefreshButtonState();
    const std::string version = DEFINE::CURRENT_AB_VERSION;
    ab_version.SetActive(!version.empty());
    ab_version->SetValue(TextOf("SETTING_AB_VERSION", {version}));
}

// The clean-up is locked while files are being downloaded.
void SettingUI::DownloadUpdate() {
    clean_button->SetInteractable(AssetBundleDownloadDataManager::Instance().GetIsDownloadStop());
}

}  // namespace game
