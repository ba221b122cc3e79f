#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/singleton_component.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

struct DeveloperDeed {
    std::string label;
    bool is_chosen = false;
    std::function<void()> act;
};
class DeveloperItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const std::string& label, bool is_chosen, const std::function<void()>& act);

    Widget<Button> deed_button;

  private:
    void Act() { act_(); }

    std::function<void()> act_;
};
struct DeveloperListAdapter : ListOf<DeveloperDeed, DeveloperItem, &DeveloperDeed::label,
                                     &DeveloperDeed::is_chosen, &DeveloperDeed::act> {};
struct DeveloperGridAdapter : AsGrid<DeveloperListAdapter> {};

// The panel for developers: start any battle, open any screen, have any goods. It lists the rows of all
// families (app/feature.h), and has a field for their arguments.
class ZuoBiSettingUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<DeveloperListAdapter> group_list;
    Widget<Text> hint_text;  // tells what the field is for
    Widget<engine::InputField> argument_input;
    Widget<DeveloperGridAdapter> deed_list;

  private:
    void Choose(const std::string& group);
    void ChooseLevel(const std::string& battle);
    void FillLists();

    std::string group_;
    std::string battle_;  // the battle whose levels are listed; empty: all rows of the group
};

// Lies over the hall, with the button that opens the panel.
class DeveloperCanvasUI : public engine::View {
  public:
    inline static bool is_wanted = false;  // --developer

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    Widget<Button> developer_button;
    Widget<ZuoBiSettingUI> zuobiSettingUI;

  private:
    void Open() { zuobiSettingUI->Open(); }
    bool IsBehindPopUp() const;
};

}  // namespace game
