#pragma once

#include <vector>

#include "ui/base/message_dialogs.h"
#include "ui/settings/option_view.h"

namespace game {

using SetGraphicsPopUI = MainConfirmUI;
using SetMemoryOptimizePopUI = MainConfirmUI;
using SettingRestartTipUI = CommonTipsUI;

// A window with the rows of option_rows.cpp, on pages.
class OptionWindow : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    virtual OptionPlace Place() const = 0;
    // Opens a page by its number, from 0.
    void SetChooseObj(int32_t page);
    // Draws all options anew.
    virtual void RefreshButtonState();
    // Asks for confirmation before an option is switched on.
    void Ask(const OptionRow& row);
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<Button> btn_choose_basic_obj, btn_choose_sound_obj, btn_choose_fighting_obj;
    Widget<OptionListAdapter> option_list;
    Widget<Text> client_version, res_version;
    Widget<SetGraphicsPopUI> setGraphicsPopUI;

  protected:
    // Opens the first page.
    void Open();
    virtual std::vector<Widget<Button>> Tabs() const;
    virtual void ShowPage(OptionPage page);

  private:
    void TakePage(int page) { ShowPage(static_cast<OptionPage>(page)); }
    void TakeChange(Option) { RefreshButtonState(); }
    void SaveBtnClick();

    const OptionRow* asked_ = nullptr;
};

}  // namespace game
