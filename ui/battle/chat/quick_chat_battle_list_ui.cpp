#include "ui/battle/chat/quick_chat_battle_list_ui.h"

#include <algorithm>
#include <vector>

#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "battle/commands/chatter_commands.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/chat/chat_events.h"
#include "ui/battle/hud/own_player.h"

namespace game {

FIELDS(QuickChatBattleItem, choose_button);
FIELDS(QuickChatBattleListUI, items);

void QuickChatBattleItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, Bind<&QuickChatBattleItem::ChooseClick>(this));
}

void QuickChatBattleItem::SetData(const std::string& message_id, int32_t index, bool is_cd) {
    message_id_ = message_id;
    index_ = index;
    is_cd_ing_ = is_cd;
    choose_button->SetLabel(TextOf(message_id));
}

void QuickChatBattleItem::ChooseClick() const {
    if (is_cd_ing_) return UIUtils::ShowTip("SYSTEM_TIPS_449");
    if (!Has(UserDBManager::Instance().quick_chat_list, message_id_)) return;
    if (SendCommand(command::quick_chat, index_)) EVENT_DEFINE::BATTLE_QUICK_CHAT_CD.Raise(true);
}

void QuickChatBattleListUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::BATTLE_QUICK_CHAT_CD, Bind<&QuickChatBattleListUI::SetCD>(this));
    SetMessageList();
}

// A phrase whose number is also that of an item would be understood as a wish for that item.
void QuickChatBattleListUI::SetMessageList() {
    std::vector<std::string> phrases = UserDBManager::Instance().quick_chat_list;
    std::erase_if(phrases, [](const std::string& desc) {
        const QuickChatInfo* phrase = ItemConfigManager::Instance().GetQuickChatInfoByDesc(desc);
        return !phrase || ShopConfigManager::Instance().TryGetEquipmentVOByID(phrase->index);
    });
    for (size_t i = 0; i < items.size(); ++i) {
        items[i].SetActive(i < phrases.size());
        if (i >= phrases.size()) continue;
        const QuickChatInfo* phrase = ItemConfigManager::Instance().GetQuickChatInfoByDesc(phrases[i]);
        items[i]->SetData(phrases[i], phrase->index, is_cd_ing_);
    }
}

void QuickChatBattleListUI::SetCD(bool is_cd) {
    constexpr float rest = 3;  // seconds
    is_cd_ing_ = is_cd;
    for (const auto& item : items) item->SetCDData(is_cd);
    CancelCall(Bind<&QuickChatBattleListUI::EndCD>(this));
    if (is_cd) CallLater(rest, Bind<&QuickChatBattleListUI::EndCD>(this));
}

}  // namespace game
