#include "battle/commands/chatter.h"

#include "battle/commands/actor.h"
#include "battle/commands/chatter_commands.h"
#include "battle/commands/command_tables.h"
#include "battle/statistics/statistics_manager.h"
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
    if (ShopConfigManager::Instance().TryGetEquipmentVOByID(msg_id)) {
        ShowLive(EVENT_DEFINE::BATTLE_TIP_NEED_EQUIP, session_id, msg_id);
    } else {
        ShowLive(EVENT_DEFINE::BATTLE_SHOW_EMOJI_ID, session_id, msg_id, phrase);
    }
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
