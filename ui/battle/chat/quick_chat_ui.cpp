#include "ui/battle/chat/quick_chat_ui.h"

#include <algorithm>

#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "config/managers/items/item_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/base/tab_pages.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/chat/chat_events.h"

namespace game {

FIELDS(QuickChatItem, btn_select);
FIELDS(QuickChatEditorItem, In(place_gob, message_text, btn_write, btn_close));
FIELDS(QuickChatUI, hint_text, close_button, page_buttons, edit_item_list, gridAdapter, btn_edit,
       btn_edit_cancel, btn_edit_ok);

// ---- a phrase

void QuickChatItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_select, Bind<&QuickChatItem::SelectClick>(this));
    Listen(EVENT_DEFINE::QUICK_CHAT_SELECT, Bind<&QuickChatItem::SetSelect>(this));
}

void QuickChatItem::SetData(const std::string& desc_key) {
    desc_key_ = desc_key;
    btn_select->SetLabel(TextOf(desc_key));
    const auto* screen = Object().GetAbove<QuickChatUI>();
    SetSelect(screen ? screen->Selected() : "");
}

void QuickChatItem::SetSelect(const std::string& desc_key) {
    btn_select->SetStyle(desc_key == desc_key_ ? Button::Style::Chosen : Button::Style::Quiet);
}

void QuickChatItem::SelectClick() const {
    EVENT_DEFINE::QUICK_CHAT_SELECT.Raise(desc_key_);
}

// ---- a place

void QuickChatEditorItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_write, Bind<&QuickChatEditorItem::WriteClick>(this));
    Listen(btn_close, Bind<&QuickChatEditorItem::CloseClick>(this));
}

void QuickChatEditorItem::SetData(int32_t index, const std::string& desc_key, bool is_edit_ing) {
    index_ = index;
    desc_key_ = desc_key;
    place_gob.SetActive(is_edit_ing || !desc_key.empty());
    message_text->SetValue(desc_key.empty() ? "" : TextOf(desc_key));
    btn_write.SetActive(is_edit_ing && desc_key.empty());
    btn_close.SetActive(is_edit_ing && !desc_key.empty());
}

void QuickChatEditorItem::WriteClick() const {
    EVENT_DEFINE::QUICK_CHAT_ADD.Raise(index_);
}

void QuickChatEditorItem::CloseClick() const {
    EVENT_DEFINE::QUICK_CHAT_REMOVE.Raise(desc_key_);
}

// ---- all of them

void QuickChatUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&QuickChatUI::Close>(this));
    Listen(btn_edit, Bind<&QuickChatUI::EditClick>(this));
    Listen(btn_edit_cancel, Bind<&QuickChatUI::EditCancelClick>(this));
    Listen(btn_edit_ok, Bind<&QuickChatUI::EditOkClick>(this));
    Listen(EVENT_DEFINE::QUICK_CHAT_SELECT, Bind<&QuickChatUI::SetSelect>(this));
    Listen(EVENT_DEFINE::QUICK_CHAT_ADD, Bind<&QuickChatUI::SetAddInfo>(this));
    Listen(EVENT_DEFINE::QUICK_CHAT_REMOVE, Bind<&QuickChatUI::SetRemoveInfo>(this));
    const Widget<TabPages> tabs = TabPages::On(this);
    tabs->chosen = Bind<&QuickChatUI::SetPage>(this);
    tabs->SetTabs({{.button = page_buttons[0]}, {.button = page_buttons[1]}, {.button = page_buttons[2]}});
    Edit(false);
    tabs->Select(0);
}

void QuickChatUI::Open() {
    Object().SetActive(true);
}

void QuickChatUI::Close() {
    Object().SetActive(false);
}

// Changes that the player hasn't saved are dropped.
void QuickChatUI::Edit(bool is_edit_ing) {
    is_edit_ing_ = is_edit_ing;
    edit_quick_chat_list_ = UserDBManager::Instance().quick_chat_list;
    edit_quick_chat_list_.resize(std::max(slots, edit_quick_chat_list_.size()));
    hint_text.SetActive(is_edit_ing);
    btn_edit.SetActive(!is_edit_ing);
    btn_edit_cancel.SetActive(is_edit_ing);
    btn_edit_ok.SetActive(is_edit_ing);
    SetData();
}

void QuickChatUI::SetData() {
    for (size_t i = 0; i < slots; ++i)
        edit_item_list[i]->SetData(static_cast<int32_t>(i), edit_quick_chat_list_[i], is_edit_ing_);
}

void QuickChatUI::SetPage(int32_t page) {
    current_page_ = page;
    current_select_desc_key_.clear();
    std::vector<std::string> offered;
    for (const QuickChatInfo& phrase : ItemConfigManager::Instance().GetQuickChatInfos()) {
        if (phrase.type == page + 1 && std::ranges::count(edit_quick_chat_list_, phrase.chat_desc) == 0)
            offered.push_back(phrase.chat_desc);
    }
    FillLater(
        gridAdapter, [this, offered] { gridAdapter->SetData(offered); }, Then::ToStart);
}

void QuickChatUI::SetAddInfo(int32_t slot) {
    if (current_select_desc_key_.empty()) return UIUtils::ShowTip("TIP_01");
    edit_quick_chat_list_[static_cast<size_t>(slot)] = current_select_desc_key_;
    SetData();
    SetPage(current_page_);
}

void QuickChatUI::SetRemoveInfo(const std::string& desc_key) {
    std::ranges::replace(edit_quick_chat_list_, desc_key, std::string());
    SetData();
    SetPage(current_page_);
}

void QuickChatUI::EditOkClick() {
    std::vector<std::string>& phrases = UserDBManager::Instance().quick_chat_list;
    phrases = edit_quick_chat_list_;
    std::erase(phrases, "");
    UserDBManager::Instance().SaveQuickChatData();
    Edit(false);
}

void QuickChatUI::EditCancelClick() {
    Edit(false);
    SetPage(current_page_);
}

}  // namespace game
