#include "ui/settings/option_window.h"

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/define.h"
#include "engine/templates/fields.h"
#include "ui/base/tab_pages.h"
#include "ui/settings/set_mp_bar_ui.h"

namespace game {

void OptionWindow::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(close_button, btn_choose_basic_obj, btn_choose_sound_obj, btn_choose_fighting_obj,
                          option_list, client_version, res_version, setGraphicsPopUI));
}

void OptionWindow::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&OptionWindow::Close>(this));
    const auto change = Bind<&OptionWindow::TakeChange>(this);
    SettingManager::Instance().changed.Add(change);
    WhenItEnds([change] { SettingManager::Instance().changed.Remove(change); });
    Listen(EVENT_DEFINE::CHANGE_SET_HERO_MP_BAR(Store<UserCurrentDBVO>().session_id),
           Bind<&OptionWindow::RefreshButtonState>(this));

    std::vector<Tab> tabs;
    for (const Widget<Button>& button : Tabs()) tabs.push_back({.button = button});
    const auto pages = TabPages::On(this);
    pages->chosen = Bind<&OptionWindow::TakePage>(this);
    pages->SetTabs(std::move(tabs));
}

std::vector<Widget<Button>> OptionWindow::Tabs() const {
    return {btn_choose_basic_obj, btn_choose_sound_obj, btn_choose_fighting_obj};
}

void OptionWindow::Open() {
    Object().SetActive(true);
    setGraphicsPopUI.SetActive(false);
    SetChooseObj(0);
    RefreshButtonState();
}

void OptionWindow::SetChooseObj(int32_t page) {
    TabPages::On(this)->Select(page);
}

void OptionWindow::ShowPage(OptionPage page) {
    const std::vector<const OptionRow*> rows = OptionsOn(page, Place());
    option_list.SetActive(!rows.empty());
    FillLater(
        option_list, [this, rows] { option_list->SetItems(rows); }, Then::ToStart);
}

void OptionWindow::RefreshButtonState() {
    const auto show = [](const Widget<Text>& text, std::string_view key, int32_t version) {
        text->SetValue(TextOf(key, {std::to_string(version)}));
    };
    show(client_version, "SETTING_CLIENT_VERSION", DEFINE::CLIENT_VERSION);
    show(res_version, "SETTING_RES_VERSION", DEFINE::RES_VERSION);
    option_list->ListChanged();
}

void OptionWindow::Ask(const OptionRow& row) {
    asked_ = &row;
    setGraphicsPopUI->ShowConfirm(TextOf(row.question), Bind<&OptionWindow::SaveBtnClick>(this),
                                  TextOf(row.name));
}

void OptionWindow::SaveBtnClick() {
    SettingManager::Instance().Change(asked_->option, 1);
}

}  // namespace game
