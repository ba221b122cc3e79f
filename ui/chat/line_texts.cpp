#include "ui/chat/line_texts.h"

#include "app/chat/chat_data_manager.h"
#include "app/stores/lookups.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/text/quality_colors.h"
#include "base/string_data.h"
#include "config/constants/define.h"
#include "engine/core/text.h"
#include "ui/base/player_name.h"
#include "ui/players/player_card.h"

namespace game {

using tolvi::StringData;

std::string LineTexts::Sender(const ChatMessageVO& line, ChatChannelType page) {
    const StringData& texts = StringData::Instance();
    const ChatVO& sender = *line.chat_vo;
    if (sender.parameter == DEFINE::SYSTEM) return texts.GetString("SYSTEM_TIPS_302");
    const bool is_private =
        page == ChatChannelType::Chat_Channel_Friend || page == ChatChannelType::Chat_Channel_Temp;
    if (!is_private)
        return PlayerNameText(sender.name, ValueOf(sender.ornament_map, OrnamentKind::name_color));
    if (sender.session_id != Store<UserCurrentDBVO>().session_id)
        return texts.GetString("SYSTEM_TIPS_687", {PlayerNameText(sender.name, 0)});
    const std::string other = ChatDataManager::Instance().GetUserName(sender.channel_id, page);
    return texts.GetString("SYSTEM_TIPS_686", {PlayerNameText(other, 0)});
}

std::string LineTexts::Message(const ChatMessageVO& line) {
    const auto kind = static_cast<CHAT_MESSAGE_TYPE>(line.chat_vo->chat_message_type);
    const std::string plain = QualityColors::ClearColor(line.message);
    if (kind == CHAT_MESSAGE_TYPE::EMOJI)
        return engine::Concat('[', QualityColors::ClearColor(StringData::Instance().GetString(line.message)),
                              ']');
    return kind == CHAT_MESSAGE_TYPE::RECORD_CHAT ? plain + 's' : plain;
}

std::string LineTexts::Whole(const ChatMessageVO& line, ChatChannelType page) {
    return engine::Concat(QualityColors::GetColorStr("9db2cc", Sender(line, page) + "："), Message(line));
}

}  // namespace game
