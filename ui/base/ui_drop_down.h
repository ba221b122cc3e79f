#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/signal.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"

namespace game {

struct DropDownOption {
    int32_t value = 0;  // its place among the options
    std::string text;
    bool is_click = true;  // whether the player can choose it yet
};

class UIDropDown;

class UIDropDownItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const DropDownOption& option);
    void SetChoose();

    Widget<UIDropDown> dropDown;  // around it
    Widget<SceneObject> choose_gob, lock_gob;
    Widget<Text> text;
    Widget<Button> choose_button;

  private:
    void ChooseClick();

    DropDownOption option_{.value = -1};
};

// One of a few choices, of which some may still be locked. For choices that are all open there is
// engine::DropDown.
class UIDropDown : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // Replaces the options that were there.
    void AddOptions(const std::vector<DropDownOption>& options);
    int32_t Value() const { return temp_value_; }
    // Chooses an option and tells the listeners, even when it's the same.
    void SetValue(int32_t value);
    // For a listener, too: where a choice has to wait, the old one stays.
    void SetValueSilently(int32_t value);
    void ChooseDropItem(int32_t value);
    void DropClick() { list_gob.SetActive(true); }
    void CloseClick() { list_gob.SetActive(false); }

    engine::Signal<int32_t> onValueChanged;

    Widget<Button> drop_button;
    Widget<Text> captionText;
    Widget<SceneObject> list_gob;
    Widget<Button> close_button;  // around the open list
    engine::Template<UIDropDownItem> item_template;

  private:
    void UpdateChooseList();

    std::vector<DropDownOption> options_;
    RowPool<UIDropDownItem> item_list_;
    int32_t temp_value_ = 0;
};

}  // namespace game
