#include "ui/guild/war/field/guild_zone_color.h"

#include <array>

#include "app/stores/people/guild_war_db_manager.h"

namespace game {

engine::Color GetGuildZoneColor(int32_t guild_id) {
    static constexpr std::array zoneColor = {engine::Hex(0xffe13c), engine::Hex(0xeb4b46),
                                             engine::Hex(0x289bff), engine::Hex(0x37d732),
                                             engine::Hex(0xf5a7f5)};
    const auto zone = static_cast<size_t>(GuildWarDBManager::Instance().GetGuildZoneIndex(guild_id));
    return zone < zoneColor.size() ? zoneColor[zone] : engine::Color();
}

}  // namespace game
