#include "ui/guild/guild_news.h"

#include "app/services/red_dot_manager.h"
#include "app/stores/people/guild.h"
#include "app/stores/store.h"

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
bool GuildNews::HasRedPacket() {
    return Store<Guild>().isHasRedPack_CanGet();
}

}  // namespace game
