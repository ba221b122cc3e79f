#include "app/rooms/joining.h"

#include "app/rooms/rooms.h"
#include "base/string_data.h"
#include "ui/base/ui_utils.h"

namespace game {

std::string_view WhyNot(GameMode mode, int32_t level, RoomWay way) {
    constexpr std::string_view not_yet = "SYSTEM_TIPS_13";
    const RoomRules* rules = Rooms::RulesOf(mode);
    if (!rules) return not_yet;
    return rules->why_not ? rules->why_not(level, way) : "";
}

bool IsRefused(GameMode mode, int32_t level, RoomWay way) {
    const std::string_view why = WhyNot(mode, level, way);
    if (!why.empty()) UIUtils::ShowError(tolvi::StringData::Instance().GetString(why));
    return !why.empty();
}

void Join(GameMode mode, int32_t room, const std::string& password) {
    if (const RoomRules* rules = Rooms::RulesOf(mode); rules && rules->join) rules->join(room, password);
}

}  // namespace game
