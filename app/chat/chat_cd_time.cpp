/*
 * Keeps for each busy page the time when the player may speak again, and works out what is left of
 * it.
 */
#include "app/chat/chat_cd_time.h"

#include <algorithm>

#include "net/server_connection.h"

namespace game {

void ChatCDTime::SetCDTime(ChatChannelType page) {
    using enum ChatChannelType;
    constexpr ChatChannelType busy[] = {
        Chat_Channel_World,       Chat_Channel_Guild,       Chat_Channel_Mgve_Common, Chat_Channel_GuildWar,
        Chat_Channel_Bsyz_Common, Chat_Channel_Raid_Common, Chat_Channel_Ylqy_Common};
    constexpr int64_t pause = 10'000;  // ms
    // Other pages get no entry and so no wait. Speaking again starts the full pause anew.
    if (std::ranges::find(busy, page) != std::end(busy))
        ends_[page] = ServerConnection::SteadyMilliseconds() + pause;
}

// After a message at 50'000 and a question at 53'000, 7'000 are left. A page without an entry, or
// with its end behind, gives 0.
int64_t ChatCDTime::Left(ChatChannelType page) const {
    const auto end = ends_.find(page);
    return end == ends_.end() ? 0
                              : std::max<int64_t>(0, end->second - ServerConnection::SteadyMilliseconds());
}

}  // namespace game
