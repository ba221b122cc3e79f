#include "ui/cosmetics/user_use_ui.h"

#include "app/chat/chat_data_manager.h"
#include "app/stores/server.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/constants/adorn_type.h"
#include "config/constants/define.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/companion.h"
#include "ui/base/countdown.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(UserUseUI, showcase, name_text, time_text, attribe_text, desc_text, unlock_text,
       In(chat_gob, chat_item), iumpInfoUI, btn_use, btn_cancel_use);

namespace {

std::string TextIfAny(std::string_view key) {
    return key.empty() || key == DEFINE::EMPTY ? std::string() : TextOf(key);
}

// Whether this kind of ornament is seen in the chat.
bool IsSeenInChat(int32_t kind) {
    constexpr int32_t kinds[] = {OrnamentKind::frame, OrnamentKind::name_color, OrnamentKind::title,
                                 OrnamentKind::bubble};
    return std::ranges::find(kinds, kind) != std::end(kinds);
}

// Where these come from is always told; of all others it's only told to who lacks them.
bool AlwaysTellsOrigin(int32_t kind) {
    constexpr ADORN_TYPE kinds[] = {ADORN_TYPE::ROOM, ADORN_TYPE::SHOW, ADORN_TYPE::HEAD,
                                    ADORN_TYPE::MESSAGE_BOARD, ADORN_TYPE::DECORATION};
    return std::ranges::find(kinds, static_cast<ADORN_TYPE>(kind)) != std::end(kinds);
}

}  // namespace

void UserUseUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_use, Bind<&UserUseUI::Use>(this));
    Listen(btn_cancel_use, Bind<&UserUseUI::CancelUse>(this));
    Listen(S2C_MESSAGE_TYPE::USE_ORNAMENT_ERROR, &UIUtils::ShowRefusal);
}

void UserUseUI::UpdateInfo(const PlayWithAdornVO& entry, bool can_take_off) {
    info_ = entry;
    showcase->shows_player = true;
    showcase->SetData(ItemAnyInfo::OfItem(entry.id, 1));
    name_text->SetValue(TextIfAny(entry.name));
    const auto show = [](const Widget<Text>& text, const std::string& value) {
        text.SetActive(!value.empty());
        text->SetValue(value);
    };
    const bool has_buff = !entry.buff_desc.empty() && entry.buff_desc != DEFINE::EMPTY;
    show(attribe_text, has_buff ? TextOf(entry.buff_type == 1 ? "SYSTEM_TIPS_1206" : "SYSTEM_TIPS_1207") +
                                      TextIfAny(entry.buff_desc)
                                : "");
    const AchievementTitleVO* title =
        entry.type == OrnamentKind::title ? PlayerConfigManager::Instance().GetTitleVO(entry.id) : nullptr;
    show(desc_text, title ? TextIfAny(title->desc) : "");
    ShowTime();
    ShowInChat();

    show(unlock_text, entry.ishave && !AlwaysTellsOrigin(entry.type) ? "" : TextIfAny(entry.item_icon));
    const ItemInfo* item = ItemConfigManager::Instance().GetItemInfoByID(entry.id);
    iumpInfoUI->SetData(entry.ishave ? std::vector<int32_t>() : FieldOf(item, &ItemInfo::jump_type));
    btn_use.SetActive(entry.ishave && !entry.isuseing);
    btn_cancel_use.SetActive(entry.isuseing && can_take_off);
}

void UserUseUI::ShowTime() {
    const auto tell = [](int64_t seconds) {
        return TextOf("ORNAMENT_UNTIL", {GameUtils::GetTimeDownWithDay(seconds, GameUtils::Form::Short)});
    };
    if (!time_text) return;
    Countdown& countdown = *Countdown::On(time_text);
    countdown.Stop();
    time_text.SetActive(true);
    if (!info_.ishave) return time_text->SetValue(TextOf("ORNAMENT_LACKING"));
    if (info_.time == 0) return time_text->SetValue(tell(info_.maxtime));
    if (info_.time < 0) return time_text->SetValue(TextOf("ORNAMENT_FOR_EVER"));
    countdown.text = tell;
    countdown.ended = lapsed;
    countdown.Until(info_.time);
}

// Shows a line of the chat with this ornament, and with all others that the player wears.
void UserUseUI::ShowInChat() {
    chat_gob.SetActive(IsSeenInChat(info_.type));
    if (!chat_gob.Active()) return;
    PlayerCard self = OwnCard();
    self.ornaments[info_.type] = {.id = info_.id, .type = info_.type};
    ChatRow row;
    ChatMessageVO& line = row.line.Create();
    line.message = TextOf("ORNAMENT_SAMPLE_LINE");
    line.chat_vo.Create() = {.name = self.name,
                             .parameter = std::string(DEFINE::EMPTY),
                             .ornament_map = ChatDataManager::GetOrnamentMap(self.ornaments),
                             .image = self.image};
    chat_item->SetData(row);
}

void UserUseUI::Send(bool is_cancel) {
    Server::Send(C2S_MESSAGE_TYPE::USE_ORNAMENT,
                 {.id = info_.id, .type = info_.type, .is_cancel = is_cancel});
    LockUntilAnswer(is_cancel ? btn_cancel_use : btn_use, {S2C_MESSAGE_TYPE::USE_ORNAMENT});
}

}  // namespace game
