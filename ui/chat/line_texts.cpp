#include "ui/chat/line_texts.h"

#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_states.h"
#include "app/stores/lookups.h"
#include "app/stores/people/player_card.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/constants/define.h"
#include "config/managers/heroes/wing_config_manager.h"
#include "config/managers/lobby/event_config_managers.h"
#include "engine/core/text.h"
#include "ui/base/player_name.h"

namespace game {

// Whether the line speaks for itself, as when somebody has left. Its sender may have no name.
static bool IsOfSystem(const ChatVO& sender) {
    return sender.parameter == DEFINE::SYSTEM ||
           sender.chat_message_type == static_cast<int32_t>(CHAT_MESSAGE_TYPE::SYSTEM) ||
           sender.chat_message_type == static_cast<int32_t>(CHAT_MESSAGE_TYPE::WING);
}

std::string LineTexts::Sender(const ChatMessageVO& line, ChatChannelType page) {
    const ChatVO& sender = *line.chat_vo;
    if (IsOfSystem(sender)) return TextOf("SYSTEM_TIPS_302");
    const bool is_private =
        page == ChatChannelType::Chat_Channel_Friend || page == ChatChannelType::Chat_Channel_Temp;
    if (!is_private)
        return PlayerNameText(sender.name, ValueOf(sender.ornament_map, OrnamentKind::name_color));
    if (sender.session_id != Store<UserCurrentDBVO>().session_id)
        return TextOf("SYSTEM_TIPS_687", {PlayerNameText(sender.name, 0)});
    const std::string other = ChatDataManager::Instance().GetUserName(sender.channel_id, page);
    return TextOf("SYSTEM_TIPS_686", {PlayerNameText(other, 0)});
}

// The line about a wing that has grown, or has failed to.
static std::string Wing(const ChatWingLevelUpVO& wing) {
    const WingPlumageVO* plumage = WingConfigManager::Instance().GetWingPlumageVOById(wing.stamp_id);
    const std::string name = QualityColors::ClearColor(wing.name);
    const std::string plumage_name = plumage ? TextOf(plumage->name) : "";
    const std::string level = std::to_string(wing.level);
    return wing.success ? TextOf("SYSTEM_TIPS_1663", {name, plumage_name, level})
                        : TextOf("SYSTEM_TIPS_1664", {name, level, plumage_name});
}

std::string LineTexts::Message(const ChatMessageVO& line) {
    const ChatVO& sender = *line.chat_vo;
    switch (static_cast<CHAT_MESSAGE_TYPE>(sender.chat_message_type)) {
        case CHAT_MESSAGE_TYPE::EMOJI:
            return engine::Concat('[', QualityColors::ClearColor(TextOf(line.message)), ']');
        case CHAT_MESSAGE_TYPE::RECORD_CHAT:
            return line.message + 's';
        case CHAT_MESSAGE_TYPE::REDPACK:
            return QualityColors::ClearColor(TextOf(line.message));
        case CHAT_MESSAGE_TYPE::DISPATCH:
            return sender.dispatch_info ? Task(*sender.dispatch_info) : line.message;
        case CHAT_MESSAGE_TYPE::WING:
            return sender.wing_chat_info ? Wing(*sender.wing_chat_info) : line.message;
        default:
            return line.message;
    }
}

std::string LineTexts::Task(const DispatchInfoVO& task) {
    const DispatchTaskVO* about = DispatchConfigManager::Instance().GetDispatchTaskVO(task.task_id);
    if (!about) return {};
    const S2C_PlayerDispatchTaskStateInfo* state = DispatchStates::Instance().Find(task.uid);
    const int32_t helpers = state ? state->being_helped_num : 0;
    const std::string count = helpers < 0 ? "" : engine::Concat('(', helpers, '/', about->max_help_num, ')');
    return TextOf("SYSTEM_TIPS_1398", {std::to_string(about->help_minutes), count});
}

std::string LineTexts::Whole(const ChatMessageVO& line, ChatChannelType page) {
    const bool is_voice =
        line.chat_vo->chat_message_type == static_cast<int32_t>(CHAT_MESSAGE_TYPE::RECORD_CHAT);
    return engine::Concat(QualityColors::GetColorStr("9db2cc", Sender(line, page) + "："),
                          is_voice ? TextOf("CHAT_VOICE") : "", Message(line));
}

// Where rooms look for players, nobody can write anything else.
std::string_view LineTexts::Nothing(ChatChannelType page) {
    switch (page) {
        case ChatChannelType::Chat_Channel_ALL_Call_UP:
        case ChatChannelType::Chat_Channel_Mgve_Call:
        case ChatChannelType::Chat_Channel_Bsyz_Call:
        case ChatChannelType::Chat_Channel_Raid_Call:
        case ChatChannelType::Chat_Channel_Ylqy_Call:
            return "CHAT_NOBODY_CALLS";
        default:
            return "CHAT_NOBODY_YET";
    }
}

}  // namespace game
