#include "ui/guild/guild_news.h"

#include "app/services/red_dot_manager.h"
#include "app/stores/people/guild.h"
#include "app/stores/store.h"
#include "app/text/reward_lists.h"
#include "app/text/reward_look.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/core/text.h"

namespace game {

namespace {

bool IsRed(RedDotType type) {
    return RedDotManager::Instance().CheckRedDot(static_cast<int32_t>(type));
}

}  // namespace

bool GuildNews::MayManage() {
    return Store<Guild>().IsLeader() || Store<Guild>().IsElder();
}
bool GuildNews::HasApplicants() {
    return MayManage() && IsRed(RedDotType::GUILD);
}
bool GuildNews::IsNewLeader() {
    return IsRed(RedDotType::GUILD_LEADER);
}
bool GuildNews::MaySign() {
    return IsRed(RedDotType::GUILD_SIGNIN);
}
std::string GuildNews::SignLabel() {
    const UserGuildVO& guild = Store<Guild>().guild_info;
    if (guild.signed_) return TextOf("GUILD_SIGNED");
    std::string label = TextOf("GUILD_SIGN");
    const GuildInfo* level =
        RowAt(GuildConfigManager::Instance().GetGuildConfigVO().guild_info, guild.level - 1);
    if (!level) return label;
    for (const ItemAnyInfo& gain :
         RewardLists::GetAnyInfoList(level->daily_resource_rewards, level->daily_item_rewards))
        label += engine::Concat("  ", TextOf(RewardLook::GetName(gain)), " +", gain.item_count);
    return label;
}
bool GuildNews::HasRedPacket() {
    return Store<Guild>().isHasRedPack_CanGet();
}

}  // namespace game
