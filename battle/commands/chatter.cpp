#include "battle/commands/command_tables.h"

// Emojis and phrases.
namespace game {

namespace command_rows {

constexpr CommandRow chatter_rows[] = {
    {Code::pet_emoji, (coop | versus | towers | pve) & ~(bsyz | jskp), to_come("PetEmoji")},
    {Code::quick_chat, (coop | versus) & ~(bsyz | jskp), to_come("SendQuickChat")},
};
const CommandRows chatter = chatter_rows;

}  // namespace command_rows

}  // namespace game
