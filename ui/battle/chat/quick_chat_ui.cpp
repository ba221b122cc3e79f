#include "ui/battle/chat/quick_chat_ui.h"

#include <algorithm>

#include "app/stores/user_db_manager.h"
#include "base/string_data.h"
#include "config/managers/items/item_config_manager.h"
#include "ui/base/tab_pages.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(QuickChatItem, btn_select);
FIELDS(QuickChatUI, close_button, page_buttons, edit_item_list, phrase_template, btn_edit_ok);

void QuickChatItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_select, Bind<&QuickChatItem::SelectClick>(this));
}

void QuickChatItem::SetData(const std::string& desc_key) {
    desc_key_ = desc_key;
    btn_select->SetLabel(desc_key.empty() ? "" : tolvi::StringData::Instance().GetString(desc_key));
    btn_select->SetInteractable(!desc_key.empty());
}

void QuickChatUI::OnShow() {
    BasicUIScreen::OnShow();
    edit_quick_chat_list_ = UserDBManager::Instance().quick_chat_list;
    edit_quick_chat_list_.resize(std::max(slots, edit_quick_chat_list_.size()));
    for (const auto& item : edit_item_list) item->selected = Bind<&QuickChatUI::Remove>(this);
    Listen(close_button, Bind<&QuickChatUI::Close>(this));
    Listen(btn_edit_ok, Bind<&QuickChatUI::EditOkClick>(this));
    const Widget<TabPages> tabs = TabPages::On(this);
    tabs->chosen = Bind<&QuickChatUI::SetPage>(this);
    tabs->SetTabs({{.button = page_buttons[0]}, {.button = page_buttons[1]}, {.button = page_buttons[2]}});
    tabs->Select(current_page_);
}

void QuickChatUI::SetPage(int32_t page) {
    current_page_ = page;
    Draw();
}

void QuickChatUI::Draw() {
    for (size_t i = 0; i < slots; ++i) edit_item_list[i]->SetData(edit_quick_chat_list_[i]);
    std::vector<std::string> offered;
    for (const QuickChatInfo& phrase : ItemConfigManager::Instance().GetQuickChatInfos()) {
        if (phrase.type == current_page_ + 1 &&
            std::ranges::count(edit_quick_chat_list_, phrase.chat_desc) == 0)
            offered.push_back(phrase.chat_desc);
    }
    phrases_.Show(phrase_template, offered, [this](QuickChatItem& item, const std::string& desc_key) {
        item.selected = Bind<&QuickChatUI::Add>(this);
        item.SetData(desc_key);
    });
}

void QuickChatUI::Add(const std::string& desc_key) {
    const auto free = std::ranges::find(edit_quick_chat_list_, "");
    if (free == edit_quick_chat_list_.end()) return UIUtils::ShowTip("TIP_01");
    *free = desc_key;
    Draw();
}

void QuickChatUI::Remove(const std::string& desc_key) {
    std::ranges::replace(edit_quick_chat_list_, desc_key, std::string());
    Draw();
}

void QuickChatUI::EditOkClick() {
    std::erase(edit_quick_chat_list_, "");
    UserDBManager::Instance().quick_chat_list = edit_quick_chat_list_;
    UserDBManager::Instance().SaveQuickChatData();
    Close();
}

}  // namespace game
