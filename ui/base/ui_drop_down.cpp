#include "ui/base/ui_drop_down.h"

#include "ui/base/ui_utils.h"

namespace game {

FIELDS(UIDropDownItem, dropDown, Hidden(choose_gob), text, lock_gob, choose_button);
FIELDS(UIDropDown, drop_button, captionText, Hidden(In(list_gob, close_button, item_template)));

void UIDropDownItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, Bind<&UIDropDownItem::ChooseClick>(this));
}

void UIDropDownItem::SetData(const DropDownOption& option) {
    option_ = option;
    text->SetValue(option.text);
    lock_gob.SetActive(!option.is_click);
    SetChoose();
}

void UIDropDownItem::SetChoose() {
    choose_gob.SetActive(option_.value == dropDown->Value());
}

void UIDropDownItem::ChooseClick() {
    if (!option_.is_click) return UIUtils::ShowTip("KEY_ERROR_9768");
    dropDown->ChooseDropItem(option_.value);
}

void UIDropDown::OnShow() {
    BasicUIScreen::OnShow();
    Listen(drop_button, Bind<&UIDropDown::DropClick>(this));
    Listen(close_button, Bind<&UIDropDown::CloseClick>(this));
}

void UIDropDown::OnHide() {
    CloseClick();
    BasicUIScreen::OnHide();
}

void UIDropDown::AddOptions(const std::vector<DropDownOption>& options) {
    options_ = options;
    item_list_.Show(item_template, options_, &UIDropDownItem::SetData);
}

void UIDropDown::SetValue(int32_t value) {
    temp_value_ = value;
    onValueChanged.Raise(value);
    SetValueSilently(temp_value_);
}

void UIDropDown::SetValueSilently(int32_t value) {
    temp_value_ = value;
    const auto place = static_cast<size_t>(value);
    captionText->SetValue(place < options_.size() ? options_[place].text : "");
    UpdateChooseList();
}

void UIDropDown::ChooseDropItem(int32_t value) {
    SetValue(value);
    CloseClick();
}

void UIDropDown::UpdateChooseList() {
    for (int i = 0; i < item_list_.Count(); ++i) item_list_[i]->SetChoose();
}

}  // namespace game
