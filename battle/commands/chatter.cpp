#include "battle/commands/chatter.h"

#include "base/string_data.h"
#include "battle/commands/actor.h"
#include "battle/commands/chatter_commands.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/quitting_commands.h"
#include "battle/loop/mode_family.h"
#include "battle/players/lost_players.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/server_phrase.h"
#include "config/constants/shared_events.h"
#include "config/managers/items/shop_config_manager.h"

// Emojis and phrases.
namespace game {

// Some emojis are things that are used up.
Refusal InGameShopManager::PetEmoji(int32_t session_id, int32_t emoji_id, int32_t item_id) {
    constexpr int32_t no_item = -1;
    if (!Actor(session_id)) return Refusal::no_such_player;
    ShowLive(EVENT_DEFINE::BATTLE_SHOW_EMOJI_ID, session_id, emoji_id, 0);
    if (item_id != no_item) StatisticsManager::Instance().AddUseItem(session_id, item_id);
    return Refusal::none;
}

// The number is that of an item that the player wishes for, or else that of a phrase.
Refusal InGameShopManager::SendQuickChat(int32_t session_id, int32_t msg_id) {
    constexpr int32_t phrase = 1;
    if (!Actor(session_id)) return Refusal::no_such_player;
    if (msg_id == SERVER_PHRASE::connection_lost || msg_id == SERVER_PHRASE::back_again)
        LostPlayers::Instance().Set(session_id, msg_id == SERVER_PHRASE::connection_lost);
    if (ShopConfigManager::Instance().TryGetEquipmentVOByID(msg_id)) {
        ShowLive(EVENT_DEFINE::BATTLE_TIP_NEED_EQUIP, session_id, msg_id);
    } else {
        ShowLive(EVENT_DEFINE::BATTLE_SHOW_EMOJI_ID, session_id, msg_id, phrase);
    }
    return Refusal::none;
}

Refusal InGameShopManager::HearWhoIsGone(int32_t session_id, std::span<const int32_t> command) {
    const Actor actor(session_id);
    if (command.empty() || !actor || !IsMode(actor.vo->game_mode, ModeFamily::tower | ModeFamily::bsyz))
        return Refusal::not_in_this_mode;
    const auto code = static_cast<FrameSyncActionType>(command[0]);
    const int32_t phrase = code == command::quick_chat && command.size() > 1 ? command[1] : 0;
    const bool is_back = phrase == SERVER_PHRASE::back_again;
    const bool has_left = code == command::quit_game;
    if (!is_back && !has_left && phrase != SERVER_PHRASE::connection_lost) return Refusal::not_in_this_mode;
    LostPlayers::Instance().Set(session_id, !is_back);
    const std::string_view news = has_left ? "ESC_01" : is_back ? "MATE_IS_BACK" : "MATE_IS_LOST";
    if (!actor.IsLocal())
        ShowLive(EVENT_DEFINE::TIPS, tolvi::StringData::Instance().GetString(news, {actor.vo->name}));
    return Refusal::none;
}

namespace command_rows {

constexpr CommandRow chatter_rows[] = {
    {command::pet_emoji, (coop | versus | towers | pve) & ~(bsyz | jskp), cmd<&InGameShopManager::PetEmoji>},
    {command::quick_chat, (coop | versus) & ~(bsyz | jskp), cmd<&InGameShopManager::SendQuickChat>},
};
extern const CommandRows chatter = chatter_rows;

}  // namespace command_rows

}  // namespace game
