#include "ui/guild/guild_news.h"

#include "app/services/red_dot_manager.h"
#include "app/stores/people/guild.h"
#include "app/stores/store.h"
#include "base/string_data.h"
#include "config/managers/lobby/guild_config_manager.h"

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
    const auto& texts = tolvi::StringData::Instance();
    const UserGuildVO& guild = Store<Guild>().guild_info;
    if (guild.signed_) return texts.GetString("GUILD_SIGNED");
    const GuildInfo* level =
        RowAt(GuildConfigManager::Instance().GetGuildConfigVO().guild_info, guild.level - 1);
    const int32_t coins =
        level ? FieldOf(RowAt(level->daily_item_rewards, 0), &ItemRewardConfigVO::count) : 0;
    return texts.GetString("GUILD_SIGN", {std::to_string(coins)});
}
bool GuildNews::HasRedPacket() {
    return Store<Guild>().isHasRedPack_CanGet();
}

}  // namespace game
